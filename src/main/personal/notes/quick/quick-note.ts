// Saves everything that was said into one quick note, and says in a line what was saved.
import type { Thought } from '../../../../shared/notes/spoken/thought.ts';
import { thoughtsHeard } from '../../../../shared/notes/spoken/thoughts.ts';
import { logger } from '../../../core/log/logger.ts';
import { keepThought, type KeptThought } from '../capture.ts';
import { keptText } from '../kept-text.ts';
import { understood } from './ask-when.ts';

const log = logger('quick note');

export interface QuickNoteResult {
  kept: readonly KeptThought[];
  /** What incognito kept from being saved. */
  unsaved: string[];
  /** Something was saved. */
  ok: boolean;
  /** For the user, in the language of the note. */
  label: string;
}

export type Formatter = (text: string) => Promise<string>;

async function tidied(thought: Thought, format?: Formatter): Promise<Thought> {
  if (thought.kind !== 'note') return thought;
  try {
    return { ...thought, text: (await format?.(thought.text))?.trim() || thought.text };
  } catch (error) {
    log.warn('the formatting pass failed — saving the words as said:', error);
    return thought;
  }
}

/** `heard` is the text as it was recognised. Throws when the notes cannot be written. */
export async function saveQuickNote(
  text: string,
  { now = Date.now(), format, heard = text }: { now?: number; format?: Formatter; heard?: string } = {},
): Promise<QuickNoteResult> {
  const saved: KeptThought[] = [];
  const unsaved: string[] = [];
  for (const said of thoughtsHeard(text, heard, now))
    for (const thought of await understood(said, heard, now)) {
      const kept = keepThought(await tidied(thought, format), 'voice', now);
      if (kept.note || kept.reminders.length > 0) saved.push(kept);
      else unsaved.push(thought.text);
    }
  return { kept: saved, unsaved, ok: saved.length > 0, label: keptText(saved, text, now) };
}
