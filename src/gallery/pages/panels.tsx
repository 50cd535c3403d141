import { useRef, useState } from 'react';
import { Animated, StyleSheet, Text, TextInput, View } from 'react-native';
import { LiftView } from '#/components/page/LiftView';
import { measureInFrame, type ScreenRect } from '#/components/measure';
import { dropLift, liftFor, liftScale, liftY, useLiftHost } from '#/components/motion/cardLift';
import { useGrowFromRect } from '#/components/motion/useGrowFromRect';
import { PopupModal } from '#/components/overlay/AppModal';
import { Panel } from '#/components/page/Panel';
import { useTheme } from '#/components/theme';
import { BothThemes } from '../BothThemes';
import { Opens, Press } from '../Opens';
import type { GalleryPage } from '../types';

// A page covers the view that it stands in; here that is a frame as high as a small phone.

function Pages() {
  const theme = useTheme();
  return (
    <View style={styles.shell}>
      <Opens label="Settings">
        {(open, close) => (
          <Panel open={open} onBack={close} title="Settings" calm>
            <View style={styles.body}>
              <Text style={{ color: theme.text }}>A page that slides in softly</Text>
            </View>
            <Opens label="Security">
              {(inner, closeInner) => (
                <Panel open={inner} onBack={closeInner} title="Security" nested keepMounted>
                  <TextInput accessibilityLabel="Kept" style={[styles.field, { color: theme.text }]} />
                </Panel>
              )}
            </Opens>
            <Opens label="Without a way back">
              {(inner) => (
                <Panel open={inner} title="Back closes the page beneath" nested>
                  <Text style={{ color: theme.text }}>The last page</Text>
                </Panel>
              )}
            </Opens>
          </Panel>
        )}
      </Opens>
    </View>
  );
}

function Growing() {
  const theme = useTheme();
  const face = useRef<View>(null);
  const [origin, setOrigin] = useState<ScreenRect | null>(null);
  const [open, setOpen] = useState(false);
  const { mounted, boxRef, onLayout, cardStyle, backdrop } = useGrowFromRect({
    open,
    origin,
    measureClose: (answer) => void measureInFrame(face.current).then(answer),
  });
  async function show() {
    setOrigin(await measureInFrame(face.current));
    setOpen(true);
  }
  return (
    <>
      <View ref={face} collapsable={false} style={[styles.face, { backgroundColor: theme.primary }]} />
      <Press label="Grow" onPress={show} />
      {mounted && (
        <PopupModal onRequestClose={() => setOpen(false)}>
          <Animated.View style={[StyleSheet.absoluteFill, styles.backdrop, { opacity: backdrop }]} />
          <View ref={boxRef} onLayout={onLayout} collapsable={false} style={styles.box}>
            <Animated.View style={[styles.card, { backgroundColor: theme.card }, cardStyle]}>
              <Press label="Shrink" onPress={() => setOpen(false)} />
            </Animated.View>
          </View>
        </PopupModal>
      )}
    </>
  );
}

function Lifting() {
  const theme = useTheme();
  const card = useRef<View>(null);
  const host = useLiftHost();
  return (
    <View ref={host} collapsable={false}>
      <Animated.View
        style={{ transformOrigin: 'top', transform: [{ translateY: liftY }, { scale: liftScale }] }}
      >
        <View ref={card} collapsable={false} style={[styles.card, { backgroundColor: theme.card }]} />
        <Press label="Lift" onPress={() => void liftFor(card.current, { top: 20, bottom: 160 })} />
        <Press label="Drop" onPress={dropLift} />
      </Animated.View>
    </View>
  );
}

function AboveKeyboard() {
  const theme = useTheme();
  return (
    <View style={styles.shell}>
      <LiftView overlay={<View style={styles.fade} />}>
        <View style={styles.fill} />
        <TextInput
          accessibilityLabel="Message"
          style={[styles.field, { color: theme.text, backgroundColor: theme.fill }]}
        />
      </LiftView>
    </View>
  );
}

export const page: GalleryPage = {
  title: 'panels',
  items: [
    { name: 'pages', draw: () => <BothThemes>{<Pages />}</BothThemes> },
    { name: 'growing', draw: () => <BothThemes>{<Growing />}</BothThemes> },
    { name: 'lifting', draw: () => <Lifting /> },
    { name: 'above the keyboard', draw: () => <AboveKeyboard /> },
  ],
};

const styles = StyleSheet.create({
  shell: { height: 420, overflow: 'hidden' },
  fill: { flex: 1 },
  body: { padding: 16 },
  field: { margin: 12, padding: 12, borderRadius: 12, fontSize: 15, minHeight: 44 },
  face: { width: 48, height: 48, borderRadius: 24 },
  backdrop: { backgroundColor: 'rgba(0,0,0,0.6)' },
  box: { marginTop: 200, marginHorizontal: 32 },
  card: { height: 260, borderRadius: 24, padding: 16, justifyContent: 'flex-end' },
  fade: { height: 72, backgroundColor: 'rgba(255,122,77,0.2)' },
});
