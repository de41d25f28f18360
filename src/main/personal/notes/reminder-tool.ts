// The agent's tool for the reminders and alarms that are set already.
import type { StepText } from '../../../shared/agent/step-texts.ts';
import { byAction, naming, type StepWords } from '../../../shared/agent/step-words.ts';
import { isOneOf, type UnknownRecord } from '../../../shared/basics/records.ts';
import { shortDue } from '../../../shared/notes/due-text.ts';
import type { Reminder, ReminderPatch } from '../../../shared/notes/reminder.ts';
import { describeRepeat, REPEATS } from '../../../shared/notes/repeat.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { shortId } from '../../agent/loop/channels.ts';
import { oneLine } from '../../agent/memory/text/measures.ts';
import { confirmed, unproved, verifiedBy } from '../../agent/tools/checked.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type CheckedResult, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { getSettings } from '../../core/store/settings.ts';
import { cancelAlarm } from './reminders/cancel.ts';
import { isStaleOneOff } from './reminders/due.ts';
import {
  deleteReminder,
  findReminder,
  listReminders,
  skipOccurrence,
  updateReminder,
} from './store/reminders.ts';
import { timeFromModel, writtenTime } from './time-from-model.ts';

const ACTIONS = ['list', 'change', 'skip', 'cancel'] as const;
/** The beginning of an id that can hardly mean another one. */
const MIN_ID_CHARS = 4;
const MAX_TEXT_CHARS = 120;

const actionOf = ({ action }: UnknownRecord) => str(action).trim().toLowerCase() || 'list';
const timeOf = ({ snoozedUntil, dueAt }: Reminder) => snoozedUntil ?? dueAt;

function waiting(now: number): Reminder[] {
  return listReminders()
    .filter((reminder) => reminder.status === 'pending' && !isStaleOneOff(reminder, now))
    .toSorted((first, second) => timeOf(first) - timeOf(second));
}

function lineOf(reminder: Reminder): string {
  const { id, alarm, text, repeat, createdAt } = reminder;
  const kind = alarm ? 'alarm' : 'reminder';
  const what = text ? `${kind} "${oneLine(text, MAX_TEXT_CHARS)}"` : kind;
  return `${shortId(id)}: ${what}, ${writtenTime(timeOf(reminder))}, ${describeRepeat(repeat)} (set ${writtenTime(createdAt)})`;
}

function listed(now: number): string {
  const lines = waiting(now).map(lineOf);
  return [`Now it is ${writtenTime(now)}.`, ...(lines.length > 0 ? lines : ['Nothing is set.'])].join('\n');
}

function reminderNamed(id: string, now: number): Reminder | undefined {
  const found = id.length < MIN_ID_CHARS ? [] : waiting(now).filter((reminder) => reminder.id.startsWith(id));
  return found.length === 1 ? found[0] : undefined;
}

/** What the model wants changed, or what is wrong with it. */
function patchFrom(args: UnknownRecord, now: number): ReminderPatch | string {
  const time = timeFromModel(args, now);
  if (typeof time === 'string') return time;
  const what = str(args.what).trim();
  const patch: ReminderPatch = {
    ...(time && { dueAt: time.at, fromNow: time.fromNow }),
    ...(isOneOf(args.repeat, REPEATS) && { repeat: args.repeat }),
    ...(what && { text: what }),
  };
  return Object.keys(patch).length > 0
    ? patch
    : 'say what to change: "when" or "inMinutes", "repeat" or "what"';
}

/** Null when it is done, else why it is not. */
function act(action: string, reminder: Reminder, args: UnknownRecord, now: number): string | null {
  const { id, alarm, repeat } = reminder;
  if (action === 'cancel') {
    if (alarm) cancelAlarm(id);
    else deleteReminder(id);
    return null;
  }
  if (action === 'skip') {
    if (repeat === 'none') return 'it comes only once: cancel it instead';
    skipOccurrence(id, Math.max(timeOf(reminder), now));
    return null;
  }
  const patch = patchFrom(args, now);
  if (typeof patch === 'string') return patch;
  updateReminder(id, patch);
  return null;
}

async function run(args: UnknownRecord): Promise<CheckedResult> {
  const now = Date.now();
  const action = actionOf(args);
  if (!isOneOf(action, ACTIONS)) return failed(`action is one of: ${ACTIONS.join(', ')}`);
  if (action === 'list') return unproved(listed(now));
  const reminder = reminderNamed(str(args.id).trim(), now);
  if (!reminder) return failed(`"id" names none of those that are set. ${listed(now)}`);
  const fault = act(action, reminder, args, now);
  if (fault) return failed(fault);
  const left = findReminder(reminder.id);
  return confirmed(left ? `Now it is set as ${lineOf(left)}` : `Cancelled ${lineOf(reminder)}`);
}

/** As the card names it. */
function called(id: string): string | undefined {
  const now = Date.now();
  const reminder = reminderNamed(id, now);
  if (!reminder) return undefined;
  const due = shortDue(timeOf(reminder), now, uiLanguageOf(getSettings()));
  return reminder.text ? `${reminder.text} (${due})` : due;
}

const onReminder =
  (text: StepText): StepWords =>
  ({ id }) =>
    naming(text, called(str(id).trim()), 'change your reminders');

export const reminderTool: Tool = {
  name: 'notes.reminders',
  summary: serverPrompt('tool.notes.reminders', 1),
  args: '{ "action": "list" | "change" | "skip" | "cancel", "id"?: "3f2a9c01", "when"?: "Friday 2026-10-02 17:00", "inMinutes"?: 20, "repeat"?: "none" | "daily" | "weekdays" | "weekly" | "fortnightly" | "monthly", "what"?: "call the bank" }',
  step: byAction(onReminder('change your reminder "{name}"'), {
    '': 'look at your reminders',
    list: 'look at your reminders',
    skip: onReminder('leave out once: "{name}"'),
    cancel: onReminder('stop reminding you of this: {name}'),
  }),
  actionClass: 'write',
  looks: (args) => actionOf(args) === 'list',
  changesOwn: (args) => actionOf(args) !== 'list',
  called,
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  ...verifiedBy('the reminder is read back after the change', run),
};
