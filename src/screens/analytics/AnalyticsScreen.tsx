import type { PostView } from '#/api/postView';
import { NotBuiltSheet } from '#/components/page/NotBuilt';

interface Props {
  /** The post whose figures show; null keeps them closed. */
  post: Pick<PostView, 'id'> | null;
  kind: 'voice' | 'moment';
  token: string;
  onClose: () => void;
}

export function AnalyticsScreen({ post, onClose }: Props) {
  return <NotBuiltSheet title="Insights" open={post !== null} onClose={onClose} />;
}
