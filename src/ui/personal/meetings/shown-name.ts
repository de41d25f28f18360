// The names that Dorvane gives by itself. They are kept in English, and shown in the user's language.
import type { Translate } from '../../kit/language/phrase.ts';

export function shownName(name: string, t: Translate): string {
  const n = /^Speaker (\d+)$/.exec(name)?.[1];
  if (n) return t('Speaker {n}', { n });
  return name === 'You' ? t('You') : name;
}
