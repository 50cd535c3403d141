import { useEffect, useEffectEvent } from 'react';
import { loadSurely } from '#/lib/serverBack';
import { social } from '#/social';
import { useSwitches } from './useSwitches';

/** The settings that rows change in place. */
export function useSettings(open: boolean, token: string) {
  const { values, asking, change, round } = useSwitches(
    { isPrivate: false, suggestible: true, sensitivity: 70 },
    open,
  );
  const ask = useEffectEvent(asking);

  useEffect(() => {
    if (!open || !token) return undefined;
    return loadSurely(
      async () => ({ take: ask(), profile: await social.profile(token) }),
      ({ take, profile }) => {
        if (profile.unavailable) return;
        take({
          isPrivate: Boolean(profile.is_private),
          suggestible: profile.suggestible !== false,
          sensitivity: profile.sensitivity_threshold ?? 70,
        });
      },
    );
  }, [open, token, round]);

  const nothing = () => ({});
  return {
    ...values,
    changePrivacy: (isPrivate: boolean) =>
      change({ isPrivate }, () => social.setPrivacy(token, isPrivate).then(nothing)),
    changeSuggestible: (suggestible: boolean) =>
      change({ suggestible }, () => social.setSuggestible(token, suggestible).then(nothing)),
    changeSensitivity: (sensitivity: number) =>
      change({ sensitivity }, () => social.setSensitivity(token, sensitivity).then(nothing)),
  };
}
