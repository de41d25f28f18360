// Cuts a mixed text into stretches of one language each, by the script of its letters.
import { DEFAULT_LANGUAGE } from '../../../../shared/speech/voices.ts';
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';

export interface LanguageRun {
  text: string;
  language: string;
}

const SCRIPTS = [
  ['arabic', /\p{Script=Arabic}/u],
  ['devanagari', /\p{Script=Devanagari}/u],
  ['cyrillic', /\p{Script=Cyrillic}/u],
  ['han', /\p{Script=Han}/u],
  ['kana', /[\p{Script=Hiragana}\p{Script=Katakana}]/u],
  ['hebrew', /\p{Script=Hebrew}/u],
  ['greek', /\p{Script=Greek}/u],
  ['latin', /\p{Script=Latin}/u],
] as const;

type Script = (typeof SCRIPTS)[number][0];

const LATIN_LANGUAGES = ['en', 'es', 'fr', 'de', 'it', 'pt', 'tr', 'pl', 'nl'];

/** What belongs to the words after it. */
const HELD_BACK = /(?<![\s"'“”«»([{])[\s"'“”«»([{]+$/;

function scriptOf(character: string): Script | undefined {
  // The bulk of most texts, without a look at the tables.
  if (character < '\u0080') return /[a-z]/i.test(character) ? 'latin' : undefined;
  return SCRIPTS.find(([, pattern]) => pattern.test(character))?.[0];
}

function languageOf(script: Script | undefined, primary: string): string {
  switch (script) {
    case 'arabic':
      return primary === 'fa' ? 'fa' : 'ar';
    case 'cyrillic':
      return primary === 'uk' ? 'uk' : 'ru';
    case 'devanagari':
      return 'hi';
    case 'han':
      return 'zh';
    case 'kana':
      return 'ja';
    case 'latin':
      return LATIN_LANGUAGES.includes(primary) ? primary : 'en';
    default:
      return primary;
  }
}

/** `start` is where the stretch begins. */
function stretches(text: string): { start: number; script: Script | undefined }[] {
  let current: { start: number; script: Script | undefined } = { start: 0, script: undefined };
  const found = [current];
  let offset = 0;
  for (const character of text) {
    const script = scriptOf(character);
    if (script) {
      current.script ??= script;
      if (script !== current.script) {
        const held = HELD_BACK.exec(text.slice(current.start, offset))?.[0].length ?? 0;
        found.push((current = { start: offset - held, script }));
      }
    }
    offset += character.length;
  }
  return found;
}

export function languageRuns(text: string | undefined, primary = DEFAULT_LANGUAGE): LanguageRun[] {
  if (!text?.trim()) return [];
  const runs: LanguageRun[] = [];
  const parts = stretches(text);
  for (const [index, { start, script }] of parts.entries()) {
    const run = { text: text.slice(start, parts[index + 1]?.start), language: languageOf(script, primary) };
    const last = runs.at(-1);
    if (last?.language === run.language) last.text += run.text;
    else runs.push(run);
  }
  return runs.map((run) => ({ ...run, text: run.text.trim() })).filter((run) => hasLetterOrDigit(run.text));
}

/** The one with the most letters; of equals, the first. */
export function dominantLanguage(text: string, primary = DEFAULT_LANGUAGE): string {
  const letters = new Map<string, number>();
  for (const run of languageRuns(text, primary)) {
    const count = run.text.match(/\p{L}/gu)?.length ?? 0;
    letters.set(run.language, (letters.get(run.language) ?? 0) + count);
  }
  let dominant = { language: primary, count: 0 };
  for (const [language, count] of letters) if (count > dominant.count) dominant = { language, count };
  return dominant.language;
}
