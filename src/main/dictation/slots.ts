// Where other features take part in a dictation. Each fills its place from its own `register.ts`.
import { OrderedSlots, Slot } from '../../shared/basics/slot.ts';
import type { FocusContext } from '../../shared/focus/focus-context.ts';
import type { NoteKind } from '../shell/hotkeys/slots.ts';
import type { SpokenBranch } from './branches/spoken-dictation.ts';

const BRANCH_ORDER = [
  // Asked with the words as they were heard.
  /** Only for a dictation that a note key started. The note keys do nothing while this is empty. */
  'note',
  /** Never in command mode. */
  'meeting',
  /** Only in command mode with a selection. The command key does nothing while this is empty. */
  'commandMode',

  // Asked once the dictionary has been applied and the intent is known.
  'voiceCoding',

  // Asked after the format and polish cues are cut off, and never for verbatim text.
  'feedback',
  'song',
  'readerControl',
  'readAloud',
  'voiceAction',
] as const;

export type BranchName = (typeof BRANCH_ORDER)[number];

/** What the words may ask for, other than to be typed. */
export const spokenBranches = new OrderedSlots<BranchName, SpokenBranch>('spokenBranches', BRANCH_ORDER);

export interface LateNote {
  kind: NoteKind;
  text: string;
  /** When it was spoken. */
  at: number;
  /** The text cleaned up as prose, or as it is when that fails. */
  format(text: string): Promise<string>;
}

/** Saves a note whose words came back later. Answers a line for the user, empty when it could not be saved. */
export const lateNote = new Slot<(note: LateNote) => Promise<string>>('lateNote');

/** What a dictation needs of voice coding before its branch is asked. Its key does nothing while this is empty. */
export const voiceCoding = new Slot<{
  armQuilletKey(): void;
  disarmQuilletKey(): void;
  quilletKeyArmed(): boolean;
  /** Null for a window that voice coding does not apply to. The mode of a code editor is "code". */
  quilletContext(focus: FocusContext | null): { mode: string } | null;
  /** The text with a garbled cue mended. */
  normalizeQuilletCue(text: string, inCodeEditor: boolean): string;
  projectFileNames(focus: FocusContext | null): Promise<readonly string[]>;
}>('voiceCoding');

/** Lowers a ringing alarm while the microphone is open. */
export const duckAlarm = new Slot<(recording: boolean) => void>('duckAlarm');

/** Hears every finished dictation, for a "Learn my job" recording that is running. */
export const noteLearnNarration = new Slot<(text: string) => void>('noteLearnNarration');

/** The names of the user's document folders, for the recogniser's prompt, without those among the user's own terms. */
export const knowledgeTerms = new Slot<(own: readonly string[]) => readonly string[]>('knowledgeTerms');
