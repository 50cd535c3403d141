import { useEffect, useState } from 'react';
import type { SessionUser } from '#/contract/auth';
import type { GroupCall } from '#/lib/calls/call';
import { createGroupMedia } from '#/lib/calls/groupMedia';
import { CallWindow } from './CallWindow';
import { GroupCallView } from './GroupCallView';

interface Props {
  call: GroupCall | null;
  token: string;
  me: SessionUser;
  onEnd: () => void;
  onAccept: () => void;
}

export function GroupCallScreen({ call, ...props }: Props) {
  return call && <RunningGroupCall key={call.group_id} call={call} {...props} />;
}

function RunningGroupCall({ call, token, me, onEnd, onAccept }: Props & { call: GroupCall }) {
  const make = () => ({
    phase: call.phase,
    media: createGroupMedia(call, { token, userId: me.user_id }),
  });
  // Each phase has new media: when the user joins, and when another offer follows at once on an ended call.
  const [made, setMade] = useState(make);
  if (made.phase !== call.phase) setMade(make);
  const { media } = made;
  useEffect(() => {
    media.open();
    return () => media.close();
  }, [media]);

  return (
    <CallWindow onBack={onEnd}>
      <GroupCallView {...{ call, media, me, onEnd, onAccept }} />
    </CallWindow>
  );
}
