import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '#/components/icons/Icon';
import { useTheme } from '#/components/theme';
import type { AnalyticsComparison, PostAnalytics } from '#/contract/analytics';
import { BRAND_B } from '#/lib/brand';
import { ActiveHeat, Area, Bars, Retention } from './charts';
import { clockHour, fmtCount, fmtDuration, fmtHours, per100, wholePercent } from './formats';
import { Card, Chips, Muted, Shares, Split, Stat, Stats, Strong } from './kit';
import { growthOf, type Metric } from './series';

interface TabProps {
  d: PostAnalytics;
}

const HOUR_MS = 3_600_000;
const isVoice = ({ kind }: PostAnalytics) => kind === 'voice';
const isPlayed = ({ media_kind }: PostAnalytics) => media_kind !== 'image';

export function Overview({ d }: TabProps) {
  const theme = useTheme();
  const { overview: at, typical, realtime } = d;
  const voice = isVoice(d);
  const played = isPlayed(d);
  const sum = (counts: readonly number[]) => fmtCount(counts.reduce((total, count) => total + count, 0));
  return (
    <>
      {typical && <Typical typical={typical} />}
      <Card
        title="Your post has had"
        sub="Counted from real views on the server — your own views are never included."
      >
        <Stats>
          <Stat
            label="Views"
            value={fmtCount(at.views)}
            hint={voice ? 'listened 3 s or more' : 'stayed, not swiped away'}
          />
          <Stat label={voice ? 'Listening time' : 'Watch time'} value={fmtHours(at.watch_time_s)} />
          <Stat
            label={played ? 'Average view duration' : 'Average look time'}
            value={fmtDuration(at.avg_view_s)}
          />
          {played ? (
            <Stat
              label="Average % viewed"
              value={wholePercent(at.avg_pct_viewed)}
              hint="over 100% = people replayed it"
            />
          ) : (
            <Stat label="Unique viewers" value={fmtCount(at.unique_viewers)} />
          )}
          <Stat label="Likes" value={fmtCount(at.likes)} />
          <Stat label="Comments" value={fmtCount(at.comments)} />
          <Stat label="Shares" value={fmtCount(at.shares)} />
          <Stat label="Saves" value={fmtCount(at.saves)} />
          <Stat label="Follows from this post" value={fmtCount(at.follows)} />
          <Stat label="Profile visits" value={fmtCount(at.profile_visits)} />
          {typeof at.reposts === 'number' && <Stat label="Reposts" value={fmtCount(at.reposts)} />}
          {played && <Stat label="Rewatches" value={fmtCount(at.rewatches)} />}
        </Stats>
      </Card>
      <OverTime d={d} />
      <Card
        title="Realtime"
        right={
          <Text style={[styles.right, { color: theme.text2 }]}>
            {`${sum(realtime.minutely_60m)} in the last hour`}
          </Text>
        }
      >
        <Text style={[styles.big, { color: theme.text }]}>{sum(realtime.hourly_48h)}</Text>
        <Text style={[styles.line, { color: theme.text2 }]}>Views · last 48 hours</Text>
        <Bars data={realtime.hourly_48h} labelFor={(index) => hoursAgo(48 - index)} />
        <Text style={[styles.line, styles.apart, { color: theme.text2 }]}>Last 60 minutes</Text>
        <Bars data={realtime.minutely_60m} height={50} labelFor={(index) => `${60 - index} min ago`} />
      </Card>
    </>
  );
}

function hoursAgo(hours: number): string {
  const then = new Date(Date.now() - hours * HOUR_MS);
  return `${then.toLocaleDateString(undefined, { weekday: 'short' })} ${clockHour(then)}`;
}

function Typical({ typical }: { typical: AnalyticsComparison }) {
  const theme = useTheme();
  const { rank, out_of, window_h, views, median_views } = typical;
  const span = window_h < 1 ? `${Math.round(window_h * 60)} min` : `${Math.round(window_h)} h`;
  return (
    <View style={[styles.banner, { backgroundColor: theme.fill, borderColor: theme.hairline }]}>
      <Icon name="chart" size={20} color={BRAND_B} />
      <Text style={[styles.bannerText, { color: theme.text }]}>
        {'Ranked '}
        <Text style={styles.heavy}>{`${rank} of ${out_of}`}</Text>
        {` among your recent posts for views in their first ${span} (${fmtCount(views)} vs typical ${fmtCount(median_views)}).`}
      </Text>
    </View>
  );
}

function OverTime({ d }: TabProps) {
  const [metric, setMetric] = useState<Metric>('views');
  const { totals, hourly, labelFor } = growthOf(d, metric);
  const metrics: [Metric, string][] = [
    ['views', 'Views'],
    ['watch_s', isVoice(d) ? 'Listening' : 'Watch time'],
    ['likes', 'Likes'],
    ['comments', 'Comments'],
    ['shares', 'Shares'],
    ['saves', 'Saves'],
    ['follows', 'Follows'],
  ];
  return (
    <Card title="Over time">
      <Chips label="Over time" options={metrics} value={metric} onChange={setMetric} />
      <Area
        data={totals}
        labelFor={labelFor}
        unit="in total"
        fmt={metric === 'watch_s' ? fmtHours : fmtCount}
      />
      <Muted>{`Running total since you posted, ${hourly ? 'hour by hour' : 'day by day'}.`}</Muted>
    </Card>
  );
}

const STAGES = ['First listeners', 'Growing', 'Gaining reach', 'Wide reach', 'Full reach'];

