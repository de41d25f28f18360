// The stretches of a recording that a request keeps, cuts or mutes: "the first 10 seconds", "from 0:12 to 0:20", "until
// I start talking".
import { timesInDigits } from '../../../../shared/language/arabic-numbers.ts';
import { normalizeArabic } from '../../../../shared/language/arabic.ts';
import type { Stretch } from './edit-plan.ts';
import { ORDERS } from './introduction.ts';
import { momentIn, type Recording } from './moments.ts';
import { says, type Words } from './phrases.ts';
import { splitOutsideQuotes } from './quotes.ts';
import { parseTime } from './times.ts';

const AMOUNT = String.raw`\d+(?:\.\d+)?`;
const UNIT = 's|secs?|seconds?|m|mins?|minutes?';
const MOMENT = String.raw`\d{1,2}(?::\d{2}){1,2}(?:\.\d+)?|${AMOUNT}(?:\s*(?:${UNIT})\b)?`;
const FROM_TO = new RegExp(
  String.raw`\b(?:from (${MOMENT})\s*(?:to|until|till|-)|between (${MOMENT})\s*and)\s*(${MOMENT})`,
);
const FIRST = new RegExp(String.raw`\b(?:first|opening) (${AMOUNT}\s*(?:${UNIT}))\b`);
const LAST = new RegExp(String.raw`\b(?:last|final) (${AMOUNT}\s*(?:${UNIT}))\b`);
const KEEPING = says('keep|only|just|trim (?:it )?to', ' بس | فقط | و?(?:خلي|احتفظ |سيب )');
const CUTTING = says('cut|remove|delete|drop|trim(?! (?:it )?to)|lose', ' و?(?:شيل|احذف|امسح|قص|اقطع|ازل)');

/** Matched with the folded request, whose numbers are all in digits. */
const ARABIC_UNIT = 'ثانيه|ثواني?|دقيقه|دقايق';
const ARABIC_MOMENT = String.raw`\d{1,2}(?::\d{2}){1,2}(?:\.\d+)?|${AMOUNT}(?: (?:${ARABIC_UNIT}))?`;
const ARABIC_FROM_TO = new RegExp(` من (${ARABIC_MOMENT}) (?:الي|لحد|لغايه|حتي|ل) ?(${ARABIC_MOMENT})`);
const ARABIC_FIRST = new RegExp(` اول (${AMOUNT} (?:${ARABIC_UNIT}))`);
const ARABIC_LAST = new RegExp(` اخر (${AMOUNT} (?:${ARABIC_UNIT}))`);

/** "خمس ثواني" and "الدقيقة 2" as a number and its unit. */
function arabicTimes(text: string): string {
  return ` ${timesInDigits(normalizeArabic(text))} `
    .replace(/(دقيق|ثاني)تين/g, '2 $1ه')
    .replace(/ ال(دقيقه|ثانيه) (\d+)(?!:)/g, ' $2 $1');
}

const SOUND = '(?:the |my |its |all |any |this )?(?:original )?(?:sound|audio|volume|voice)(?! effects?)';
const SOUND_AR = '(?:ال)?صوت';
const MUTING = says(
  [
    'mute(?! (?:the |my )?(?:music|song|track))|bleep|beep',
    `(?:cut|remove|delete|drop|lose|take out|(?:turn|switch) off|no|without) ${SOUND}`,
    `(?:cut|take|turn|switch) ${SOUND} (?:off|out)`,
  ].join('|'),
  `اكتم|كتم|ميوت|(?:شيل|امسح|احذف|اقفل|اقطع|قص|بدون|من غير|بلاش) ${SOUND_AR}`,
);
const HEARD_AGAIN = says(
  `unmute|(?:put|bring|turn) ${SOUND} (?:back|on)|(?:put|bring|turn) (?:back|on) ${SOUND}`,
  `رجع ${SOUND_AR}`,
);
/** Not before the second time of "between 0:04 and 0:07". */
const CLAUSE_JOINT = /(?<=[,;،؛])\s+|\s+(?=(?:and|then|but) (?!\d))|\s+(?=و(?!\d)\p{L}{2})/u;
const SENTENCE_END = /(?<=[.!?؟])\s+/;

/** What ends a stretch and what begins one. The end that is not named is that of the recording. */
const MARK =
  /(?<!\p{L})(?:(?<until>until|till?|before|up to|to|لحد|لغايه|حتي|قبل)|(?<since>after|from|since|بعد|من))(?!\p{L})/gu;
/** A phrase in quotes is over there. */
const PAST = /^(?:after|(?:up )?to|بعد)$/;

/** "The silence at the start and at the end" lasts until somebody talks, and after that. */
const SILENCE = /silen(?:ce|t)|pause|dead air|gap|صمت|سكوت|سكته/;
const EDGE = /(?: (?:at|in|في)|^ (?:and|و)) ?(?:the )?(?:(start|beginning|الاول|البدايه)|end|الاخر|النهايه) *$/;

