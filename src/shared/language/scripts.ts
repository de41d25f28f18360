// Which scripts a text is written in, to notice a recogniser that decoded in the wrong language.
import { languageInfo, type ScriptName } from './languages.ts';

export const SCRIPT_TESTS: Readonly<Record<ScriptName, RegExp>> = {
  Latin: /\p{Script=Latin}/u,
  Arabic: /\p{Script=Arabic}/u,
  Han: /\p{Script=Han}/u,
  Hiragana: /\p{Script=Hiragana}/u,
  Katakana: /\p{Script=Katakana}/u,
  Devanagari: /\p{Script=Devanagari}/u,
};

export const NON_LATIN_LETTER = /(?!\p{Script=Latin})\p{L}/u;

/** Fewer letters say nothing about a script: a name or an acronym may be all there is. */
const MIN_LETTERS_TO_JUDGE = 8;
const MIN_MAIN_SCRIPT_SHARE = 0.15;
const MIN_ALLOWED_SHARE = 0.5;

export function lettersOf(text: string): string[] {
  return text.match(/\p{L}/gu) ?? [];
}

function shareOf(letters: string[], scripts: readonly ScriptName[]): number {
  const passing = letters.filter((letter) => scripts.some((script) => SCRIPT_TESTS[script].test(letter)));
  return letters.length === 0 ? 0 : passing.length / letters.length;
}

/** Latin is always allowed: names and technical words keep it in any language. */
export function allowedScripts(choice: { mode?: string; languages: readonly string[] }): Set<ScriptName> {
  return new Set(['Latin', ...choice.languages.flatMap((code) => languageInfo(code)?.scripts ?? [])]);
}

export function scriptShare(text: string, script: ScriptName): number {
  return shareOf(lettersOf(text), [script]);
}

export function decodedInTheWrongScript(text: string, code: string): boolean {
  const main = languageInfo(code)?.scripts[0];
  if (!main || main === 'Latin') return false;
  const letters = lettersOf(text);
  return letters.length >= MIN_LETTERS_TO_JUDGE && shareOf(letters, [main]) < MIN_MAIN_SCRIPT_SHARE;
}

export function looksLikeForeignScript(text: string, scripts: Iterable<ScriptName>): boolean {
  const letters = lettersOf(text);
  return letters.length >= MIN_LETTERS_TO_JUDGE && shareOf(letters, [...scripts]) < MIN_ALLOWED_SHARE;
}

/** On a tie, the script that the text reaches first. */
export function dominantScript(text: string): string | undefined {
  const tests = Object.entries(SCRIPT_TESTS);
  const counts = new Map<string, number>();
  for (const letter of lettersOf(text)) {
    const script = tests.find(([, test]) => test.test(letter))?.[0];
    if (script) counts.set(script, (counts.get(script) ?? 0) + 1);
  }
  return [...counts].sort(([, first], [, second]) => second - first)[0]?.[0];
}
