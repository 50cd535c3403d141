import { useEffect, useEffectEvent, useState } from 'react';
import type { CallLog, DirectCall } from '#/lib/calls/call';
import { createDirectMedia } from '#/lib/calls/directMedia';
import { hasWebRTC } from '#/lib/calls/media';
import { CallWindow } from './CallWindow';
import { DirectCallView } from './DirectCallView';
import { NoCalls } from './NoCalls';

interface Props {
  call: DirectCall | null;
  token: string;
  userId: string;
  onHangup: () => void;
  onAccept: () => void;
  /** Called once, when a call that the user placed has ended. */
  onCallLog: (log: CallLog) => void;
}

export function CallScreen({ call, ...props }: Props) {
  // Another room is another call, also when one follows the other at once.
  return call && <RunningCall key={call.room} call={call} {...props} />;
}

function RunningCall({ call, token, userId, onHangup, onAccept, onCallLog }: Props & { call: DirectCall }) {
  const [media] = useState(() => createDirectMedia(call, { token, userId }));
  const log = useEffectEvent((outcome: Pick<CallLog, 'connected' | 'secs'>) => {
    if (call.role === 'caller') onCallLog({ video: call.video, peer: call.peer, ...outcome });
  });
  useEffect(() => {
    media.open();
    return () => log(media.close());
  }, [media]);
  useEffect(() => media.enter(call.phase), [media, call.phase]);

  return (
    <CallWindow onBack={onHangup}>
      {hasWebRTC ? (
        <DirectCallView {...{ call, media, onHangup, onAccept }} />
      ) : (
        <NoCalls onClose={onHangup} />
      )}
    </CallWindow>
  );
}
