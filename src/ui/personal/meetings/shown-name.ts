// The names that Dorvane gives by itself. They are kept in English, and shown in the user's language.
import { phrase, type Translate } from '../../kit/language/phrase.ts';

const GIVEN = [phrase('You'), phrase('Unassigned'), phrase('Everybody')];

export function shownName(name: string, t: Translate): string {
  const n = /^Speaker (\d+)$/.exec(name)?.[1];
  if (n) return t('Speaker {n}', { n });
  const given = GIVEN.find((each) => each === name);
  return given ? t(given) : name;
}
