import { useEffect, useState } from 'react';
import { social } from '#/social';

/** The settings that rows change in place. Each shows at once and falls back when the server refuses. */
export function useSettings(open: boolean, token: string) {
  const [isPrivate, setIsPrivate] = useState(false);
  const [suggestible, setSuggestible] = useState(true);
  const [sensitivity, setSensitivity] = useState(70);

  useEffect(() => {
    if (!open || !token) return undefined;
    let wanted = true;
    void social.profile(token).then(
      (profile) => {
        if (!wanted || profile.unavailable) return;
        setIsPrivate(Boolean(profile.is_private));
        setSuggestible(profile.suggestible !== false);
        setSensitivity(profile.sensitivity_threshold ?? 70);
      },
      () => undefined,
    );
    return () => {
      wanted = false;
    };
  }, [open, token]);

  return {
    isPrivate,
    suggestible,
    sensitivity,
    changePrivacy(next: boolean) {
      setIsPrivate(next);
      social.setPrivacy(token, next).catch(() => setIsPrivate(!next));
    },
    changeSuggestible(next: boolean) {
      setSuggestible(next);
      social.setSuggestible(token, next).catch(() => setSuggestible(!next));
    },
    changeSensitivity(next: number) {
      const before = sensitivity;
      setSensitivity(next);
      social.setSensitivity(token, next).catch(() => setSensitivity(before));
    },
  };
}
