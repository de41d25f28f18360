// Recognises a short utterance as an alarm command, in English and Arabic. Arabic words stand in folded spelling.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { hasArabic, normalizeArabic, normalizeForMatch } from '../../../../shared/language/arabic.ts';
import { ARABIC_NUMBERS } from '../../../../shared/language/arabic-numbers.ts';
import { withoutPhrases } from '../../../../shared/notes/spoken/pieces.ts';
import { alarmCue, alarmLabel, saysAlarm, saysReminder } from '../../../../shared/notes/spoken/thought.ts';
import { parseWhen, type SpokenTime } from '../../../../shared/notes/spoken/when.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { AlarmCommand, ClockTime } from './command.ts';

const ALARM_SNOOZE_DEFAULT = 5;
const MAX_SNOOZE_MINUTES = 60;
/** A longer utterance is about something else. */
const MAX_WORDS = 16;
/** So is one that comes to the alarm late. */
const CUE_WITHIN_CHARS = 28;

const NUMBER_WORDS = new Map<string, number>(
  Object.entries({
    1: 'one,واحده,دقيقه',
    2: 'two,اتنين,دقيقتين',
    3: 'three,تلاته,تلات',
    4: 'four,اربعه,اربع',
    5: 'five,خمسه,خمس',
    6: 'six,سته',
    7: 'seven',
    8: 'eight',
    9: 'nine',
    10: 'ten,عشره,عشر',
    15: 'fifteen,ربع,خمستاشر',
    20: 'twenty,عشرين',
    30: 'thirty,نص,نصف,تلاتين',
  }).flatMap(([value, words]) => words.split(',').map((word): [string, number] => [word, Number(value)])),
);

/** Any leading words, then one of the core phrases, then at most one trailing word. */
function utterance(leading: string, core: readonly string[], trailing: string): RegExp {
  return new RegExp(`^(?:(?:${leading}) )*(?:${core.join('|')})(?: (?:${trailing}))?$`);
}

const IT = 'it|that|the alarm|alarm';
const STOP = [
  utterance(
    'ok|okay|alright|yes|yeah|please|(?:hey )?dorvane',
    [
      `stop(?: (?:${IT}|(?:the )?ringing))?`,
      'alarm off',
      `(?:turn|switch|shut) (?:${IT}) off`,
      '(?:turn|switch|shut) off (?:the )?alarm',
      'dismiss(?: (?:it|the alarm|alarm))?',
      "i(?:['’ ]?m| am) (?:up|awake)",
      'enough|shut up|be quiet|quiet|silence|off|done',
      'cancel(?: (?:it|that))?',
    ],
    'please',
  ),
  utterance(
    'خلاص|طيب|اوك|ماشي|يا',
    [
      'اسكتي?|بس|كفايه?|كفي|توقفي?|ا?وقف[هي]?|(?:ا?وقف|وقفلي|ايقاف|اقفل|اغلق|ا?طفي|سكر) المنبه',
      'اقفل[هي]?|ا?طفيه?|خلاص|(?:انا )?(?:صحيت|قمت)|الغيه',
    ],
    'بقي|خلاص|المنبه',
  ),
];

const ARABIC_MINUTES = String.raw`\S+(?: عشره?)? (?:دقايق|دقيقه)|دقيقتين|دقيقه|(?:ربع|نص|نصف) ساعه`;
const SNOOZE = [
  utterance(
    'ok|okay|please',
    [
      String.raw`snooze(?: (?:it|that|the alarm))?(?: (?:for )?(?<for>\w+) (?:more )?minutes?)?`,
      String.raw`(?:give me )?(?<more>\w+) more minutes?`,
      'later|not now',
      String.raw`remind me (?:again )?in (?<again>\w+) minutes?`,
    ],
    'please',
  ),
  utterance(
    'طيب|ماشي|يا',
    [
      `(?:اجله?|كمان|(?:(?:فكرني|ذكرني) )?بعد) (?<for>${ARABIC_MINUTES})`,
      `(?<more>${ARABIC_MINUTES}) (?:كمان|اخري|زياده)`,
      'غفوه|اجل[هي]?|نايم|نام|بعدين|لاحقا|كمان (?:شويه|حبه)|سيبني شويه',
    ],
    'كمان|بقي',
  ),
];

const CANCEL = new RegExp(
  [
    '^(?:(?:please|can you|could you|(?:hey )?dorvane) )*',
    '(?:cancel|delete|remove|clear|disable|turn off|switch off|get rid of)',
    '(?<all> all)?(?: (?:of )?(?:my|the))?(?<every> all)?',
    String.raw`(?<which>(?: \S+)*?) alarms?`,
    '(?: (?:(?:set )?for|at) (?<time>.+?))?(?: please)?$',
  ].join(''),
);
/** Ways to name an alarm that say nothing of its time. */
const ANY_ALARM = new Set(['', 'next', 'upcoming', 'morning', 'wake up', 'wake-up', 'wakeup']);

const CANCEL_IN_ARABIC = new RegExp(
  [
    '^(?:(?:لو سمحت|من فضلك|ممكن|يا) )*',
    '(?:الغي?|الغيلي|الغاء|لغي|احذف|احذفلي|امسح|امسحلي|شيل|شيلي|كنسل|اقفل|بطل|عطل)',
    '(?<all> كل)? (?:ال)?(?:منبه|الارم)(?:ات)?',
    '(?: (?:بتاعه?|اللي|علي|ع))?(?: (?<time>.+))?$',
  ].join(''),
);