/** "Until I start talking", "after 0:30", "from the start to 0:07". Null where more is named than its ends. */
function openStretch(clause: string, before: string, recording: Recording): Stretch | null {
  const given = arabicTimes(clause).replace(/[.,;!?]+ *$/, ' ');
  const edge = SILENCE.test(arabicTimes(before + clause)) ? EDGE.exec(given) : null;
  const text = edge ? (edge[1] ? 'until i start talking' : 'after i stop talking') : given;
  const marks = [...text.matchAll(MARK)];
  if (/\d/.test(text.slice(0, marks[0]?.index))) return null;
  const ends: { until?: number; since?: number } = {};
  for (const [at, { 0: mark, index, groups }] of marks.entries()) {
    const named = text.slice(index + mark.length, marks[at + 1]?.index);
    const moment = momentIn(named, PAST.test(mark) ? 'end' : 'start', recording);
    const kind = groups?.until ? 'until' : 'since';
    if (moment === undefined || (mark === 'to' && ends.since === undefined)) continue;
    if (ends[kind] !== undefined) return null;
    ends[kind] = moment;
  }
  const { since: fromMs = 0, until: toMs = recording.durationMs } = ends;
  return Object.keys(ends).length > 0 && toMs > fromMs ? { fromMs, toMs } : null;
}

/** Null when the text names no stretch by times alone. */
function timesIn(text: string, durationMs: number): Stretch | null {
  const arabic = arabicTimes(text);
  const [from, to] = (FROM_TO.exec(text) ?? ARABIC_FROM_TO.exec(arabic) ?? []).slice(1).filter(Boolean);
  if (from && to) {
    const stretch = { fromMs: parseTime(from) ?? NaN, toMs: parseTime(to) ?? NaN };
    return stretch.toMs > stretch.fromMs ? stretch : null;
  }
  const first = (FIRST.exec(text) ?? ARABIC_FIRST.exec(arabic))?.[1];
  if (first) return { fromMs: 0, toMs: parseTime(first) ?? 0 };
  const last = durationMs > 0 ? (LAST.exec(text) ?? ARABIC_LAST.exec(arabic))?.[1] : undefined;
  return last ? { fromMs: Math.max(0, durationMs - (parseTime(last) ?? 0)), toMs: durationMs } : null;
}

/** What shows a speaker's name. */
export const LOWER_THIRD = /\blower[- ]?third\b|name tag|name title|name card|my name on|my name at|اسمي على/;

type Verb = 'mute' | 'cut' | 'keep' | 'name';

function verbOf(clause: string): Verb | undefined {
  if (MUTING.test(clause)) return 'mute';
  const arabic = arabicTimes(clause);
  if (CUTTING.test(arabic)) return 'cut';
  if (LOWER_THIRD.test(clause)) return 'name';
  return KEEPING.test(arabic) ? 'keep' : undefined;
}

type Found = Partial<Record<Verb, Stretch[]>>;

/**
 * A stretch belongs to the verb of its clause. One without a verb takes that of the clause before it, as in "cut from
 * 0:10 to 0:12 and from 0:20 to 0:25", or else of the one behind it: "a dog barks from 0:04 to 0:07, mute that". Where
 * only one end is named, as in "a title after 0:10", the clause behind it speaks of something else.
 */
function stretchOf(clauses: readonly string[], at: number, recording: Recording): [Verb, Stretch] | null {
  const [clause = ''] = clauses.slice(at);
  const verbs = clauses.map(verbOf);
  const before = verbs.slice(0, at + 1).findLast(Boolean);
  const timed = timesIn(clause, recording.durationMs);
  if (timed) {
    const verb = before ?? verbs.slice(at).find(Boolean);
    // "From 0:12 to 0:20" alone asks to lose it; "the first 10 seconds" alone asks for nothing.
    const isBetween = FROM_TO.test(clause) || ARABIC_FROM_TO.test(arabicTimes(clause));
    return verb || isBetween ? [verb ?? 'cut', timed] : null;
  }
  const isOwnOrder = ORDERS.test(clause.trim().replace(/^(?:and|then|but) /, ''));
  const verb = verbs[at] ?? (isOwnOrder ? undefined : before);
  const open = verb && openStretch(clause, verbs[at] ? '' : (clauses[at - 1] ?? ''), recording);
  return open ? [verb, open] : null;
}

/** `rest` is without the clauses that name one: "cut the silence before I start" is about no other silence. */
export function stretchesIn({ text, recording }: Words): { stretches: Found; rest: string } {
  const stretches: Found = {};
  const rest: string[] = [];
  for (const sentence of splitOutsideQuotes(text, SENTENCE_END)) {
    const clauses = splitOutsideQuotes(sentence, CLAUSE_JOINT).map((clause) => ` ${clause} `);
    for (const [at, clause] of clauses.entries()) {
      const [verb, stretch] = stretchOf(clauses, at, recording) ?? [];
      if (verb && stretch) (stretches[verb] ??= []).push(stretch);
      else rest.push(clause);
    }
    rest.push('. ');
  }
  if (HEARD_AGAIN.test(text)) return { stretches: { ...stretches, mute: [] }, rest: rest.join(' ') };
  const isMuted = MUTING.test(text) && !stretches.mute;
  if (isMuted) stretches.mute = [{ fromMs: 0, toMs: recording.durationMs }];
  return { stretches, rest: rest.join(' ') };
}

/** "Cut the sound" cuts nothing else. */
export const withoutMuting = (text: string) => text.replace(HEARD_AGAIN, ' ').replace(MUTING, ' ');
