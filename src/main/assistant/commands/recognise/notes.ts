// Requests for an alarm, a reminder or a note.
import { type ActionPlan, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { anySpelling } from '../../../../shared/language/arabic.ts';
import { thoughtsIn } from '../../../../shared/notes/spoken/thoughts.ts';
import { either, wholeWords } from '../../../../shared/text/phrases.ts';
import { forms, opensWith } from '../../../../shared/text/phrase-forms.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { timesIn } from '../../../../shared/times/grammar/said-time.ts';
import { canBeVerb } from '../../../language/text/words/word-forms.ts';
import { CLASS, hasClass } from '../../../language/text/words/word-classes.ts';
import { alarmIsRinging } from '../../../personal/notes/alarm/ringer.ts';
import { arabicWords } from './arabic-phrase.ts';
import { doneLabel } from '../tables/done-texts.ts';
import {
  type AlarmCommand,
  commandLabel,
  matchAlarmCommand,
} from '../../../personal/notes/spoken-alarms/command.ts';

const REMINDER = forms('(remind me [to|that|about]|set a reminder) WHAT');
/** Also "he reminded me", in the same letters, but not with a time to come. */
const REMINDER_AR = opensWith('(فكرني|فكريني|ذكرني|ذكريني|نبهني|نبهيني)');
/** Without a time a longer one is rather dictated. */
const UNTIMED_WORDS = 12;
/** "Remind me to give you back your umbrella" is said to its owner. */
const TO_SOMEBODY = wholeWords('you|yours|yourself');
/** "I set an alarm for six" */
const TELLS_OF_AN_ALARM = /^(?:i|we|he|she|they)\b.*\bset\b/i;
const NOTE_TO_SELF = /^note\s+to\s+self\b\s*[:,-]?\s*(\S.*)$/i;
const NOTE = new RegExp(
  [
    String.raw`^${either('add|save|put|write|jot|make|take')}\s+`,
    String.raw`(?:${either('this|that|it|a note')}\s+)?(?:down\s+)?`,
    String.raw`(?:${either('as|to|in|into|on')}\s+(?:${either('a|my|the')}\s+)?|${either('a|my')}\s+)?notes?\b`,
    String.raw`\s*(?<says>[:,.-]|${either('about|saying|that|of')}\s)?\s*(?<words>.*)$`,
  ].join(''),
  'i',
);
/** «اكتب ملاحظة إن الاجتماع اتأجل», «سجل ملاحظة: كلم السباك», but not «سجل ملاحظة صوتية» or «اكتب ملاحظة للمدير» */
const NOTE_AR = new RegExp(
  [
    `^(?:${anySpelling('اكتب|سجل|دون|اعمل|خذ|خد')})(?: ?${anySpelling('لي')})?\\s+${anySpelling('ملاحظة')}`,
    `(?:\\s*[:،,.]\\s*|\\s+(?:${anySpelling('ان|بان')})\\s+)(\\S.*)$`,
  ].join(''),
  'u',
);
/** "Add notes sections to each chapter" */
const NOTES_OF = /^\w+\s+notes\s+\w/i;
/** "Please take note that the office is closed", "take a note of the meter before you move in" */
const TAKE_HEED = /^take\s+note\s+(?:of|that)\b|^\w+\s+a\s+note\s+of\b.*\byou\b/i;

function alarmPlan(text: string, command: AlarmCommand, reason: string): ActionPlan {
  const step = { kind: 'alarm', target: command.action, text } as const;
  return rulePlan('alarm', commandLabel(command, text, Date.now()), [step], reason);
}

export function matchAlarm(text: string): ActionPlan | null {
  if (TELLS_OF_AN_ALARM.test(text)) return null;
  const command = matchAlarmCommand(text, Date.now(), { ringing: false });
  // "Stop the alarm" is a sentence to type while none rings.
  if (!command || command.action === 'stop') return null;
  return alarmPlan(text, command, `spoken alarm ${command.action}`);
}

/** "Stop" or "snooze" mean the alarm while one rings. */
export function matchRingingAlarm(text: string): ActionPlan | null {
  const command = alarmIsRinging() ? matchAlarmCommand(text, Date.now(), { ringing: true }) : null;
  if (!command || command.action === 'set') return null;
  return alarmPlan(text, command, `alarm ${command.action} while ringing`);
}

/** Running it tells whether a reminder came of it. */
function notePlan(text: string, reason: string): ActionPlan {
  return rulePlan(
    'note',
    doneLabel('Saved to notes'),
    [text ? { kind: 'note', text } : { kind: 'note' }],
    reason,
  );
}

/** "Add a note to the file", "put a note on the fridge". But "make a note to call Sam", "a note for Monday call Sam". */
function tellsOfANote(rest: string): boolean {
  const [first = '', second = ''] = splitWords(rest);
  if (!hasClass(first, CLASS.PREP | CLASS.CONJ) || (first === 'to' && canBeVerb(second))) return false;
  const when = rest.replace(/^for\s+/i, '');
  const [time] = timesIn(when);
  const said = time?.start === 0 ? when.slice(time.end).trim() : '';
  return said === '' || tellsOfANote(said);
}

/** What a note is to say: nothing where it is about the words before it. Null where no note is asked for. */
function notedWords(text: string): string | null {
  const { says, words = '' } = NOTE.exec(text)?.groups ?? {};
  const isNote =
    NOTE.test(text) &&
    !TAKE_HEED.test(text) &&
    (says !== undefined || !(NOTES_OF.test(text) || tellsOfANote(words)));
  return isNote ? words : null;
}

/** "Tomorrow at ten, remind me to feed the cat" */
function withoutOpeningTime(text: string): string {
  const [time] = timesIn(text);
  return time?.start === 0 && time.doubt === 'none' ? text.slice(time.end).replace(/^[\s,]+/, '') : text;
}

export function matchReminder(text: string): ActionPlan | null {
  const request = withoutOpeningTime(text);
  const isEnglish = REMINDER(request) && !TO_SOMEBODY.test(text);
  if (!isEnglish && !REMINDER_AR(arabicWords(request))) return null;
  const mustSayWhen =
    !isEnglish || splitWords(text).length > UNTIMED_WORDS || /^remind me of\b/i.test(request);
  // "Remind me what the address is" and "remind me of his name" ask somebody, and "set a reminder email" is none.
  const isMeant = thoughtsIn(text).every(
    ({ kind, asked, times }) => kind !== 'note' && asked && (!mustSayWhen || times.length > 0),
  );
  return isMeant ? notePlan(text, 'spoken reminder') : null;
}

export function matchNote(text: string): ActionPlan | null {
  const note = notedWords(text);
  if (note !== null) return notePlan(note, note ? 'spoken note' : 'spoken note, from what was said before');
  const toSelf = NOTE_TO_SELF.exec(text)?.[1] ?? NOTE_AR.exec(text)?.[1];
  return toSelf ? notePlan(toSelf, 'note to self') : null;
}
