// Keeps what was said in one breath: notes as they were said, and the reminders and alarms that it asks for.
import { isSpoken, type RunStarter } from '../../../shared/agent/run-trigger.ts';
import type { Note } from '../../../shared/notes/note.ts';
import type { Reminder } from '../../../shared/notes/reminder.ts';
import type { Thought } from '../../../shared/notes/spoken/thought.ts';
import { logger } from '../../core/log/logger.ts';
import { moveStandingReminder } from './reminders/standing.ts';
import { addNoteReturning } from './store/notes.ts';
import { promoteNote, setReminders } from './store/promote.ts';

const log = logger('notes');

export interface KeptThought {
  thought: Thought;
  /** Null for an alarm, a reminder that was moved, and what incognito keeps from being saved. */
  note: Note | null;
  /** Empty for a note, and when none could be set. */
  reminders: readonly Reminder[];
}

/** How a note came that was asked for in a request to the agent, in the user's own words. */
export const sourceOfRequest = (trigger: RunStarter = 'other') => (isSpoken(trigger) ? 'voice' : 'typed');

/**
 * The note of a reminder keeps the words as they were said; in incognito there is none, but the user still asked to be
 * told. Where it is not sure when to remind, the earliest time that was named counts. Throws when it cannot be written.
 */
export function keepThought(thought: Thought, source: string, at = Date.now()): KeptThought {
  const moved = moveStandingReminder(thought, at);
  if (moved) return { thought, note: null, reminders: [moved] };
  if (thought.kind === 'alarm') {
    const reminders = setReminders(thought, at);
    for (const { dueAt, repeat } of reminders)
      logger('alarm').info(`set for ${new Date(dueAt).toLocaleString()} (${repeat})`);
    return { thought, note: null, reminders };
  }
  const { note } = addNoteReturning(thought.text, source, at);
  if (thought.kind === 'note') return { thought, note, reminders: [] };
  if (!note) return { thought, note, reminders: thought.asked ? setReminders(thought, at) : [] };
  try {
    const promotion = promoteNote(note.id, 'reminder', at, [thought]);
    return { thought, note: promotion.note, reminders: promotion.reminders };
  } catch (error) {
    log.warn('kept the note but could not set its reminder:', error);
    return { thought, note, reminders: [] };
  }
}
