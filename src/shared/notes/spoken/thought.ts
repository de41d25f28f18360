// What kind of thought was said: a note, a reminder, a routine or an alarm; and what an alarm is to be called.
import { hasArabic, normalizeArabic } from '../../language/arabic.ts';
import { collapseSpaces } from '../../text/strings.ts';
import type { Repeat } from '../repeat.ts';
import { firstFound, whole, withoutPhrases } from './pieces.ts';
import { parseWhen, repeatCue } from './when.ts';

export type ThoughtKind = 'note' | 'reminder' | 'routine';

export interface SpokenThought {
  kind: ThoughtKind;
  /** Without the cue and the time, unless nothing else was said. */
  text: string;
  dueAt: number | null;
  repeat: Repeat;
  /** The words that decided the kind. */
  cue: string;
  /** The words that gave the time. */
  when: string;
  alarm: boolean;
}

interface CueList {
  english: readonly RegExp[];
  arabic: readonly RegExp[];
}

const NOTE_CUES: CueList = {
  english: [
    whole('notes? to self'),
    whole('(?:make|take) a note'),
    whole('note (?:that|down)'),
    whole('jot (?:this )?down'),
    whole('for the record'),
    whole('write (?:this )?down'),
  ],
  arabic: [whole('(?:اكتب|سجل|دون|اعمل) (?:لي )?ملاحظه'), /(?<!\p{L})ملاحظه ?:/u],
};

const REMINDER_CUES: CueList = {
  english: [
    whole('remind me'),
    whole('reminder to'),
    whole('set a reminder'),
    whole("don['’]?t let me forget"),
    whole("don['’]?t forget to"),
    whole('(?:ping|nudge) me'),
    whole('remember to'),
  ],
  arabic: [
    whole('[وف]?(?:فكر|[ذد]كر|نبه)ي?ني'),
    whole('(?:ممكن|يا ?ريت|عايزك|عاوزك|ابغاك|ابيك|ياك|ان) ت(?:فكر|ذكر|نبه)ي?ني'),
  ],
};

const FEW =
  'half|an?|one|two|three|four|five|six|seven|eight|nine|ten|fifteen|twenty|thirty|forty|fifty|sixty';
const SET_IN_ARABIC = [
  'اعمل(?:ي|لي)?|اضبط(?:ي|لي)?|اظبط(?:لي)?|ظبط(?:لي)?|ضبط(?:لي)?|حط(?:لي)?|ضعي?|شغلي?|ركب',
  '(?: لي)? (?:(?:ال)?منبها?|الارمه?)',
];

const ALARM_CUES: CueList = {
  english: [
    whole('wake me up'),
    // What follows is the time, and "at" a part of it.
    whole(String.raw`wake me(?= at(?!\p{L}))`),
    whole(`wake me(?= in (?:${FEW}|\\d{1,3})(?![\\p{L}\\p{N}]))`),
    whole('(?:set|create|make|add|put|start)(?: up)?(?: (?:an?|my|the|me an?))? alarm'),
    whole('alarm me'),
    whole('sound the alarm'),
    /^(?:an? )?alarm(?= (?:in|for|at)(?!\p{L}))/iu,
  ],
  arabic: [
    whole('صحيني|صحينا|قومني|فوقني|ايقظي?ني|فيقي?ني|قعدي?ني'),
    whole(`(?:${SET_IN_ARABIC[0]})${SET_IN_ARABIC[1]}`),
    /^(?:منبه|الارم)(?= (?:(?:بعد|الساعه|علي|ع|كمان)(?!\p{L})|\d))/u,
  ],
};

const COURTESY = /^(?:please|(?:can|could|would|will) you|(?:hey )?dorvane|okay|ok)(?:[\s,]+|$)/i;
/** In "for 7 am to run", a "for" is left of the time. */
const PURPOSE = /^(?:for\s+(?=(?:for|to|so)\s))?(?:(?:to|so that|so)\s+)?/i;
const THANKS = /\s+(?:please|thanks|thank you)[.!]?$/i;
const ARABIC_COURTESY = /^(?:لو سمحت|من فضلك|ممكن|يا ريت)\s+/;
/** What may be left of a request that gave its alarm no name. */
const NO_LABEL = new RegExp(
  [
    '^(?:please|pls|for|at|on|by|to|and|then|now|ok|okay|thanks|thank you',
    '|لو سمحت|من فضلك|يا|بقي|بقى|لي|ليا|يلا|شكرا|و)?[.!?]?$',
  ].join(''),
  'i',
);

function findCue(text: string, { english, arabic }: CueList): string | null {
  const found = firstFound(collapseSpaces(text.toLowerCase()), english);
  return found ?? (hasArabic(text) ? firstFound(normalizeArabic(text), arabic) : null);
}

/** Phrases that were found in Arabic stand in its folded spelling. */
function searchable(text: string): string {
  return hasArabic(text) ? normalizeArabic(text) : text;
}

/** The words that ask for an alarm. */
export function alarmCue(text: string): string | null {
  return findCue(text, ALARM_CUES);
}

export function saysAlarm(text: string): boolean {
  return alarmCue(text) !== null;
}

/** Also when it is to come again and again, which makes the thought a routine. */
export function saysReminder(text: string): boolean {
  return findCue(text, REMINDER_CUES) !== null;
}

export function parseSpoken(said: string, now = Date.now()): SpokenThought {
  const text = said.trim();
  const noteCue = findCue(text, NOTE_CUES);
  const repeated = repeatCue(collapseSpaces(text.toLowerCase()));
  const reminderCue = findCue(text, REMINDER_CUES);
  const wantsAlarm = alarmCue(text);
  const time = noteCue ? null : parseWhen(text, now, { soonest: wantsAlarm !== null });

  const decide = (): Pick<SpokenThought, 'kind' | 'cue' | 'alarm'> => {
    if (noteCue) return { kind: 'note', cue: noteCue, alarm: false };
    if (wantsAlarm && !reminderCue) return { kind: 'reminder', cue: wantsAlarm, alarm: true };
    if (repeated) return { kind: 'routine', cue: repeated.phrase, alarm: false };
    if (reminderCue) return { kind: 'reminder', cue: reminderCue, alarm: wantsAlarm !== null };
    return { kind: 'note', cue: '', alarm: false };
  };
  const { kind, cue, alarm } = decide();
  const phrases = time?.phrases ?? [];
  return {
    kind,
    text: withoutPhrases(searchable(text), [cue, ...phrases]) || text,
    dueAt: kind === 'note' ? null : (time?.at ?? null),
    repeat: time?.repeat ?? (kind === 'routine' ? 'daily' : 'none'),
    cue,
    when: phrases.join(' '),
    alarm,
  };
}

/** What the alarm is for. Often empty. */
export function alarmLabel(said: string, now = Date.now()): string {
  const text = said.trim();
  if (!text) return '';
  const phrases = parseWhen(text, now, { soonest: true })?.phrases ?? [];
  let label = withoutPhrases(searchable(text), [alarmCue(text) ?? '', ...phrases]);
  while (COURTESY.test(label)) label = label.replace(COURTESY, '');
  label = label.replace(PURPOSE, '').replace(THANKS, '').replace(ARABIC_COURTESY, '').trim();
  return NO_LABEL.test(label) ? '' : label;
}
