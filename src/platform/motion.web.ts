import { InteractionManager, type ViewStyle } from 'react-native';

export const NATIVE = false;

export const PAINTED_AHEAD = { willChange: 'transform' } as ViewStyle;

// Lists draw their next rows once no animation is under way. On the phone those that run outside the logic thread
// don't count; here each of them would, and a turning ring would hold a list up for ever.
InteractionManager.createInteractionHandle = () => 1;
// Lists would also wait until the browser has nothing to do, which never happens while somebody scrolls.
InteractionManager.setDeadline(16);
