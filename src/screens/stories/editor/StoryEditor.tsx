/*
 * Holds the whole editing page for a story or a Moment: the picture or coloured ground, the layers
 * on it, the tools, and the sheets that come over them. Layers, selection, the text being written
 * and the open panel live in the layer editor's store; the framing hook holds how the picture
 * sits, the voice hook the recordings. Those three are asked for their output when the work is
 * posted, handed over or saved as the app leaves the screen. A Moment only returns its look
 * through `onDone`, while a story is sent through `onPost` and can be retried.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { IconButton } from '#/components/IconButton';
import { Fade } from '#/components/motion/Fade';
import { DoubleTapShield } from '#/components/overlay/DoubleTapShield';
import { useInSight } from '#/components/page/inSight';
import { outOfReach } from '#/components/page/outOfReach';
import { useTheme } from '#/components/theme';
import type { StoryOverlay } from '#/contract/overlays';
import { useBack } from '#/lib/backLayers';
import type { StoryEditorResult } from '#/lib/posting/storyPosting';
import { createStore, useStore } from '#/lib/store';
import { createLayerEditor, type MovableLayer } from '#/lib/stories/layerEditor';
import { layerFactor, OVERLAY_REF_WIDTH, UNFRAMED, type Box } from '#/lib/stories/records';
import { STORY_BGS } from '#/lib/stories/storyBackgrounds';
import { holdPage } from '#/lib/unsavedWork';
import { onActivity } from '#/platform/appState';
import { clipped } from '#/platform/clip';
import { focusWithin } from '#/platform/focus';
import { hideKeyboard } from '#/platform/keyboard';
import { dropTake } from '#/platform/recorder';
import { onWheel } from '#/platform/wheel';
import { useFrameSize } from '#/platform/window';
import { BrandPill } from './BrandPill';
import { Choice, ON_DARK, ON_PICTURE, onLight, Strip, Swatch, ToneContext } from './controls';
import { createLiveStroke, DrawCatcher, DrawPanel, type BrushStyle } from './drawing';
import type { EditorAsset, MomentCanvas, MomentLook } from './editorAsset';
import { Layers } from './Layers';
import type { Place } from './livePlace';
import { Media } from './Media';
import { MomentBar } from './MomentBar';
import { isCovering, RecordingCover } from './RecordingCover';
import { SLIDE_OUT_MS, SlideUp } from './SlideUp';
import { StickerPanel } from './StickerPanel';
import { TextWriting, WRITING_COMES_MS, WRITING_GOES_MS } from './TextWriting';
import { ToolBar, type Tool } from './ToolBar';
import { useFraming } from './useFraming';
import type { Hands } from './useHands';
import { useVoiceNotes } from './useVoiceNotes';

interface Props {
  asset: EditorAsset;
  onCancel: () => void;
  /** When this fails, the story can be posted again. */
  onPost?: (story: StoryEditorResult) => Promise<void> | void;
  /** Given where the look of a Moment is made, which `onDone` gets. */
  moment?: MomentCanvas | null;
  /**
   * Called in place of `onPost` whenever `moment` is given.
   */
  onDone?: (look: MomentLook) => void;
  /** The phone may end the app now. */
  onLeftApp?: (made: MomentLook & { background: string }) => void;
}

