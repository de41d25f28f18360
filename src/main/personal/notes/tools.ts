// The agent's tool for the user's notes, reminders and alarms.
import { requestIn, type Thought, thoughtsIn } from '../../../shared/notes/spoken/thoughts.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { keepThought } from './capture.ts';
import { keptText } from './kept-text.ts';

/** The model knows whether a reminder was asked for, also in words that no rule knows. */
function thoughtsOf(text: string, kind: string, now: number): Thought[] {
  const read = thoughtsIn(text, now);
  if (kind === 'note') return [{ kind, text, what: text, times: [], asked: false }];
  if ((kind !== 'reminder' && kind !== 'alarm') || read.some(({ asked }) => asked)) return read;
  return [requestIn(text, kind, now)];
}

const save: Tool = {
  name: 'notes.save',
  summary: serverPrompt('tool.notes.save', 2),
  args: '{ "text": "remind me to check the build in two minutes", "kind": "reminder" }',
  actionClass: 'write',
  verifier: unverified('it only keeps words for the user, which shows nothing about the task'),
  lane: 'quiet',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(args) {
    const text = str(args.text).trim();
    if (!text) return failed('there is nothing to note');
    const now = Date.now();
    const thoughts = thoughtsOf(text, str(args.kind), now);
    if (thoughts.some(({ kind, times }) => kind !== 'note' && times.length === 0))
      return failed(
        'no time to come could be read in these words, so nothing was set. Ask for one, or say it plainly, such as "remind me tomorrow at 16:30 to call the bank"',
      );
    const kept = thoughts.map((thought) => keepThought(thought, 'agent', now));
    if (kept.every(({ note, reminders }) => !note && reminders.length === 0))
      return failed('notes are read-only in Incognito');
    return succeeded(`${keptText(kept, text, now)}.`);
  },
};

export const noteTools: readonly Tool[] = [save];
