export interface SettingsRow {
  key: string;
  /** What the search looks at: not always the text that shows. */
  label: string;
}

export interface SettingsGroup<R extends SettingsRow = SettingsRow> {
  title: string;
  rows: R[];
}

export interface SettingsMatches<R extends SettingsRow> {
  groups: SettingsGroup<R>[];
  logOut: boolean;
}

export function searchSettings<R extends SettingsRow>(
  groups: SettingsGroup<R>[],
  text: string,
): SettingsMatches<R> {
  const query = text.trim().toLowerCase();
  return {
    groups: groups
      .map(({ title, rows }) => ({
        title,
        rows: rows.filter(({ label }) => label.toLowerCase().includes(query)),
      }))
      .filter(({ rows }) => rows.length > 0),
    logOut: 'log out'.includes(query),
  };
}

export const SENSITIVITY_LEVELS = [
  {
    value: 30,
    label: 'Less',
    description:
      'Blur more aggressively — anything our filter is even a little unsure about gets covered first.',
  },
  { value: 70, label: 'Standard', description: "The default — only what's clearly flagged gets blurred." },
  {
    value: 100,
    label: 'More',
    description: 'Show everything. Nothing gets blurred, even posts our filter flags.',
  },
] as const;

/** The place of the level nearest to a stored value; of two equally near ones the lower. */
export function sensitivityLevel(value: number): number {
  const away = SENSITIVITY_LEVELS.map((level) => Math.abs(level.value - value));
  return away.indexOf(Math.min(...away));
}