/** What may stand beside a time without meaning anything. */
const COURTESIES = wordSet(`
  please pls thanks thank you now at on for in the of o'clock oclock set
  لو سمحت من فضلك بقي خلاص يلا كده دلوقتي شكرا يا`);

const BEFORE_CUE = new RegExp(
  [
    '^(?:(?:please|pls|ok|okay|hey|dorvane|(?:can|could|would|will) you|i (?:need|want) you to|and|so|now',
    '|لو سمحت|من فضلك|ممكن|يا ريت|يا|عايزك|عاوزك|دورفين)(?: |$))*$',
  ].join(''),
);
const REQUEST_FRAME = new RegExp(
  [
    '^(?:(?:please|ok|okay|hey|dorvane|(?:can|could|would) you),? )*',
    'set (?:(?:an?|the|my) )?alarm (?:to|and) (?<rest>.+)$',
  ].join(''),
  'i',
);

function minutesSaid(groups: Record<string, string | undefined> = {}): number {
  const word = Object.values(groups).find((said) => said !== undefined) ?? '';
  const count = word.replace(/ (?:دقايق|دقيقه|ساعه)$/, '');
  const minutes = /^\d+$/.test(count)
    ? Number(count)
    : (NUMBER_WORDS.get(count) ?? ARABIC_NUMBERS.get(count) ?? 0);
  return clamp(minutes || ALARM_SNOOZE_DEFAULT, 1, MAX_SNOOZE_MINUTES);
}

function matchRinging(said: string): AlarmCommand | null {
  if (STOP.some((pattern) => pattern.test(said))) return { action: 'stop' };
  const snooze = SNOOZE.map((pattern) => pattern.exec(said)).find(Boolean);
  return snooze ? { action: 'snooze', minutes: minutesSaid(snooze.groups) } : null;
}

const isCourtesy = (words: string) => splitWords(words).every((word) => COURTESIES.has(word));

/** Undefined when the phrase says more than a time, or something else. */
function readClockTime(phrase: string, now: number): ClockTime | null | undefined {
  if (isCourtesy(phrase)) return null;
  const asTime = hasArabic(phrase) || /^at\b/.test(phrase) ? phrase : `at ${phrase}`;
  const time = parseWhen(asTime, now, { soonest: true });
  if (!time || !isCourtesy(withoutPhrases(asTime, time.phrases))) return undefined;
  const date = new Date(time.at);
  return { hour: date.getHours(), minute: date.getMinutes() };
}

/** An alarm that is named in a way that we cannot place is left alone: the user did not mean just any. */
function matchCancel(plain: string, said: string, now: number): AlarmCommand | null {
  const english = CANCEL.exec(plain)?.groups;
  if (english) {
    const which = (english.which ?? '').trim().replace(/ ?o['’]?clock$/, '');
    const named = ANY_ALARM.has(which) ? null : readClockTime(which, now);
    const at = readClockTime(english.time ?? '', now);
    if (named === undefined || at === undefined) return null;
    return { action: 'cancel', all: Boolean(english.all ?? english.every), at: named ?? at };
  }
  const arabic = CANCEL_IN_ARABIC.exec(plain)?.groups;
  if (!arabic) return null;
  const { time = '' } = arabic;
  const at = readClockTime(isCourtesy(time) || /^(?:ال)?ساعه /.test(time) ? time : `الساعه ${time}`, now);
  if (at === undefined) return null;
  return { action: 'cancel', all: Boolean(arabic.all) || said.includes('المنبهات'), at };
}

const plainForm = (text: string) => collapseSpaces(normalizeArabic(text).replace(/[!?,;،؟]/g, ' '));

const ANOTHER_REQUEST = /^(?:(?:and|then|plus|also) \S|و ?\p{L}{2})/u;

/** Whether something is asked for beside what stands at `time`: another time, another alarm or reminder, or a task. */
function asksForMore(text: string, cue: string, time: SpokenTime, now: number): boolean {
  const rest = withoutPhrases(plainForm(text), [cue, ...time.phrases]);
  return (
    ANOTHER_REQUEST.test(rest) ||
    saysAlarm(rest) ||
    saysReminder(rest) ||
    parseWhen(rest, now, { soonest: true }) !== null
  );
}

function matchSet(text: string, now: number): AlarmCommand | null {
  const rest = REQUEST_FRAME.exec(text)?.groups?.rest;
  const framed = rest ? matchSet(rest, now) : null;
  if (framed) return framed;
  const cue = alarmCue(text)?.toLowerCase();
  const plain = plainForm(text);
  const start = cue ? plain.indexOf(cue) : -1;
  if (start < 0 || start > CUE_WITHIN_CHARS || !BEFORE_CUE.test(plain.slice(0, start))) return null;
  const time = parseWhen(text, now, { soonest: true });
  if (!cue || !time || time.at <= now || asksForMore(text, cue, time, now)) return null;
  return { action: 'set', dueAt: time.at, repeat: time.repeat, label: alarmLabel(text, now) };
}

/** Stop and snooze are commands only while an alarm rings. */
export function matchAlarmCommand(
  text: string,
  now: number,
  { ringing }: { ringing: boolean },
): AlarmCommand | null {
  const said = text
    .trim()
    .replace(/[.!?,;:،؟]+$/, '')
    .trim();
  if (!said || splitWords(said).length > MAX_WORDS) return null;
  const plain = plainForm(said);
  const whileRinging = ringing ? (matchRinging(normalizeForMatch(said)) ?? matchRinging(plain)) : null;
  return whileRinging ?? matchCancel(plain, said, now) ?? matchSet(said, now);
}
