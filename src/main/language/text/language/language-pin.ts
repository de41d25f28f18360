// Removes the letters of alphabets that the user's one dictation language does not use. The recogniser sometimes
// answers a few words in a wrong one.
import { languageInfo } from '../../../../shared/language/languages.ts';
import { SCRIPT_TESTS } from '../../../../shared/language/scripts.ts';
import { closeUpMarks, collapseBlanks } from '../../../../shared/text/spacing.ts';

const NORDIC_LETTERS: Readonly<Record<string, string>> = {
  ð: 'd',
  Ð: 'D',
  þ: 'th',
  Þ: 'Th',
  æ: 'ae',
  Æ: 'Ae',
  ø: 'o',
  Ø: 'O',
  å: 'a',
  Å: 'A',
};

/** Every dictation language allows the ASCII letters, so only other letters, with their marks, need a look. */
const LETTER_WITH_MARKS = /(?![A-Za-z])(\p{L})(\p{M}*)/gu;
const SHARED_SCRIPT = /[\p{Script=Common}\p{Script=Inherited}]/u;
/** A noncharacter that stands where letters were cut, until the gap is tidied. */
const CUT = '\uFFFF';
const CUTS_AND_TATWEELS = /[\uFFFF\u0640](?:\s*[\uFFFF\u0640])*/g;

function tidyCuts(text: string, keepArabicMarks: boolean): string {
  const closed = text
    .replace(CUTS_AND_TATWEELS, (run) => (run.includes(CUT) ? CUT : run))
    .replace(/\uFFFF[ _-]+(?=\p{L})/gu, ' ')
    .replaceAll(CUT, '');
  const marked = closeUpMarks(keepArabicMarks ? closed : closed.replace(/[،؛؟]/g, ''))
    .replace(/([,.;:!?])[,.;:!?]+/g, '$1')
    .replace(/^[\s,.;:!?]+/, '');
  return collapseBlanks(marked)
    .replace(/ ?\n ?/g, '\n')
    .trim();
}

/** `cut` counts the letters removed, and `folded` the Nordic letters written plainly for English. */
export function enforceLanguagePin(
  text: string,
  language: string | null | undefined,
): { text: string; cut: number; folded: number } {
  const scripts = languageInfo(language)?.scripts;
  let cut = 0;
  let folded = 0;
  if (!scripts) return { text, cut, folded };
  const walked = text.replace(LETTER_WITH_MARKS, (written, letter: string, marks: string) => {
    const plain = language === 'en' ? NORDIC_LETTERS[letter] : undefined;
    if (plain) {
      folded++;
      return plain + marks;
    }
    if (SHARED_SCRIPT.test(letter) || scripts.some((script) => SCRIPT_TESTS[script].test(letter)))
      return written;
    cut++;
    return CUT;
  });
  return { text: cut === 0 ? walked : tidyCuts(walked, language === 'ar'), cut, folded };
}

/** The language to pin to, when the user dictates in only one. */
export function singlePinnedLanguage(languages: readonly string[]): string | undefined {
  const [only, other] = new Set(languages.map((code) => code.trim().toLowerCase()).filter(Boolean));
  return other ? undefined : only;
}