/** The canvas on which a story, or the look of a Moment, is made. Read when it opens: what it is given then. */
export function StoryEditor({ asset, onCancel, onPost, moment = null, onDone, onLeftApp }: Props) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const inSight = useInSight();
  // The initialiser runs on the first render only, so a later change of `asset` or `moment` does
  // not replace the layers being worked on. The same holds for background and aspect below.
  const [editor] = useState(() => createLayerEditor(firstLayers(asset, moment)));
  const [stroke] = useState(createLiveStroke);
  const [brush, setBrush] = useState<BrushStyle>({ color: '#ffffff', brush: 'pen' });
  const [background, setBackground] = useState(asset.background ?? 'sunset');
  // Width over height. A look made earlier goes first, then the picture's own shape; `||` also
  // passes over a 0, by which the card's height could not be divided.
  const [aspect, setAspect] = useState(moment?.initial?.aspect || moment?.aspect || 1);
  const [posting, setPosting] = useState(false);
  const { layers, selected, editing, panel } = useStore(editor.state);
  const voices = useVoiceNotes(editor);
  // Uses the cover's own test, so the page beneath goes out of reach just while the cover is
  // drawn.
  const isRecordingOver = useStore(voices.engine.state, isCovering);
  const { width } = useFrameSize();
  // Null stands for a story, which has no card shape of its own and fills the page.
  const { card, box } = useCanvasBox(moment ? aspect : null);
  const framing = useFraming({ asset, moment, aspect, box, onTap: () => editor.select(null) });
  // The `nudge` of the layer being held, or null. It is read with `get` at the moment the wheel
  // turns, so the editor does not have to draw again when a layer is taken or let go.
  const [inHand] = useState(() => createStore<Hands['nudge'] | null>(null));
  // Filled by `onMiddle` below and handed to `Layers`. A ref, as each new line of text moves the
  // middle and that alone should not draw the page again.
  const writtenAt = useRef<Place | null>(null);
  // What `holdPage` returns serves as the cleanup, so the hold lasts as long as the editor is
  // mounted.
  useEffect(() => holdPage(true), []);
  // An effect event sees the values of the latest render, although the listener below is
  // registered only once. A plain function would report the aspect and background of the first
  // render.
  const leftApp = useEffectEvent(() => {
    // While a story is being posted there is nothing to report: the post already carries the work.
    if (!posting) onLeftApp?.({ aspect, crop: framing.stored(), overlays: editor.output(), background });
  });
  useEffect(() => onActivity((now) => now === 'background' && leftApp()), []);
  const page = useRef<View>(null);
  // The page takes the focus, also when a text is done, whose field had it.
  useEffect(() => {
    if (!editing) focusWithin(page.current);
  }, [editing]);

  const text = layers.find((layer) => layer.id === editing);
  // Nothing is being written, recorded or picked: only then do the lower bar and its messages
  // show.
  const isResting = !editing && !voices.recording && !panel;
  // One name for whatever has taken over the page, or null. Opening a text and finishing it counts
  // as two changes, and each puts up a new shield against double taps.
  const changes = useChanges(editing ? 'text' : voices.recording ? 'voice' : panel);
  // Used twice below: once behind the canvas for the page around it, once inside the canvas over
  // the picture, so that both darken together.
  const dim = (
    <Fade shown={editing !== null} comes={WRITING_COMES_MS} goes={WRITING_GOES_MS} style={styles.dim} />
  );
  // Only a Moment follows the theme; a story's page is black in either, so its controls keep the
  // light ink.
  const tone = moment && !theme.isDark ? onLight(theme.text) : ON_DARK;

  function finishWriting() {
    editor.finishWriting();
    hideKeyboard();
  }

  // Leaving gives up the work, so the recordings on the canvas go first. The store is read
  // directly to get the layers as they are now, not as they were last drawn.
  function leave() {
    for (const layer of editor.state.get().layers) dropVoice(layer);
    onCancel();
  }

  // One press ends one thing, the topmost first: recording, text, panel, selection and at last the
  // editor. A new sheet needs its own branch ahead of the ones it covers, or Back would close what
  // lies beneath it.
  useBack(true, () => {
    if (voices.recording) voices.engine.discard();
    else if (editing) finishWriting();
    else if (panel) editor.togglePanel(null);
    else if (selected) editor.select(null);
    else leave();
  });

  // What a request to edit means depends on the layer: words open for writing, a voice note plays
  // or stops. Other kinds ignore it.
  function requestEdit(layer: MovableLayer) {
    if (layer.type === 'text') editor.write(layer.id);
    if (layer.type === 'voice') voices.toggle(layer);
  }

  function remove(layer: MovableLayer) {
    // The sound has to end before its layer and its recording are gone.
    if (voices.playing === layer.id) voices.hush();
    editor.remove(layer.id);
    dropVoice(layer);
  }

  async function post() {
    // Refuses a second tap while the first post is on its way, and a post during a recording,
    // whose voice note would not be among the layers yet.
    if (posting || voices.recording) return;
    const overlays = editor.output();
    const crop = framing.stored();
    // A Moment's look is only handed back: nothing is sent here, and `posting` stays false.
    if (moment) return onDone?.({ aspect, crop, overlays });
    // The voice or post that the editor was opened with may have been removed since.
    if (asset.kind === 'audio' && !overlays.some(({ type }) => type === 'voice' || type === 'share'))
      return voices.engine.say('Record a voice note first');
    // Disables the button and changes its label. It goes back to false only when the post fails;
    // after a success the button stays disabled.
    setPosting(true);
    voices.hush();
    const { uri, kind, mimeType, type, refMediaId = null } = asset;
    // Only an audio story lies on a coloured ground; a picture or video is sent with null.
    const ground = kind === 'audio' ? background : null;
    const { media } = framing;
    // Mind the two directions: `aspect` is width over height, `ar` height over width. A canvas of
    // 390 by 780 has an aspect of 0.5, a picture of 1000 by 2000 an `ar` of 2. They travel in
    // `media_fit`, or in a leading crop entry when the picture was not moved.
    const shapes = { aspect: box.w / box.h, ar: media.h / media.w };
    try {
      await onPost?.({
        uri,
        kind,
        mimeType,
        type,
        background: ground,
        refMediaId,
        media_fit: crop && { ...crop, ...shapes },
        // What was moved gets its entry from `media_fit`.
        overlays: crop ? overlays : [{ type: 'crop', ...UNFRAMED, ...shapes }, ...overlays],
      });
    } catch {
      // Layers, framing and background are untouched, so the next tap sends the same story again.
      setPosting(false);
    }
  }

  // A Moment takes neither mentions nor voice notes; their places hold false and are filtered out
  // where the bar is drawn.
  const tools: (Tool | false)[] = [
    { icon: 'text', label: 'Text', onPress: () => editor.write() },
    {
      icon: 'sticker',
      label: 'Stickers',
      active: panel === 'stickers',
      onPress: () => editor.togglePanel('stickers'),
    },
    !moment && { icon: 'at', label: 'Mention' },
    { icon: 'brush', label: 'Draw', active: panel === 'draw', onPress: () => editor.togglePanel('draw') },
    !moment && { icon: 'mic', label: 'Voice', onPress: voices.start },
  ];

  return (
    <ToneContext value={tone}>
      <View
        ref={page}
        tabIndex={-1}
        role="group"
        aria-label={moment ? 'Edit the picture' : 'Story'}
        style={[styles.page, { backgroundColor: moment ? theme.bg : '#000000' }]}
      >
        <View style={styles.fill} {...outOfReach(editing !== null || isRecordingOver)}>
          {dim}
          <View
            testID="canvas"
            style={[styles.box, card, moment && { borderRadius: 16, backgroundColor: theme.card }]}
            {...onWheel((by, turned) => {
              // The wheel moves the layer in hand if there is one, otherwise the picture.
              const nudge = inHand.get() ?? framing.nudge;
              // The exponent makes equal turns cancel out: 100 gives a factor of about 0.85, -100
              // about 1.18, and one after the other leads back to the old size. Turning is linear,
              // 100 being 10 degrees.
              nudge(turned ? { degrees: by / 10 } : { factor: Math.exp(-by / 600) });
            })}
          >
            <Media
              asset={asset}
              background={background}
              box={box}
              isMoment={moment !== null}
              paused={voices.recording || !inSight}
              framing={framing.live}
              size={framing.media}
              hands={framing}
            />
            {/* Beneath the layers: a text that was written keeps its colour on the way to its place. */}
            {dim}
            <Fade shown={!isRecordingOver} style={styles.open}>
              <Layers
                editor={editor}
                box={box}
                stroke={stroke}
                playing={voices.playing}
                inHand={inHand}
                writtenAt={writtenAt}
                onRequestEdit={requestEdit}
                onDelete={remove}
              />
            </Fade>
            {panel === 'draw' && <DrawCatcher live={stroke} box={box} style={brush} onStroke={editor.draw} />}
          </View>

          <Fade shown={!editing && !isRecordingOver} style={styles.open}>
            <IconButton
              icon="close"
              label="Close"
              givesWay
              size={42}
              color={tone.ink}
              ground={tone.ground}
              onPress={leave}
              style={[styles.close, { top: insets.top + 12 }]}
            />
            <View style={[styles.tools, { top: insets.top + 12 }]}>
              <ToolBar tools={tools.filter((tool) => tool !== false)} />
            </View>
          </Fade>

          <View style={[styles.bottom, { paddingBottom: insets.bottom + 16 }]}>
            {voices.message !== '' && isResting && (
              <Text accessibilityLiveRegion="polite" style={styles.error}>
                {voices.message}
              </Text>
            )}
            <Fade shown={isResting} goes={100} waits={SLIDE_OUT_MS} style={styles.resting}>
              <View {...outOfReach(!isResting)} style={[styles.resting, !isResting && styles.away]}>
                {moment && (
                  <MomentBar
                    original={moment.aspect || 1}
                    aspect={aspect}
                    onAspect={(chosen) => {
                      setAspect(chosen);
                      // Gets the new shape as an argument because `setAspect` shows only in the
                      // next render; until then `framing` still knows the old one.
                      framing.fill(chosen);
                    }}
                    onTurn={framing.turn}
                    onReset={framing.reset}
                  />
                )}
                {asset.kind === 'audio' && (
                  <Strip>
                    <Choice label="Background">
                      {[...STORY_BGS].map(([key, colors]) => (
                        <Swatch
                          key={key}
                          label={`Background ${key}`}
                          colors={colors}
                          size={34}
                          rings={WHITE_RINGS}
                          chosen={key === background}
                          onPress={() => setBackground(key)}
                        />
                      ))}
                    </Choice>
                  </Strip>
                )}
                <BrandPill
                  icon={moment ? 'check' : 'user'}
                  label={moment ? 'Done' : posting ? 'Posting…' : 'Your story'}
                  disabled={posting}
                  edged={asset.kind === 'audio'}
                  onPress={() => void post()}
                />
              </View>
            </Fade>
          </View>
          <SlideUp
            open={panel === 'draw'}
            height={DRAW_PANEL_H + insets.bottom}
            style={[styles.bottom, { paddingBottom: insets.bottom + 16 }]}
          >
            <ToneContext value={moment ? tone : ON_PICTURE}>
              <DrawPanel
                open={panel === 'draw'}
                style={brush}
                onStyle={setBrush}
                onUndo={editor.undoStroke}
                onDone={() => editor.togglePanel(null)}
              />
            </ToneContext>
          </SlideUp>
        </View>

        <ToneContext value={ON_DARK}>
          <StickerPanel
            open={panel === 'stickers'}
            onPick={editor.add}
            onClose={() => editor.togglePanel(null)}
          />
          <TextWriting
            layer={text?.type === 'text' ? text : null}
            onChange={(changes) => text && editor.change(text.id, changes)}
            onDone={finishWriting}
            onMiddle={(y) => {
              // The text was written as large as on a canvas that fills the page.
              const scale = width / OVERLAY_REF_WIDTH / layerFactor(box);
              // `y` counts from the page's upper edge, a place in fractions of the card. With the
              // card at 197.5 and 366 high, a middle at 270 becomes 72.5 / 366, about 0.2. A
              // story's card starts at 0, so there it is simply y / height.
              writtenAt.current = { x: 0.5, y: (y - card.top) / box.h, scale, rotate: 0 };
            }}
          />
          <RecordingCover
            engine={voices.engine}
            line="Recording a voice note…"
            keep="Stop"
            onKeep={() => void voices.stop()}
          />
        </ToneContext>
        {/* "Done" lies where "Your story" comes up: a second tap must not post. */}
        {changes > 0 && <DoubleTapShield key={changes} />}
      </View>
    </ToneContext>
  );
}

