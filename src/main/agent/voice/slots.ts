// The features that may take words said to the agent before they become a run.
import type { OkResult } from '../../../shared/basics/errors.ts';
import { OrderedSlots, Slot } from '../../../shared/basics/slot.ts';

/** Live mode, in which each thing that is said is done at once. */
export const liveMode = new Slot<{
  realtimeOn(): boolean;
  isRealtimeStart(sentence: string): boolean;
  startRealtime(reason: string): void;
  /** True when it has taken the words. */
  handleRealtime(words: string): boolean | Promise<boolean>;
  realtimePartial(words: string): unknown;
  /** Listens again, after a clip that held nothing. */
  rearmRealtime(): void;
}>();

/** True when it has opened the study teacher for these words. */
export const studyTeacher = new Slot<(words: string, addressed: boolean) => boolean>();

/** Null for a sentence that is not about an alarm. */
export const spokenAlarm = new Slot<(sentence: string) => { ok: boolean; text: string } | null>();

/** Reads a sentence as an app to open, by the focus of the last dictation. Null for any other sentence. */
export const quickOpen = new Slot<
  (sentence: string) => { label: string; run(): Promise<Pick<OkResult, 'ok'> & { error?: string }> } | null
>();

/** Playing a named song, then naming the one that plays. True when the sentence was taken. */
export const songRequests = new OrderedSlots<'play' | 'name', (sentence: string) => boolean>(['play', 'name']);

/** Loads the voice, so that the first reply is not late. */
export const voiceWarmUp = new Slot<() => void>();
