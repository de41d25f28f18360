// The interface languages, and the lookup of a text in one of them.
import { agreeWithCounts } from './arabic-counts.ts';
import { ARABIC_STRINGS } from './arabic-table.ts';
import { localForm } from '../../../shared/language/local-times.ts';
import { amongArabic } from '../../../shared/language/interface-text.ts';
import {
  fillPlaceholders,
  type Sayable,
  type TextValues,
  translatedValues,
} from '../../../shared/language/said.ts';

export interface UiLanguage {
  code: 'en' | 'ar';
  /** The language's own name. */
  native: string;
  dir: 'ltr' | 'rtl';
  strings: ReadonlyMap<string, string>;
}

const ENGLISH: UiLanguage = { code: 'en', native: 'English', dir: 'ltr', strings: new Map() };
const ARABIC: UiLanguage = { code: 'ar', native: 'العربية', dir: 'rtl', strings: ARABIC_STRINGS };
const UI_LANGUAGES = [ENGLISH, ARABIC];

export const UI_LANGUAGE_CHOICES = UI_LANGUAGES.map(({ code, native, dir }) => ({ code, native, dir }));

export function findUiLanguage(code: string | null | undefined): UiLanguage {
  return UI_LANGUAGES.find((language) => language.code === code) ?? ENGLISH;
}

/** Arabic that opens with a Latin name. */
const OPENS_IN_LATIN = /^[^\p{L}\u200f]*\p{Script=Latin}.*\p{Script=Arabic}/su;

/** `dir="auto"` and tooltips take their direction from the first letter, so such a text begins with a mark for it. */
const fromTheRight = (text: string) => (OPENS_IN_LATIN.test(text) ? `\u200f${text}` : text);

/** For code that cannot read the language context. Screens use `useTranslate`. */
export function translateFor(code: string | null | undefined, text: Sayable, values?: TextValues): string {
  if (typeof text !== 'string') return translateFor(code, text.text, text.values);
  const { strings, dir } = findUiLanguage(code);
  const row = strings.get(text) ?? localForm(text, code ?? undefined);
  const worded = values && translatedValues(values, (said) => translateFor(code, said));
  const shown = worded && dir === 'rtl' ? amongArabic(worded) : worded;
  if (row === undefined) return fillPlaceholders(text, shown);
  return fromTheRight(fillPlaceholders(shown ? agreeWithCounts(row, shown) : row, shown));
}
