// The languages of captions, as codes and as people name them.

/** A language into which YouTube offers to translate captions. */
export interface TranslationLanguage {
  languageCode: string;
  name: string;
}

const LANGUAGE_NAMES: readonly (readonly [code: string, words: string])[] = [
  ['ar', 'arabic|عربي|عربى|العربية|العربيه|عربية|بالعربي|بالعربية'],
  ['en', 'english|انجليزي|إنجليزي|الانجليزية|الإنجليزية|انجليزية|إنجليزية|انكليزي|بالانجليزي|بالإنجليزي'],
  ['fr', 'french|فرنسي|الفرنسية|فرنسية|français|francais'],
  ['es', 'spanish|اسباني|إسباني|الاسبانية|الإسبانية|español|espanol'],
  ['de', 'german|الماني|ألماني|الألمانية|deutsch'],
  ['it', 'italian|ايطالي|إيطالي|الإيطالية|italiano'],
  ['pt', 'portuguese|برتغالي|البرتغالية|português'],
  ['ru', 'russian|روسي|الروسية'],
  ['tr', 'turkish|تركي|التركية|türkçe'],
  ['fa', 'persian|farsi|فارسي|الفارسية'],
  ['ur', 'urdu|اردو|الأردية'],
  ['hi', 'hindi|هندي|الهندية'],
  ['id', 'indonesian|اندونيسي|الإندونيسية'],
  ['zh', 'chinese|mandarin|صيني|الصينية'],
  ['ja', 'japanese|ياباني|اليابانية'],
  ['ko', 'korean|كوري|الكورية'],
  ['he', 'hebrew|عبري|العبرية'],
];
const CODE_OF = new Map(
  LANGUAGE_NAMES.flatMap(([code, words]) => words.split('|').map((word) => [word, code])),
);
const LANGUAGE_TAG = /^[a-z]{2,3}(?:[-_][a-z\d]{2,8})*$/;
/** As they were called before 1989. YouTube still uses both. */
const OLD_CODES = new Map([
  ['iw', 'he'],
  ['in', 'id'],
]);

/** "pt" of "pt-BR". */
export function baseLanguage(code: string): string {
  const [base = ''] = code.toLowerCase().split(/[-_]/);
  return OLD_CODES.get(base) ?? base;
}

/** The base code for a language's name or code; empty for what is neither. */
export function languageCode(text: string, translations: readonly TranslationLanguage[] = []): string {
  const wanted = text.trim().toLowerCase();
  if (!wanted) return '';
  const known = CODE_OF.get(wanted);
  if (known) return known;
  if (LANGUAGE_TAG.test(wanted)) return baseLanguage(wanted);
  const offered = translations.find(({ name }) => `${name.toLowerCase()} `.startsWith(`${wanted} `));
  return offered ? baseLanguage(offered.languageCode) : '';
}
