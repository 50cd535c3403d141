import { RefreshControl, type RefreshControlProps } from 'react-native';

/** The spinner that is pulled down from the top of a list; given to a scroll view as its `refreshControl`. */
export function PullRefresh(props: RefreshControlProps) {
  return <RefreshControl {...props} />;
}

/** Whether a list that grows upwards can be pulled, too. */
export const refreshesUpwards = true;
