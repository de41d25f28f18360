// The text passes as plain functions of a text, and the inputs that try them hardest.
import { applyCase, detectCasing } from '../../../src/main/language/text/cues/casing.ts';
import { polishScore, readPolishCue } from '../../../src/main/language/text/cues/polish.ts';
import { demoteFalseQuestions } from '../../../src/main/language/text/cues/questions.ts';
import { calmShouting } from '../../../src/main/language/text/cues/shouting.ts';
import { detectStructure } from '../../../src/main/language/text/cues/structure.ts';
import { applyVoiceKeys } from '../../../src/main/language/text/format/keys.ts';
import { formatShortDictation } from '../../../src/main/language/text/format/short-dictation.ts';
import { applyVoiceCommands } from '../../../src/main/language/text/format/voice-commands.ts';
import { finishArabic } from '../../../src/main/language/text/language/finish-arabic.ts';
import { enforceLanguagePin } from '../../../src/main/language/text/language/language-pin.ts';
import {
  collapseDoubledDomains,
  writeSpokenAddresses,
} from '../../../src/main/language/text/literals/addresses.ts';
import { writeSpokenFileNames } from '../../../src/main/language/text/literals/file-names.ts';
import { analyseIntent } from '../../../src/main/language/text/literals/intent.ts';
import { expandSnippets } from '../../../src/main/language/text/literals/snippets.ts';
import { fixHomophones } from '../../../src/main/language/text/repair/homophones.ts';
import { mendGrammar } from '../../../src/main/language/text/repair/grammar.ts';
import { findNamedPeople } from '../../../src/main/language/text/repair/people.ts';
import { repairText } from '../../../src/main/language/text/repair/repair-text.ts';
import { resolveSpelling } from '../../../src/main/language/text/repair/spelled-words.ts';
import { tidyText } from '../../../src/main/language/text/tidy/tidy-text.ts';

type Pass = (text: string) => string;

const SNIPPETS = [{ triggerPhrase: 'my signature', expansionText: 'Best,\nNadia' }];

/** What a prose dictation goes through, in the order of the dictation pipeline. */
const PROSE_PASSES: Readonly<Record<string, Pass>> = {
  tidy: (text) => tidyText(text, { removeFillers: true }).text,
  addresses: (text) => writeSpokenAddresses(text).text,
  fileNames: (text) => writeSpokenFileNames(text).text,
  repair: (text) => repairText(text).text,
  homophones: (text) => fixHomophones(text).text,
  spelling: (text) => resolveSpelling(text).text,
  casingCue: (text) => detectCasing(text)?.body ?? text,
  intent: (text) => analyseIntent(text).text,
  structure: (text) => detectStructure(text)?.body ?? text,
  polishCue: (text) => readPolishCue(text).body,
  snippets: (text) => expandSnippets(text, SNIPPETS).text,
  commands: (text) => applyVoiceCommands(text, 'prose', true),
  grammar: (text) => mendGrammar(text).text,
  shouting: (text) => calmShouting(text).text,
  questions: (text) => demoteFalseQuestions(text).text,
  arabic: (text) => finishArabic(text).text,
  doubledDomains: (text) => collapseDoubledDomains(text).text,
  people: (text) => (findNamedPeople(text), text),
  keys: (text) => applyVoiceKeys(text, true).text,
  short: (text) => formatShortDictation(text, 'notes').text,
  pin: (text) => enforceLanguagePin(text, 'ar').text,
};

export const ALL_PASSES: Readonly<Record<string, Pass>> = {
  ...PROSE_PASSES,
  tidySelection: (text) => tidyText(text).text,
  list: (text) => applyVoiceCommands(text, 'bullets', true),
  verbatimKeys: (text) => applyVoiceKeys(text, true, true).text,
  titleCase: (text) => applyCase(text, 'title'),
  polishScore: (text) => String(polishScore(text)),
  englishPin: (text) => enforceLanguagePin(text, 'en').text,
};

export function finishDictation(transcript: string): string {
  return Object.values(PROSE_PASSES).reduce((text, pass) => pass(text), transcript);
}

/** Pieces that some pattern reacts to. Repeated or shuffled, they make the worst inputs. */
export const PROVOKING_PIECES: readonly string[] = [
  [
    ' ',
    '\t',
    '\n',
    '\n ',
    ',',
    ', ',
    '.',
    '. ',
    '?',
    '? ',
    '!',
    '-',
    '_',
    "'",
    '"',
    ')',
    '@',
    '/',
    '\\',
    '1',
    '1,000',
  ],
  [
    'a',
    'a ',
    'a-',
    'a.',
    'a. ',
    'a\n',
    'A',
    'AB ',
    'Aa',
    'a@',
    'b c ',
    'w ',
    'x ',
    '1 ',
    'um ',
    'the ',
    'to ',
  ],
  [
    'one ',
    'one point ',
    'one plus ',
    'dot ',
    'a dot ',
    'dot com ',
    'a.com',
    'at ',
    'slash ',
    'space ',
    'enter ',
  ],
  [
    'type ',
    'type abcde ',
    'question mark ',
    'scratch that ',
    'No ',
    'new line ',
    'fire emoji ',
    'emoji ',
    'period ',
    'comma ',
    'نقطة ',
  ],
  [
    'make it caps ',
    'polish ',
    'name the file ',
    'camel case ',
    'checklist ',
    'first ',
    'kilo ',
    'a for ant ',
  ],
  ['J-O-N x ', 'zxq ', 'recieve the the ', 'constructor ', '__proto__ ', '$&', '\u0002L0\u0003', '\u0011'],
  ['يعني ', 'لا لا ', 'م', '،', '؟', 'ـ', 'я', '\u200D', '👍', 'Ã¯', '\uD83D', 'İ', 'ſ'],
].flat();