/** How often a value has become another one. */
function useChanges(value: string | null): number {
  // Starts at 0 with the first value, so opening the editor puts up no shield.
  const [held, setHeld] = useState({ value, changes: 0 });
  // Setting state while rendering makes React draw again at once, before the children, so the
  // shield is there in the same update as the change. The comparison stops it from looping.
  if (held.value !== value) setHeld({ value, changes: held.changes + 1 });
  return held.changes;
}

interface Card {
  width: number;
  height: number;
  left: number;
  top: number;
}

/** A story fills the page; a Moment's card stands between the tools and the bar below. */
function useCanvasBox(aspect: number | null): { card: Card; box: Box } {
  const { width, height } = useFrameSize();
  const { top, bottom } = useSafeAreaInsets();
  if (aspect === null) return { card: { width, height, left: 0, top: 0 }, box: { w: width, h: height } };
  // 70 below the upper inset are left to the close button and tools, 166 above the lower one to
  // the bar.
  const start = top + 70;
  const band = height - start - (bottom + 166);
  // The width is bound by the page less 12 on each side, or by the band's height. On a page of 390
  // by 844 with insets of 47 and 34 the band is 527: an aspect of 1 gives 366 by 366, one of 0.5
  // gives 263.5 by 527. The card is then centred in the band.
  const w = Math.min(width - 24, band * aspect);
  const h = w / aspect;
  return {
    card: { width: w, height: h, left: (width - w) / 2, top: start + (band - h) / 2 },
    box: { w, h },
  };
}

