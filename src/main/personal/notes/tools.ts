// The agent's tools that keep the user's notes, reminders and alarms.
import { noting } from '../../../shared/agent/step-words.ts';
import type { Thought } from '../../../shared/notes/spoken/thought.ts';
import { requestIn, thoughtsIn } from '../../../shared/notes/spoken/thoughts.ts';
import type { Moment } from '../../../shared/times/moment.ts';
import { withSecretsSaid } from '../../abilities/credentials/secrets/detector.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { deskEntry } from '../../agent/runs/desk/desk.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { keepThought, sourceOfRequest } from './capture.ts';
import { keptText } from './kept-text.ts';
import { reminderTool } from './reminder-tool.ts';
import { wordsOf } from './store/reminders.ts';
import { otherReading, timeFromModel } from './time-from-model.ts';

interface Timed {
  kind: string;
  text: string;
  what: string;
  time: Moment;
  read: readonly Thought[];
}

/** With the time that the model gave. What no reminder can hold of a repeat is still told. */
function timedThought({ kind, text, what, time, read }: Timed): Thought {
  const repeats = time.repeat !== 'none';
  const onlyOnce = read.some(({ times }) => times.some((moment) => moment.onlyOnce));
  const endless = read.some(({ times }) => times.some((moment) => moment.endless));
  return {
    kind: kind === 'alarm' ? 'alarm' : 'reminder',
    text,
    what: what || (read[0]?.what ?? ''),
    times: [{ ...time, ...(onlyOnce && !repeats && { onlyOnce }), ...(endless && repeats && { endless }) }],
    asked: true,
    sure: true,
  };
}

/** The model knows whether a reminder was asked for, also in words that no rule knows. */
function thoughtsOf(text: string, kind: string, now: number): Thought[] {
  const read = thoughtsIn(text, now);
  if (kind === 'note') return [{ kind, text, what: text, times: [], asked: false, sure: true }];
  if (
    (kind !== 'reminder' && kind !== 'alarm') ||
    read.some((thought) => thought.asked && thought.kind !== 'note')
  )
    return read;
  return [requestIn(text, kind, now)];
}

/** Words that the user gave are theirs, also where the agent is the one that writes them down. */
function sourceOf(text: string, { userWords = '', runId = '' }: ToolContext): string {
  if (!wordsOf(userWords).includes(wordsOf(text))) return 'agent';
  return sourceOfRequest(deskEntry(runId)?.request.trigger);
}

const TIME_UNSURE =
  'No time to come could be read surely in these words. If the user named one, set it with notes.reminders ("change"); else tell them which time was taken.';

const save: Tool = {
  name: 'notes.save',
  summary: serverPrompt('tool.notes.save', 3),
  args: [
    '{ "kind": "reminder" | "alarm" | "note", "what": "call the bank", "when"?: "Friday 2026-10-02 17:00", "inMinutes"?: 20, "text": "remind me to call the bank on Friday at 5" }',
    'Optional "repeat": "daily", "weekdays", "weekly", "fortnightly" or "monthly".',
  ].join(' '),
  step: noting('note down: {name}'),
  words: 'written',
  counts: 'filesWritten',
  actionClass: 'write',
  verifier: unverified('it only keeps words for the user, which shows nothing about the task'),
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args, context) {
    const what = str(args.what).trim();
    const text = withSecretsSaid(str(args.text).trim() || what, context.userWords ?? '');
    if (!text) return failed('there is nothing to note');
    const now = Date.now();
    const kind = str(args.kind).replace('timer', 'alarm');
    const read = thoughtsOf(text, kind, now);
    const time = kind === 'note' ? null : timeFromModel(args, now);
    if (typeof time === 'string') return failed(time);
    const other = time && otherReading(text, read, time, args);
    if (other) return failed(other);
    const thoughts = time ? [timedThought({ kind, text, what, time, read })] : read;
    const source = sourceOf(text, context);
    const kept = thoughts.map((thought) => keepThought(thought, source, now));
    if (kept.every(({ note, reminders }) => !note && reminders.length === 0))
      return failed('notes are read-only in Incognito');
    const isGuess = thoughts.some(
      ({ kind, times, sure }) => kind !== 'note' && (times.length === 0 || !sure),
    );
    return succeeded([`${keptText(kept, text, now)}.`, ...(isGuess ? [TIME_UNSURE] : [])].join(' '));
  },
};

export const noteTools: readonly Tool[] = [save, reminderTool];
