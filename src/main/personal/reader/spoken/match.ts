// Recognises a wish to read aloud, and the controls of a reading, in English words. Pure.
import { endsSentence } from '../../../../shared/text/phrases.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { collapseSpaces, escapeRegExp, splitWords } from '../../../../shared/text/strings.ts';
import { CLASS, hasClass } from '../../../language/text/words/word-classes.ts';

interface ReadContext {
  readerOpen: boolean;
  hasLastBook: boolean;
}

const NO_READ_CONTEXT: ReadContext = { readerOpen: false, hasLastBook: false };

export interface ReadTrigger {
  kind: 'resume' | 'start';
  /** What to read, when it was said after the phrase. */
  hint: string;
  /** The words that were said before the phrase, and are to be typed. */
  before: string;
}

export type ReadControl =
  | { kind: 'pause' | 'resume' | 'stop' | 'faster' | 'slower' | 'again' }
  | { kind: 'page'; delta: 1 | -1 }
  | { kind: 'speed'; rate: number };

const phrases = (text: string) => text.split(' | ');

const RESUME_PHRASES = phrases(
  'continue reading | carry on reading | keep reading | resume reading | continue the book | continue reading the book | keep going with the book | go back to my book | back to my book | continue where i left off | continue from where i left off | pick up where i left off | where was i in the book',
);
const START_PHRASES = phrases(
  'turn on read aloud mode | activate read aloud mode | start read aloud mode | open read aloud mode | read aloud mode | turn on read aloud | start read aloud | read aloud | aloud reading | reading aloud | read this aloud | read that aloud | read it aloud | read this out loud | read that out loud | read it out loud | read this to me | read that to me | read it to me | read aloud to me | read the book to me | read to me | read this page | read the page | read the selection | read the rest | start reading | begin reading | read out loud',
);
/** Only as the whole utterance, and only while there is something that could be read. */
const WEAK_WORDS = phrases('read it | read this | read that | say it | read | read on');

const CONTROLS: readonly (readonly [phrases: string, control: ReadControl])[] = [
  ['pause reading | pause the reading | pause the book', { kind: 'pause' }],
  ['stop reading | stop the reading | stop reading aloud | close the book', { kind: 'stop' }],
  ['resume reading | carry on reading | keep reading', { kind: 'resume' }],
  ['read faster | speed it up | a bit faster', { kind: 'faster' }],
  ['read slower | read more slowly | slow down | a bit slower', { kind: 'slower' }],
  ['say that again | read that again | repeat that | go back a bit', { kind: 'again' }],
  ['next page | turn the page | skip this page', { kind: 'page', delta: 1 }],
  ['previous page | go back a page | last page', { kind: 'page', delta: -1 }],
];

const SPEEDS: readonly (readonly [RegExp, number])[] = [
  [/^(?:(?:normal|regular) speed|read at normal speed)$/, 1],
  // Half of the normal speed could hardly be followed.
  [/^(?:read at )?half speed$/, 0.75],
  [/^(?:one and a half|1 5|one point five)(?: times)?(?: speed)?$/, 1.5],
  [/^(?:double speed|two times speed|twice the speed|2x|two x)$/, 2],
];

const OPENER =
  /^(?:hey|hi|ok|okay|so|um|uh|er|well|right|please|quick|quickly|just|actually|sorry|now|and|dorvane)[\s,]+/i;
const CLOSER = /[\s,]*(?:please|thanks|thank you|for me|mate|man|buddy)[\s.?!]*$/i;

/** Words after which the phrase tells of reading, and asks for none. An apostrophe may be missing. */
const NO_COMMAND = new RegExp(
  `(?:^|\\s)(?:${[
    "(?:i|we|he|she|they)'?ll",
    'i will',
    'going to',
    'gonna',
    'wanna',
    '(?:want|wants|wanted|need|needs|needed|have|has|had) to',
    'should|would|could|might|must|may|never',
    "(?:don|doesn|didn|won|can|couldn)'?t",
    '(?:let|tell) (?:me|him|her|them)',
    '(?:if|when|after|before|so that) you',
    '(?:ask|asks|asked) (?:him|her|them|me)',
    'said|says|saying|told',
  ].join('|')})\\s*$`,
);