/**
 * The first source that applies wins: a Moment's earlier look, then the layers of a story already
 * made, and only then fresh layers for a voice and a shared post. Anything already made comes back
 * as it was, with no voice or share layer added.
 */
function firstLayers(asset: EditorAsset, moment: MomentCanvas | null): StoryOverlay[] {
  if (moment) return moment.initial?.overlays ?? [];
  const { kind, voiceUri, voiceDurationMs = 0, shareCard, made } = asset;
  if (made) return made.overlays;
  const layers: StoryOverlay[] = [];
  const place = { x: 0.5, scale: 1, rotate: 0 };
  // At 0.6 the voice sits below the shared post at 0.46, so the two start apart when an asset
  // brings both: at 480 and 368 on a canvas 800 high.
  if (kind === 'audio' && voiceUri)
    layers.push({ type: 'voice', uri: voiceUri, durationMs: voiceDurationMs, ...place, y: 0.6 });
  if (shareCard) layers.push({ type: 'share', ...shareCard, ...place, y: 0.46 });
  return layers;
}

/** A recording that is on no canvas any more needs no room on the phone. */
function dropVoice(layer: StoryOverlay) {
  // Layers of other kinds, and voices without a `uri`, are passed over, so callers can hand in any
  // layer.
  if (layer.type === 'voice' && layer.uri) dropTake({ uri: layer.uri, mimeType: '' });
}

/**
 * With the lower inset, how far the drawing sheet slides. It has to cover the sheet's real height,
 * or a strip of it would still show at the end of the slide and then vanish.
 */
const DRAW_PANEL_H = 170;
const WHITE_RINGS = ['#ffffff', 'rgba(255,255,255,0.5)'] as const;

const styles = StyleSheet.create({
  page: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  fill: StyleSheet.absoluteFill,
  open: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  dim: { ...StyleSheet.absoluteFill, backgroundColor: 'rgba(0,0,0,0.45)', pointerEvents: 'none' },
  box: { position: 'absolute', ...clipped },
  close: { position: 'absolute', left: 14 },
  tools: { position: 'absolute', right: 14, gap: 10, alignItems: 'flex-end', pointerEvents: 'box-none' },
  bottom: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    gap: 10,
    pointerEvents: 'box-none',
  },
  resting: { width: '100%', alignItems: 'center', gap: 10, pointerEvents: 'box-none' },
  away: { pointerEvents: 'none' },
  error: { color: '#ff6b81', fontSize: 14, fontWeight: '600', textAlign: 'center', paddingHorizontal: 24 },
});
