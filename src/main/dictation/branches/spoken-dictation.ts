// What a spoken branch is given, and what it may answer.
import type { AppContext, StyleTone, TranscriptEntry } from '../../../shared/data/transcript.ts';
import type { DeliveryTarget } from '../../../shared/focus/delivery.ts';
import type { FocusContext } from '../../../shared/focus/focus-context.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import type { FormatMode } from '../../../shared/text/format-mode.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import type { LiteralIntent } from '../../language/text/literals/intent.ts';

/** An action that was spoken after the words. It runs once they are delivered, and its outcome joins their entry. */
export interface DeferredAction {
  kind: string;
  label: string;
  run(): Promise<{ ok: boolean; error?: Sayable }>;
}

export type EntryFields = Pick<TranscriptEntry, 'rawText' | 'correctedText' | 'intent'> &
  Partial<Pick<TranscriptEntry, 'intentReason' | 'action' | 'tag' | 'wpm' | 'fixes'>>;

export interface SpokenDictation {
  /** With the language pin applied. */
  readonly settings: Settings;
  /** Aborted by a cancel. A branch that throws after that ends the dictation without a word. */
  readonly signal: AbortSignal;
  readonly focus: FocusContext | null;
  readonly target: DeliveryTarget | null;
  readonly style: { appContext: AppContext; tone: StyleTone; formatMode: FormatMode };
  readonly noteKind: NoteKind | null;
  /** The voice-coding key started it. */
  readonly isForCode: boolean;
  /** What was selected when a command dictation began; else empty. */
  readonly selection: string;
  /** The words so far. */
  readonly text: string;
  /** As they came from the recogniser, before anything was put right. */
  readonly recognised: string;
  /** Its text is what gets typed. */
  intent: LiteralIntent;
  deferredAction: DeferredAction | undefined;

  /** Goes on with these words instead, and reads their intent. */
  continueWith(text: string): void;
  /** Ends the bar's work: with the text that was typed, or the empty one for work that shows nothing. */
  showFinal(text: string): void;
  /** Ends it with what was done instead of typing. */
  showDone(label: Sayable): void;
  /** What the user has to know of this dictation. The bar says it at once, and again last. */
  showNotice(sentence: Sayable): void;
  /** What is being done now. */
  showProgress(sentence: Sayable): void;
  /** For a branch that needs the sound back before it starts. Every dictation does this when it ends. */
  releaseMedia(): Promise<void>;
  /** The text cleaned up as prose, or as it is when that fails. */
  formatNote(text: string): Promise<string>;
  /** Adds an entry to the history. A failure is logged as "could not <what>:". */
  storeEntry(fields: EntryFields, what: string): TranscriptEntry;
}

/** The branch took the dictation: nothing is typed, the media come back and the bar rests. */
export interface BranchEnd {
  entry?: TranscriptEntry;
}

/** Undefined lets the dictation go on. */
export type SpokenBranch = (
  dictation: SpokenDictation,
) => BranchEnd | undefined | Promise<BranchEnd | undefined>;
