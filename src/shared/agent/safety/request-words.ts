// What the words of a request say about approvals: run without asking, only read, or permission given.
import type { RunMode } from './approval-levels.ts';
import { occurrences, opening, phrases, standingAlone } from './phrases.ts';

/** Speech recognition writes the name as one word or as two. */
const APP_NAME = 'dor ?vane';

const ADDRESS = new RegExp(
  String.raw`^(?:(?:(?:hey|hi|ok|okay)[\s,]*)?${APP_NAME}\b[\s,.:;-]*)?(?:please\b[\s,]*)?`,
  'i',
);
export const QUOTED_PASSAGE = /"[^"]*"|“[^”]*”|«[^»]*»|‘[^’]*’/g;

/** A full stop inside a word (a file name, an address) ends nothing. */
const SENTENCE_END = /[.!?؟;؛](?=\s|$)|\n/;
const NEGATIONS = [
  phrases(['never|not|cannot|nothing|nobody|avoid|no(?!,)', String.raw`\w+n't`, 'dont|cant|wont']),
  standingAlone([String.raw`و?(?:لا|لن|مش|بلاش|ممنوع|[اإأ]وع[ىي]|[اإ]ياك|م\S+ش|ما ت\S+)`]),
];
const THEN_DENIED = opening([" (?:is|would be) (?:not|never|forbidden)\\b| isn't"]);
/** "Read me the file send it without asking.txt" */
const IN_FILE_NAME = /^(?:[^\s.]*\.\w|[\\/])/;

// Most of these speak of being asked. Lists are read from A to Z, tests run end to end, and a manager approves all.
const DO_NOT_ASK = phrases(
  // "Don't ask me why, but delete it"
  ["(?:don'?t|do not) ask me(?! (?:why|how|what|where|who|to|about)\\b)", 'no need to ask'],
  ['بلاش تسأل', 'ما تسألنيش', 'متسألنيش'],
);
const UNASKED = phrases(['without asking(?: me)?'], ['(?:من غير|بدون) ما تسأل']);
const CLAUSE_START = String.raw`(?<=(?:^|[,،;:—–])\s*)(?:(?:and|then|please|just|ok|okay|yes|${APP_NAME})\s+)*`;
const CLAUSE_END = String.raw`(?=\s*(?:$|[,،;:—–]|and run\b|please\b))(?!.*\b(?:but|except|unless)\b)`;
/**
 * "Approve all", with nothing else in its clause. "Open the invoices and approve all" has the agent approve those, where "run it
 * end to end" can only mean the task.
 */
const APPROVES_ALL = new RegExp(
  [
    `${CLAUSE_START}approve (?:all|it all|everything)${CLAUSE_END}`,
    String.raw`(?:${CLAUSE_START}|(?<=\b(?:and|then) ))run (?:(?:it|this|everything|the whole thing) )?end[ -]to[ -]end${CLAUSE_END}`,
    `${CLAUSE_START}و?وافق على (?:الكل|كل حاجة|كل شيء)${CLAUSE_END}`,
  ].join('|'),
  'i',
);
/** "Ask Sam to check them, and approve all" */
const HANDS_ON = phrases(['(?:ask|tell|remind|write|reply|text|email|message) [^,]* to']);
/** "Why does it restart without asking?", "Write him that he parked here without asking" */
const OF_OTHERS = phrases(['he|she|they|we|who|why|does|did']);

const ASK_ONLY_OPENING = opening([
  String.raw`(?:just|only) (?:tell|show|explain to) me\b(?! (?:when|once|if|after)\b)`,
  String.raw`(?:just|only) (?:answer|explain(?! to me\b)|describe|summari[sz]e)\b`,
  String.raw`(?:in )?ask mode\b`,
  '(?:بس|فقط) ?(?:قول|قل|[أا]خبر|احك|اشرح|وضّ?ح)',
  '(?:قول|قل|[أا]خبر)(?:ي|ني|لي) (?:بس|فقط)',
]);
const PERMISSION = 'permission|approval|consent|go-?ahead';
const UNDOING = 'delete|remove|cancel|close|unsubscribe|erase|wipe|terminate|deactivate|uninstall';
const ARABIC_PERMISSION = '(?:ال)?(?:[اإ]ذن|صلاحي[هة])';
const GRANTS_PERMISSION = phrases(
  [
    `I(?: am|'m)? (?:give|giving|grant|granting) you (?:full |my |the )?(?:${PERMISSION})`,
    `you (?:have|got) (?:my )?(?:full )?(?:${PERMISSION})`,
    'with my (?:full )?(?:permission|approval|consent)',
    'I (?:confirm|approve|authori[sz]e)',
    `go ahead and (?:${UNDOING}|shut|empty|clear|send|publish|post|buy|pay)`,
    `yes,? (?:please )?(?:${UNDOING})`,
    `you (?:can|may|are allowed to) (?:${UNDOING})`,
  ],
  [`(?:عندك|انا بديك|[اأ]ديتك|[اأ]عطيتك) ${ARABIC_PERMISSION}`, 'انا موافق', 'ب[إا]ذني'],
);

/** Without a leading "Hey Dorvane, please". */
function withoutAddress(text: string): string {
  return text.trim().replace(ADDRESS, '');
}

/** Whether the phrase occurs with no negation ahead of it in its sentence: not "never send it without asking". */
function affirms(phrase: RegExp, text: string, ...unless: RegExp[]): boolean {
  return text.split(SENTENCE_END).some((sentence) =>
    occurrences(phrase, sentence).some(({ index, 0: found }) => {
      const negated = [...NEGATIONS, ...unless].some((before) => before.test(sentence.slice(0, index)));
      const rest = sentence.slice(index + found.length);
      return !negated && !THEN_DENIED.test(rest) && !IN_FILE_NAME.test(rest);
    }),
  );
}

/** "all" when the request asks to be run without a question. Words inside a dictated message do not count. */
export function approvalFromWords(text: string): 'all' | null {
  const said = text.replace(QUOTED_PASSAGE, ' ');
  const isAll =
    DO_NOT_ASK.test(said) ||
    affirms(UNASKED, said, OF_OTHERS) ||
    affirms(APPROVES_ALL, said, OF_OTHERS, HANDS_ON);
  return isAll ? 'all' : null;
}

/**
 * Whether the request asks only to be told or shown something. "Don't touch anything else" limits work that is wanted, so
 * such words are left to the model.
 */
export function askOnlyFromWords(text: string): boolean {
  return ASK_ONLY_OPENING.test(withoutAddress(text));
}

export function runMode(settingMode: RunMode | undefined, text: string): RunMode {
  return settingMode === 'ask' || askOnlyFromWords(text) ? 'ask' : 'agent';
}

/** Whether the person gave the agent permission in their own words. */
export function grantsPermission(text: string): boolean {
  return affirms(GRANTS_PERMISSION, text);
}
