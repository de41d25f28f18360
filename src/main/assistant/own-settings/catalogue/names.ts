// How a name or a value that someone said is compared with those of the program.
import { toText } from '../../../../shared/basics/records.ts';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { isSameName } from '../../../../shared/language/names.ts';
import { wholeText, wholeWords } from '../../../../shared/text/phrases.ts';

/** Lower case, without quotation marks and apostrophes, and with single blanks. */
export function words(value: unknown): string {
  return toText(value)
    .toLowerCase()
    .replace(/[“”"'’]/g, '')
    .replace(/\s+/g, ' ')
    .trim();
}

export function sameName(first: unknown, second: unknown): boolean {
  return isSameName(toText(first), toText(second));
}

/** Words that are written together, apart, or with a hyphen. */
export function joined(...parts: string[]): string {
  return parts.join(String.raw`[\s-]?`);
}

export type NameTest = (normalised: string) => boolean;

/** Whether a text in the form of `words` holds one of the names. For the lists' notation see shared/text/phrases.ts. */
export function named(...lists: string[]): NameTest {
  const pattern = lazy(() => wholeWords(...lists));
  return (normalised) => pattern().test(normalised);
}

/** Whether such a text is one of the names, and nothing else. */
export function isName(...lists: string[]): NameTest {
  const pattern = lazy(() => wholeText(...lists));
  return (normalised) => pattern().test(normalised);
}
