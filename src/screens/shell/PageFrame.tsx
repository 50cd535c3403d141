import { useEffect, type ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import { CoveredContext } from '#/components/page/inSight';
import { usePageCovered } from '#/components/page/openPages';
import { outOfReach } from '#/components/page/outOfReach';
import { useLast } from '#/components/useLast';
import { BackPlaceContext, useBack } from '#/lib/backLayers';
import { LEVELS } from '#/lib/levels';
import { giveMic } from '#/lib/voice/micLock';
import { EB } from './EB';

interface Props {
  open: boolean;
  /** Of `LEVELS`. */
  level: number;
  /** Called after an error, and when the page itself makes no use of the back button; false passes the press on. */
  onClose: () => boolean | void;
  /** What the page shows: another one is worth another try after an error. */
  shows?: unknown;
  /** Room at the lower edge that the page leaves free. */
  bottom?: number;
  children: ReactNode;
}

/** Around each page over the tabs: its level for drawing and for the back button, and the limit of its errors. */
export function PageFrame({ open, level, onClose, shows = open, bottom = 0, children }: Props) {
  // While it slides out a page stays where it was.
  const shownLevel = useLast(open ? level : null) ?? level;
  const place = useBack(open, onClose, shownLevel);
  const covered = usePageCovered(open, place, shownLevel);
  // A call takes the microphone only once it is answered.
  const hidesMic = open && level !== LEVELS.call;
  useEffect(() => {
    if (hidesMic) giveMic();
  }, [hidesMic]);
  return (
    <View
      {...outOfReach(!open || covered)}
      style={[styles.frame, { zIndex: shownLevel, elevation: shownLevel }]}
    >
      <BackPlaceContext value={place}>
        <EB resetKey={shows} onRecover={onClose} hidden={!open}>
          <CoveredContext value={covered}>{children}</CoveredContext>
        </EB>
      </BackPlaceContext>
      {open && <DoubleTapShield bottom={bottom} />}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' } });