export function Reach({ d }: TabProps) {
  const theme = useTheme();
  const { overview, reach } = d;
  const voice = isVoice(d);
  const swiped = voice
    ? 'Swiped away = shown to them, but they moved on before 3 seconds.'
    : d.media_kind === 'video'
      ? 'Swiped away = gone in under 1.2 s having played less than 15% of it.'
      : 'Swiped away = gone from their screen in under 0.8 s.';
  return (
    <>
      <Card title="Shown in feeds">
        <Stats>
          <Stat label="Times shown" value={fmtCount(overview.impressions)} hint="on someone's screen" />
          <Stat label="Unique viewers" value={fmtCount(reach.unique_viewers)} />
        </Stats>
        <Strong>Viewed vs. swiped away</Strong>
        <Split a={overview.views} b={overview.swiped_away} aLabel="Viewed" bLabel="Swiped away" />
        <Muted>{swiped}</Muted>
      </Card>
      <Card title="How people found it" sub="Where each view happened.">
        {reach.sources.length > 0 ? (
          <Shares
            rows={reach.sources}
            sub={({ views, watch_s }) =>
              `${fmtCount(views)} views · ${fmtHours(watch_s)} ${voice ? 'listened' : 'watched'}`
            }
          />
        ) : (
          <Muted>No views yet.</Muted>
        )}
      </Card>
      {typeof reach.shares_dm === 'number' && (
        <Card title="Shares">
          <Split a={reach.shares_dm} b={reach.shares_external} aLabel="In chats" bLabel="Other apps" />
        </Card>
      )}
      {typeof reach.stage === 'number' && (
        <Card title="Launch audience">
          <Text style={[styles.stage, { color: theme.text }]}>
            {STAGES[Math.max(0, Math.min(4, reach.stage))]}
            {reach.still_owed
              ? ` · still being shown to more people it fits (${wholePercent(reach.still_owed)} of this round left)`
              : ' · it has reached everyone it was going to for now'}
          </Text>
        </Card>
      )}
    </>
  );
}

export function Engagement({ d }: TabProps) {
  const { engagement: at, overview } = d;
  const drop = at.biggest_drop;
  const rates = [
    { label: 'Likes', rate: at.like_rate },
    { label: 'Comments', rate: at.comment_rate },
    { label: 'Shares', rate: at.share_rate },
    { label: 'Saves', rate: at.save_rate },
    { label: 'Follows', rate: at.follow_rate },
  ];
  return (
    <>
      {isPlayed(d) ? (
        <Card
          title="Audience retention"
          sub={`How much of it people ${isVoice(d) ? 'heard' : 'watched'} — every play counted.`}
        >
          {at.retention?.length ? (
            <Retention curve={at.retention} duration={d.duration_s} drop={drop} />
          ) : (
            <Muted>No plays yet.</Muted>
          )}
          <Stats>
            <Stat label="Stayed past 3 seconds" value={wholePercent(at.stayed_past_3s)} />
            <Stat label="Watched to the end" value={wholePercent(at.finished_rate)} />
          </Stats>
          {drop && (
            <Muted>
              {`Biggest drop: ${wholePercent(drop.lost)} of plays ended between ${fmtDuration(drop.at_s)} and ${fmtDuration(drop.until_s)} (shaded).`}
            </Muted>
          )}
        </Card>
      ) : (
        <Card title="How long people looked">
          <Stats>
            <Stat label="Average look time" value={fmtDuration(overview.avg_view_s)} />
            <Stat label="Looked 3 s or more" value={wholePercent(at.stayed_past_3s)} />
          </Stats>
        </Card>
      )}
      <Card title="Out of every 100 views" sub="How often a view turned into each action.">
        <Shares rows={rates} metric={({ rate }) => rate} fmt={({ rate }) => per100(rate)} />
      </Card>
    </>
  );
}

export function Audience({ d: { audience: at } }: TabProps) {
  const theme = useTheme();
  const none = <Muted>No viewers yet.</Muted>;
  return (
    <>
      <Card
        title="Who watched"
        right={
          <Text
            style={[styles.right, { color: theme.text2 }]}
          >{`${fmtCount(at.unique_viewers)} people`}</Text>
        }
      >
        <Strong>Followers vs. not following you</Strong>
        <Split a={at.followers} b={at.non_followers} aLabel="Followers" bLabel="Not following" />
        <Muted>
          {`Watch time: followers ${fmtHours(at.watch_s_followers)} · others ${fmtHours(at.watch_s_non_followers)}`}
        </Muted>
        <Strong>New vs. returning viewers</Strong>
        <Split a={at.new} b={at.returning} aLabel="New to you" bLabel="Returning" />
        <Muted>Returning = had already seen one of your other posts before this one.</Muted>
      </Card>
      <Card title="Age">{at.age.length > 0 ? <Shares rows={at.age} /> : none}</Card>
      <Card title="Gender" sub="Only for people who chose to add it to their profile.">
        {at.gender.length > 0 ? <Shares rows={at.gender} /> : none}
      </Card>
      <Card title="When your viewers are on Kivo">
        <ActiveHeat gridUtc={at.active_utc} />
      </Card>
    </>
  );
}

const styles = StyleSheet.create({
  banner: {
    flexDirection: 'row',
    gap: 11,
    borderRadius: 16,
    borderWidth: StyleSheet.hairlineWidth,
    padding: 14,
    marginBottom: 12,
  },
  bannerText: { flex: 1, fontSize: 13.5, lineHeight: 19 },
  heavy: { fontWeight: '800' },
  right: { fontSize: 12.5, fontVariant: ['tabular-nums'] },
  big: { fontSize: 22, fontWeight: '900', fontVariant: ['tabular-nums'], marginTop: 10 },
  line: { fontSize: 12.5 },
  apart: { marginTop: 16 },
  stage: { fontSize: 13.5, lineHeight: 20, marginTop: 8 },
});
