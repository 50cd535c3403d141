import { useCallback, useEffect, useState } from 'react';
import { Animated, ScrollView, StyleSheet, Text, TextInput, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { clampAspect } from '#/components/canvas/momentAspect';
import { Icon } from '#/components/icons/Icon';
import { IconButton } from '#/components/IconButton';
import { useSlideDepth } from '#/components/page/depth';
import { useInSight } from '#/components/page/inSight';
import { useKeyboardHeight } from '#/components/page/keyboard';
import { outOfReach } from '#/components/page/outOfReach';
import { useOwnFocus } from '#/components/page/useOwnFocus';
import { useTheme } from '#/components/theme';
import { Touchable } from '#/components/Touchable';
import { useBack } from '#/lib/backLayers';
import { useSegmentLoop } from '#/lib/moments/segmentsLoop';
import { holdPage, holdUpdates } from '#/lib/unsavedWork';
import { focusIfLost } from '#/platform/focus';
import { GROWING } from '#/platform/textField';
import { useFrameSize } from '#/platform/window';
import { social } from '#/social';
import { StoryEditor } from '#/screens/stories/editor/StoryEditor';
import { written } from '#/shared/written';
import { VideoTrimmer } from '../trimmer/VideoTrimmer';
import { FinalScrubber } from './FinalScrubber';
import { BusyCover, Layer } from './Layer';
import { MAX_CAPTION, type TagEntry } from './momentDraft';
import { Preview } from './Preview';
import { shareMoment } from './shareMoment';
import { Sources, Tool } from './Sources';
import { TagRow } from './TagRow';
import { useFieldInSight } from './useFieldInSight';
import { type BegunMoment, useBegunMoment } from './useBegunMoment';
import { useLeave } from './useLeave';
import { useMedia } from './useMedia';

export interface NewMomentProps {
  token: string;
  onClose: () => void;
  /** Right after `onClose`, when a Moment is on its way. */
  onPosted: () => void;
}

/** Makes a Moment of one photo or video. */
export function NewMoment({ token, onClose, onPosted }: NewMomentProps) {
  const theme = useTheme();
  const insets = useSafeAreaInsets();
  const frame = useFrameSize();
  const keyboard = useKeyboardHeight();
  const inSight = useInSight();
  const page = useOwnFocus(true);
  const isPrivate = useIsPrivate(token);
  const [caption, setCaption] = useState('');
  const [tags, setTags] = useState<TagEntry>({ extra: [], draft: '' });
  const [error, setError] = useState('');
  const [layer, setLayer] = useState<'editor' | 'trimmer' | null>(null);
  const { away, leave: slideAway, isLeaving } = useLeave(onClose);
  const made = useMedia(setError);
  const { media, setMedia, player, setPlayer, duration, cut, kept, total, aspect } = made;
  const isBegun = media !== null || caption !== '';
  const putBack = (left: BegunMoment) => {
    const hasTags = tags.extra.length > 0 || tags.draft !== '';
    if (isBegun || hasTags || !made.isUntouched()) return false;
    setMedia(left.media);
    setCaption(left.caption);
    setTags(left.tags);
    return true;
  };
  const begun = useBegunMoment({ media, caption, tags }, putBack, made.takeLost);
  const leave = (then?: () => void) => {
    begun.end();
    slideAway(then);
  };
  const fields = useFieldInSight(keyboard);
  useSlideDepth(true);
  useBack(true, () => leave());
  useEffect(() => holdUpdates(), []);
  useEffect(() => (isBegun ? holdPage(true) : undefined), [isBegun]);
  useSegmentLoop(player, kept);
  // The button that picked the file is gone, and the focus with it.
  useEffect(() => focusIfLost(page.current), [media?.key, page]);

  const openEditor = useCallback(() => setLayer('editor'), []);
  const toggleSound = useCallback(
    () => setMedia((now) => now && { ...now, silent: !now.silent }),
    [setMedia],
  );
  const closeLayer = () => setLayer(null);

  function share() {
    if (isLeaving()) return;
    const moment = { token, media, caption, tags, duration, cut, total };
    shareMoment(moment, { onError: setError, onStarted: () => leave(onPosted) });
  }

  const isReady = media !== null && written(caption) !== '';
  return (
    <Animated.View
      ref={page}
      tabIndex={-1}
      style={[styles.page, { backgroundColor: theme.bg, transform: [{ translateX: away }] }]}
    >
      <View {...outOfReach(layer !== null)} style={[styles.content, { paddingTop: insets.top }]}>
        <View style={styles.header}>
          <View style={styles.side}>
            <IconButton icon="close" label="Close" givesWay onPress={() => leave()} />
          </View>
          <Text accessibilityRole="header" numberOfLines={1} style={[styles.title, { color: theme.text }]}>
            New moment
          </Text>
          <View style={[styles.side, styles.right]}>
            <Touchable
              reach={6}
              onPress={share}
              style={[styles.share, { backgroundColor: isReady ? theme.primary : theme.fill }]}
            >
              <Text style={[styles.shareText, { color: isReady ? '#ffffff' : theme.text3 }]}>Share</Text>
            </Touchable>
          </View>
        </View>
        <ScrollView
          {...fields.scroll}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          contentContainerStyle={{ paddingBottom: keyboard + insets.bottom + 28 }}
        >
          {media ? (
            <View>
              <Preview
                key={media.key}
                asset={media.asset}
                kind={media.kind}
                edit={media.look}
                aspect={media.look?.aspect ? clampAspect(media.look.aspect) : aspect}
                stageW={frame.width}
                maxH={frame.height * 0.6}
                loopWhole={!kept}
                paused={layer !== null || !inSight}
                onPlayer={setPlayer}
                badge={made.badge}
                onOpen={openEditor}
                soundOff={media.silent}
                onToggleSound={toggleSound}
              />
              {player && total > 0 && (
                <FinalScrubber player={player} segs={kept} total={total} seed={media.asset.uri} />
              )}
              <View style={styles.tools}>
                <Tool icon="edit" label="Edit" active={media.look !== null} onPress={openEditor} />
                {duration > 0.8 && (
                  <Tool
                    icon="scissors"
                    label="Trim"
                    active={cut !== null}
                    onPress={() => setLayer('trimmer')}
                  />
                )}
                <Tool icon="camera" label="Photo" onPress={() => void made.take('photo')} />
                <Tool icon="video" label="Record" onPress={() => void made.take('record')} />
                <Tool icon="image" label="Gallery" onPress={() => void made.take('gallery')} />
              </View>
            </View>
          ) : (
            <Sources onTake={(source) => void made.take(source)} />
          )}
          <View {...fields.form} style={styles.form}>
            <Text style={[styles.label, { color: theme.text2 }]}>CAPTION</Text>
            <View {...fields.place('caption')}>
              <TextInput
                accessibilityLabel="Caption"
                multiline
                maxLength={MAX_CAPTION}
                value={caption}
                onChangeText={(text) => {
                  setCaption(text);
                  setError('');
                }}
                onFocus={() => fields.enter('caption')}
                placeholder="Say something about it…"
                placeholderTextColor={theme.text3}
                style={[styles.caption, GROWING, { color: theme.text }]}
              />
            </View>
            <View style={[styles.line, { backgroundColor: theme.hairline }]} />
            <Text style={[styles.count, { color: theme.text3 }]}>
              {caption.length}/{MAX_CAPTION}
            </Text>
            <Text style={[styles.label, { color: theme.text2 }]}>TAGS</Text>
            <View {...fields.place('tags')}>
              <TagRow {...tags} caption={caption} onChange={setTags} onFocus={() => fields.enter('tags')} />
            </View>
            {isPrivate && (
              <View style={styles.private}>
                <Icon name="lock" size={16} color={theme.text2} />
                <Text style={[styles.notice, { color: theme.text2 }]}>
                  Your account is private, so only your followers will see this post.
                </Text>
              </View>
            )}
            {error !== '' && (
              <Text accessibilityLiveRegion="polite" style={[styles.error, { color: theme.notify }]}>
                {error}
              </Text>
            )}
          </View>
        </ScrollView>
      </View>
      {layer === 'editor' && media && (
        <Layer opening="Opening editor…" onCancel={closeLayer}>
          <StoryEditor
            asset={{ ...media.asset, kind: media.kind }}
            moment={{ aspect, initial: media.look }}
            onCancel={closeLayer}
            onLeftApp={({ background, ...look }) => begun.keep(look)}
            onDone={(look) => {
              setMedia({ ...media, look });
              closeLayer();
            }}
          />
        </Layer>
      )}
      {layer === 'trimmer' && media?.kind === 'video' && (
        <Layer opening="Opening trimmer…" onCancel={closeLayer}>
          <VideoTrimmer
            uri={media.asset.uri}
            duration={duration}
            initial={media.clips}
            onCancel={closeLayer}
            onDone={(clips) => {
              setMedia({ ...media, clips });
              closeLayer();
            }}
          />
        </Layer>
      )}
      {made.busy !== '' && <BusyCover text={made.busy} />}
    </Animated.View>
  );
}

function useIsPrivate(token: string): boolean {
  const [isPrivate, setIsPrivate] = useState(false);
  useEffect(() => {
    if (!token) return undefined;
    let shown = true;
    social.profile(token).then(
      (profile) => shown && setIsPrivate('is_private' in profile && profile.is_private === true),
      () => undefined,
    );
    return () => void (shown = false);
  }, [token]);
  return isPrivate;
}

const styles = StyleSheet.create({
  page: StyleSheet.absoluteFill,
  content: { flex: 1 },
  header: { flexDirection: 'row', alignItems: 'center', height: 52, paddingHorizontal: 8 },
  side: { width: 84, alignItems: 'flex-start' },
  right: { alignItems: 'flex-end', paddingRight: 8 },
  title: { flex: 1, fontSize: 17, fontWeight: '700', textAlign: 'center' },
  share: { height: 36, justifyContent: 'center', paddingHorizontal: 16, borderRadius: 18 },
  shareText: { fontSize: 15, fontWeight: '700' },
  tools: { flexDirection: 'row', justifyContent: 'center', gap: 6, paddingTop: 14 },
  form: { paddingHorizontal: 20, paddingTop: 22 },
  label: { fontSize: 12, fontWeight: '700', letterSpacing: 0.6, marginBottom: 8 },
  caption: { minHeight: 64, padding: 0, fontSize: 16, lineHeight: 22, textAlignVertical: 'top' },
  line: { height: StyleSheet.hairlineWidth, marginTop: 8 },
  count: { fontSize: 12.5, marginTop: 6, marginBottom: 12, textAlign: 'right' },
  private: { flexDirection: 'row', alignItems: 'center', gap: 8, marginTop: 16 },
  notice: { flex: 1, fontSize: 13.5, lineHeight: 19 },
  error: { fontSize: 14, fontWeight: '600', marginTop: 16 },
});