function normalise(text: string): string {
  return collapseSpaces(
    text
      .toLowerCase()
      .replaceAll(/[\u2018\u2019]/g, "'")
      .replaceAll(/[^\p{L}\p{N}'\s]/gu, ' '),
  );
}

function coreOf(text: string): string {
  let core = normalise(text);
  while (OPENER.test(core)) core = core.replace(OPENER, '');
  return core.replace(CLOSER, '').trim();
}

/** The words as they were written, without the phrase at their end. */
function wordsBefore(text: string, phrase: string): string {
  const words = phrase.split(' ').map((word) => escapeRegExp(word).replaceAll("'", "['\u2018\u2019]?"));
  const atEnd = new RegExp(
    String.raw`(?<![\p{L}\p{N}])${words.join(String.raw`[\s,'\u2018\u2019]+`)}[\s.,?!]*$`,
    'iu',
  );
  const found = atEnd.exec(text);
  return (found ? text.slice(0, found.index) : text.trimEnd().replace(/[\s.,?!]{1,20}$/, ''))
    .trim()
    .replace(/[\s,]{1,20}$/, '');
}

const ALOUD = '(?:aloud|out loud|to (?:me|us))';
/** "Read this page to me", "read the rest aloud" */
const ONLY_HOW = new RegExp(`^${ALOUD}(?: ${ALOUD})?$`);
/** "Read aloud the second chapter", but neither "reading aloud the names" nor "start reading the contract tonight" */
const READS_ALOUD = new RegExp(`^read\\b.*\\b${ALOUD}$`);
const WHAT = new RegExp(`^(?:${ALOUD} )?(?:from )?(?:the|this|that|my|chapter|page|part) `);
const OF_CLAUSE = CLASS.AUX | CLASS.PRON | CLASS.CONJ | CLASS.WH;
/** "Continue reading Dune" */
const TITLE = /^\p{Lu}\S*(?: (?:\p{Lu}\S*|\d+|and|of|the|in|a|to))*$/u;

/** Whether the words behind a phrase only say how or what to read. With a pause before or within them they are a sentence. */
function saysWhatToRead(phrase: string, hint: string, text: string): boolean {
  const count = splitWords(hint).length;
  const written = splitWords(trimEndOf(text.replace(CLOSER, ''), /[\s.,?!]/)).slice(-count - 1);
  if (written.some((word, at) => at < count && /[^\p{L}\p{N}'’]$/u.test(word))) return false;
  if (RESUME_PHRASES.includes(phrase)) return TITLE.test(written.slice(1).join(' '));
  const [, ...more] = splitWords(hint.replace(/^from /, ''));
  const isWhat = READS_ALOUD.test(phrase) && WHAT.test(hint);
  return ONLY_HOW.test(hint) || (isWhat && !more.some((word) => hasClass(word, OF_CLAUSE)));
}

function locate(phrase: string, core: string, text: string): Omit<ReadTrigger, 'kind'> | undefined {
  if (core === phrase) return { hint: '', before: '' };
  if (core.startsWith(`${phrase} `)) {
    const hint = core.slice(phrase.length).trim();
    return saysWhatToRead(phrase, hint, text) ? { hint, before: '' } : undefined;
  }
  if (!core.endsWith(` ${phrase}`)) return undefined;
  const before = wordsBefore(text, phrase);
  return endsSentence(before) && !NO_COMMAND.test(normalise(before)) ? { hint: '', before } : undefined;
}

export function matchReadTrigger(text: string, context = NO_READ_CONTEXT): ReadTrigger | null {
  const core = coreOf(text);
  if (!core) return null;
  for (const [kind, list] of [
    ['resume', RESUME_PHRASES],
    ['start', START_PHRASES],
  ] as const) {
    for (const phrase of list) {
      const found = locate(phrase, core, text);
      if (found) return { kind, ...found, hint: kind === 'start' ? found.hint : '' };
    }
  }
  const { readerOpen, hasLastBook } = context;
  if (!(readerOpen || hasLastBook) || !WEAK_WORDS.includes(core)) return null;
  return { kind: readerOpen ? 'resume' : 'start', hint: '', before: '' };
}

/** Only when it is the whole utterance. */
export function matchReadControl(text: string): ReadControl | null {
  const core = coreOf(text);
  const control = CONTROLS.find(([list]) => phrases(list).includes(core))?.[1];
  if (control) return control;
  const rate = SPEEDS.find(([pattern]) => pattern.test(core))?.[1];
  return rate ? { kind: 'speed', rate } : null;
}
