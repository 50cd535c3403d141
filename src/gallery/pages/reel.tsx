/*
 * Draws the reel and the pieces around it: the full screen for a stored session, then the feed
 * editors, lyrics, aurora backgrounds and switches on sample data. Only the full reel loads a
 * session here. The lyrics follow a simulated clock instead of a sound, and the sample words,
 * topics and feed are built once for the module.
 */
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { AppModal } from '#/components/overlay/AppModal';
import { useTheme } from '#/components/theme';
import type { CustomFeed } from '#/contract/feeds';
import type { CaptionWord } from '#/contract/voice';
import { refreshMediaKey } from '#/media';
import { FeedEditor } from '#/screens/feeds/FeedEditor';
import { FeedMenu } from '#/screens/feeds/FeedMenu';
import { FeedScreen } from '#/screens/voice/reel/FeedScreen';
import { Aurora, AURORA_PALETTES } from '#/screens/voice/reel/Aurora';
import { GlassToggle } from '#/components/glass/GlassToggle';
import { LyricsStage } from '#/screens/voice/reel/LyricsStage';
import { loadSession, type Session } from '#/sessionStore';
import { inBothThemes } from '../inBothThemes';
import { Opens, Press } from '../Opens';
import type { GalleryPage } from '../types';

const SAID =
  'We took the night train home. Nobody slept. Somewhere after midnight a stranger opened a tin of biscuits and the whole carriage woke up to share them.';
/**
 * Words start 0.42 s apart and last 0.35 s, which leaves a gap of 0.07 s between neighbours: the
 * first runs from 0.5 to 0.85, the second from 0.92 to 1.27.
 */
const words: CaptionWord[] = SAID.split(' ').map((word, index) => ({
  word,
  start: 0.5 + index * 0.42,
  end: 0.85 + index * 0.42,
}));
/**
 * Length of the loop in seconds. The last of the 27 words ends at 0.85 + 26 × 0.42 = 11.77, so a
 * pause of about two seconds follows before the clock wraps. A longer sentence needs a larger
 * value.
 */
const LENGTH_S = 14;
const topics = ['Music', 'Cricket', 'Food', 'Travel', 'Poetry', 'Science', 'Film', 'Books', 'Sleep'].map(
  (label) => ({ id: label.toLowerCase(), label }),
);
/**
 * Genres hold topic ids, which are the labels in lower case, so 'Poetry' would equal none of them.
 */
const feed: CustomFeed = { id: '1', name: 'Late night', genres: ['poetry', 'sleep'] };

/** The reel of whoever is signed in on this browser. */
function WholeReel() {
  // Null both while the stored session loads and when there is none; either way the label asks to
  // sign in and the modal stays hidden even after a press.
  const [session, setSession] = useState<Session | null>(null);
  useEffect(() => {
    void loadSession().then(async (stored) => {
      // Awaited before the session is set, so FeedScreen doesn't mount until the refresh is
      // through.
      if (stored) await refreshMediaKey(stored.token, stored.user.user_id);
      setSession(stored);
    });
  }, []);
  return (
    <Opens label={session ? 'Open the reel' : 'Sign in first'}>
      {(open, close) => (
        <AppModal visible={open && session !== null} onRequestClose={close}>
          {session && <FeedScreen session={session} onOpenUser={close} />}
        </AppModal>
      )}
    </Opens>
  );
}

function Lyrics() {
  const { isDark } = useTheme();
  const [time, setTime] = useState(0);
  const [playing, setPlaying] = useState(true);
  useEffect(() => {
    if (!playing) return;
    // Ten steps of 0.1 s make up each second, and the remainder brings 14 back to 0. The
    // functional update keeps time out of the dependencies, so the timer isn't torn down at each
    // tick. While a hold has cleared it, time stays put and playing resumes from there.
    const timer = setInterval(() => setTime((now) => (now + 0.1) % LENGTH_S), 100);
    return () => clearInterval(timer);
  }, [playing]);
  // Repeated steps of 0.1 gather floating-point error, hence the rounding to a tenth before
  // LyricsStage gets the time.
  return (
    <View style={styles.stage}>
      <Aurora seed={isDark ? 1 : 3} active isDark={isDark} height={360} />
      <LyricsStage
        words={words}
        curTimeSec={Math.round(time * 10) / 10}
        live
        playing={playing}
        ink={isDark ? '#ffffff' : '#0a0a0a'}
        inkDim={isDark ? 'rgba(255,255,255,0.5)' : 'rgba(10,10,10,0.42)'}
        onWordPress={(_, { start }) => setTime(start)}
        onHoldStart={() => setPlaying(false)}
        onHoldEnd={() => setPlaying(true)}
        style={{ flex: 1 }}
      />
    </View>
  );
}

function Palettes() {
  const { isDark } = useTheme();
  return (
    <View style={styles.palettes}>
      {AURORA_PALETTES.map((_, seed) => (
        <View key={seed} style={styles.palette}>
          <Aurora seed={seed} active isDark={isDark} height={180} />
        </View>
      ))}
    </View>
  );
}

function Switches() {
  const [on, setOn] = useState(true);
  // Both switches share one value, the second inverted, so flipping either moves both.
  return (
    <>
      <GlassToggle value={on} onChange={setOn} label="Auto-scroll" sub="Moves on when a voice ends" />
      <GlassToggle value={!on} onChange={(off) => setOn(!off)} />
    </>
  );
}

function Editors() {
  // Doubles as the open state of the menu: null means closed, and its four callbacks all just set
  // it back to null.
  const [menuOf, setMenuOf] = useState<CustomFeed | null>(null);
  const close = () => setMenuOf(null);
  // Saving only closes an editor; nothing is stored. The second editor starts from an existing
  // feed, with a limit of three genres and a fixed error, so that state shows without a failing
  // request.
  return (
    <>
      <Opens label="New feed">
        {(open, onClose) => <FeedEditor {...{ open, onClose }} genres={topics} onSave={onClose} />}
      </Opens>
      <Opens label="Edit topics">
        {(open, onClose) => (
          <FeedEditor
            {...{ open, onClose, feed }}
            genres={topics}
            maxGenres={3}
            onSave={onClose}
            error="Could not save. Try again."
          />
        )}
      </Opens>
      <Press label="Menu of a feed" onPress={() => setMenuOf(feed)} />
      <FeedMenu feed={menuOf} onClose={close} onRename={close} onGenres={close} onDelete={close} />
    </>
  );
}

export const page: GalleryPage = {
  title: 'reel',
  items: [
    { name: 'reel', draw: WholeReel },
    { name: 'feeds', draw: inBothThemes(Editors) },
    { name: 'lyrics', draw: inBothThemes(Lyrics) },
    { name: 'aurora', draw: inBothThemes(Palettes) },
    { name: 'switch', draw: inBothThemes(Switches) },
  ],
};

const styles = StyleSheet.create({
  stage: { height: 360, padding: 16, overflow: 'hidden' },
  palettes: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  palette: { width: 84, height: 180, overflow: 'hidden' },
});
