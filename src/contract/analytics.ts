/** How a post is doing, for its author. Counts are whole, `_s` are seconds, rates run from 0 to 1. */
export interface PostAnalytics {
  kind: 'voice' | 'moment';
  media_kind: 'voice' | 'video' | 'image';
  media_id: string;
  poster_id?: string | null;
  caption?: string | null;
  created_at: number;
  duration_s?: number | null;
  generated_at: number;
  /** Footnotes. */
  notes?: string[] | null;
  overview: AnalyticsOverview;
  /** Absent until there are enough recent posts to compare with. */
  typical?: AnalyticsComparison | null;
  timeline: AnalyticsTimeline;
  realtime: {
    /** 48 counts, oldest first. */
    hourly_48h: number[];
    /** 60 counts, oldest first. */
    minutely_60m: number[];
  };
  reach: AnalyticsReach;
  engagement: AnalyticsEngagement;
  audience: AnalyticsAudience;
}

export interface AnalyticsOverview {
  views: number;
  watch_time_s: number;
  avg_view_s?: number | null;
  /** Above 1 when people replayed. */
  avg_pct_viewed?: number | null;
  unique_viewers: number;
  likes: number;
  comments: number;
  shares: number;
  saves: number;
  /** Follows and profile visits that came from this post. */
  follows: number;
  profile_visits: number;
  reposts?: number | null;
  rewatches: number;
  impressions: number;
  swiped_away: number;
}

/** This post among its author's recent ones, by views in the same time after publishing. */
export interface AnalyticsComparison {
  rank: number;
  out_of: number;
  window_h: number;
  views: number;
  median_views: number;
}

/** Series since publishing, first entry first; all but the first are per day. */
export interface AnalyticsTimeline {
  hourly_first_48h: number[];
  views?: number[];
  watch_s?: number[];
  likes?: number[];
  comments?: number[];
  shares?: number[];
  saves?: number[];
  follows?: number[];
}

export interface AnalyticsReach {
  unique_viewers: number;
  sources: { key?: string; label: string; pct?: number | null; views: number; watch_s: number }[];
  shares_dm?: number | null;
  shares_external: number;
  /** Step 0 to 4 of showing a new post to ever more people. */
  stage?: number | null;
  /** Share of the current step still to come. */
  still_owed?: number | null;
}

export interface AnalyticsEngagement {
  /** Share of plays still running at evenly spaced points from start to end. */
  retention?: number[] | null;
  stayed_past_3s?: number | null;
  finished_rate?: number | null;
  biggest_drop?: { at_s: number; until_s: number; lost: number } | null;
  like_rate?: number | null;
  comment_rate?: number | null;
  share_rate?: number | null;
  save_rate?: number | null;
  follow_rate?: number | null;
}

export interface AnalyticsAudience {
  unique_viewers: number;
  followers: number;
  non_followers: number;
  watch_s_followers: number;
  watch_s_non_followers: number;
  new: number;
  returning: number;
  age: AudienceShare[];
  gender: AudienceShare[];
  /** 7 days from Monday, each 24 hours in UTC. */
  active_utc: number[][];
}

export interface AudienceShare {
  key?: string;
  label: string;
  pct?: number | null;
}
