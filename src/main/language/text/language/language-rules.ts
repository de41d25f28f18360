// The rules on punctuation, case and mixing that a clean-up prompt gets for the languages of a dictation.
import type { LanguageChoice, LanguageCode, ScriptName } from '../../../../shared/language/languages.ts';
import { languageInfo } from '../../../../shared/language/languages.ts';
import { dominantScript, scriptShare } from '../../../../shared/language/scripts.ts';
import { listInWords } from '../../../../shared/text/strings.ts';
import { languagePack, type LanguagePack, packedLanguages } from './language-packs.ts';

/** The share of a text's letters from which a script counts. */
const IN_PLAY_SHARE = 0.2;

function mainScript(code: LanguageCode): ScriptName {
  return languageInfo(code)?.scripts[0] ?? 'Latin';
}

/** Letters cannot tell two Latin languages apart, so the user's first stands for them all. */
export function languagesInPlay(text: string, choice: Pick<LanguageChoice, 'languages'>): LanguageCode[] {
  const enabled: LanguageCode[] = choice.languages.length > 0 ? choice.languages : ['en'];
  const inPlay = (code: LanguageCode) => scriptShare(text, mainScript(code)) >= IN_PLAY_SHARE;
  const isLatin = (code: LanguageCode) => mainScript(code) === 'Latin';
  const present = enabled.filter(inPlay);
  if (present.length > 0) {
    return [...present.filter(isLatin).slice(0, 1), ...present.filter((code) => !isLatin(code))];
  }
  const dominant = dominantScript(text);
  const unexpected = packedLanguages().find((code) => mainScript(code) === dominant && inPlay(code));
  return unexpected ? [unexpected] : enabled.slice(0, 1);
}

function opening(names: string[]): string {
  const last = names.at(-1);
  if (names.length === 1)
    return `This dictation is in ${last}. Punctuate it as ${last}, by the rules of ${last}.`;
  return `This dictation mixes ${listInWords(names)}, and it is meant to. Leave it mixed. Every word stays in the language it was spoken in — do not translate either direction, do not transliterate one language into the other's letters, and do not 'resolve' the sentence into a single language. Punctuate each part by the rules of the language that part is in.`;
}

function section({ name, marks, hasCase, fillers, wordLevel, notes }: LanguagePack): string {
  const { full, comma, question } = marks;
  const rules = [
    `Punctuate with ${name}'s own marks: ${full} ${comma} ${question}. Do not substitute lookalikes from another script.`,
    `Decide from the wording whether each sentence is a question, and end it with ${question} when it is. A dictated question arrives with no punctuation at all, so this is a judgement about the words, not a mark to copy. Most sentences are statements: if the words do not ask anything, it ends with ${full}, and any question mark already sitting on it came from the recogniser hearing a rising voice — take it off.`,
    hasCase
      ? "Capitalise the first letter of each sentence and proper nouns. Change no other letter's case."
      : `${name} has no letter case. There is no capitalisation to fix: do not romanise, transliterate or re-case anything to create some.`,
  ];
  if (fillers.length > 0) {
    rules.push(
      `Delete ${name} hesitation sounds and empty hedges where they carry no meaning: ${fillers.join(', ')}.`,
    );
  }
  if (!wordLevel) {
    rules.push(
      `${name} is written without spaces between words, so there is no word-level spelling to correct. Change no characters.`,
    );
  }
  return [`${name}:`, ...[...rules, ...notes].map((rule) => `- ${rule}`)].join('\n');
}

/** Empty for English alone, which the base prompt is written for. */
export function languageRules(codes: readonly string[]): string {
  const packs = codes.map(languagePack);
  if (packs.length <= 1 && packs.every(({ code }) => code === 'en')) return '';
  return [opening(packs.map(({ name }) => name)), ...packs.map(section)].join('\n\n');
}
