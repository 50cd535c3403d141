import { Panel } from '#/components/page/Panel';
import { useLast } from '#/components/useLast';
import type { Convo } from '#/lib/chat/convo';
import { Thread, type ThreadProps } from './Thread';

interface Props extends ThreadProps {
  /** The conversation on show; null keeps the page closed. */
  convo: Convo | null;
}

/** The conversation with one person. */
export function ThreadScreen({ convo, ...rest }: Props) {
  // While the page slides out it shows what it was opened for.
  const shown = useLast(convo);
  if (!shown) return null;
  const open = convo !== null;
  return (
    <Panel key={shown.user.user_id} open={open} onBack={rest.onClose} noHeaderSpace calm gpu>
      <Thread {...rest} convo={shown} open={open} />
    </Panel>
  );
}
