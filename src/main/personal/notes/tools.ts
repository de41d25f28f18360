// The agent's tool for the user's notes, reminders and alarms.
import { describeDue } from '../../../shared/notes/due-text.ts';
import { saysAlarm } from '../../../shared/notes/spoken/thought.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolResult } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { captureThought } from './capture.ts';
import { alarmFromWords } from './spoken-alarms/run.ts';

const TITLE_CHARS = 120;

const alarmSet = (dueAt: number) =>
  succeeded(`Alarm set for ${describeDue(dueAt)}. It'll keep going until you stop it.`);

function setAlarmWithoutNote(text: string): ToolResult | null {
  const alarm = alarmFromWords(text);
  return alarm && alarmSet(alarm.dueAt);
}

const save: Tool = {
  name: 'notes.save',
  summary: serverPrompt('tool.notes.save', 1),
  args: '{ "text": "remind me to check the build in two minutes" }',
  actionClass: 'write',
  verifier: unverified('it only keeps words for the user, which shows nothing about the task'),
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args) {
    const text = str(args.text).trim();
    if (!text) return failed('there is nothing to note');
    const alarm = setAlarmWithoutNote(text);
    if (alarm) return alarm;
    if (isIncognito()) return failed('notes are read-only in Incognito');
    const { note, promoted, dueAt, kind } = captureThought(text, 'agent');
    if (!note) return failed('there is nothing to note');
    if (promoted && dueAt !== null)
      return saysAlarm(text) ? alarmSet(dueAt) : succeeded(`Saved. I'll remind you ${describeDue(dueAt)}.`);
    if (kind === 'note') return succeeded(`Saved: ${cutText(note.title, TITLE_CHARS)}`);
    return succeeded(
      'Saved the note, but I could not work out when to remind you — say a time and I will set it.',
    );
  },
};

export const noteTools: readonly Tool[] = [save];
