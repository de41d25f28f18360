// Requests for an alarm, a reminder or a note.
import { type ActionPlan, rulePlan } from '../../../../shared/commands/action-plan.ts';
import { either } from '../../../../shared/text/phrases.ts';
import { alarmsLink, notesLink } from '../slots.ts';
import { forms } from '../../../../shared/text/phrase-forms.ts';

const REMINDER = forms('(remind|remember) me [to|that|about] WHAT');
const NOTE_TO_SELF = /^note\s+to\s+self\b\s*[:,-]?\s*(\S.*)$/i;
const NOTE = new RegExp(
  [
    String.raw`^${either('add|save|put|write|jot|make|take')}\s+`,
    String.raw`(?:${either('this|that|it|a note|note')}\s+)?(?:down\s+)?`,
    String.raw`(?:(?:as|to|in|into|on)\s+)?(?:(?:a|my|the)\s+)?notes?\b`,
    String.raw`\s*(?:[:-]|(?:about|saying|that)\b)?\s*(.*)$`,
  ].join(''),
  'i',
);

function alarmPlan(
  text: string,
  { action, label }: { action: string; label: string },
  reason: string,
): ActionPlan {
  return rulePlan('alarm', label, [{ kind: 'alarm', target: action, text }], reason);
}

export function matchAlarm(text: string): ActionPlan | null {
  const command = alarmsLink.current?.matchAlarmCommand(text, { ringing: false });
  if (command?.action !== 'set' && command?.action !== 'cancel') return null;
  return alarmPlan(text, command, `spoken alarm ${command.action}`);
}

/** "Stop" or "snooze" mean the alarm while one rings. */
export function matchRingingAlarm(text: string): ActionPlan | null {
  const alarms = alarmsLink.current;
  const command = alarms?.alarmIsRinging() ? alarms.matchAlarmCommand(text, { ringing: true }) : null;
  if (!command || command.action === 'set') return null;
  return alarmPlan(text, command, `alarm ${command.action} while ringing`);
}

function notePlan(text: string, reason: string, label = 'Saved to notes'): ActionPlan {
  return rulePlan('note', label, [text ? { kind: 'note', text } : { kind: 'note' }], reason);
}

export function matchNote(text: string): ActionPlan | null {
  // With nowhere to keep them, the words are better typed than lost.
  if (!notesLink.current) return null;
  if (REMINDER(text)) return notePlan(text, 'spoken reminder', 'Reminder saved');
  const note = NOTE.exec(text)?.[1];
  if (note !== undefined)
    return notePlan(note, note ? 'spoken note' : 'spoken note, from what was said before');
  const toSelf = NOTE_TO_SELF.exec(text)?.[1];
  return toSelf ? notePlan(toSelf, 'note to self') : null;
}
