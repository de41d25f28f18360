// What the piece sessions tell, and ask of, the features above them.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { Slot } from '../../../../shared/basics/slot.ts';
import { logger } from '../../../core/log/logger.ts';
import type { ChunkPiece } from '../seams/stitch.ts';
import type { RecordedPiece } from './session.ts';

const log = logger('chunks');

/** A piece whose words did not come back. */
export interface FailedPiece extends Omit<RecordedPiece, 'asrPrompt' | 'pcm'> {
  /** For the recogniser of this computer. */
  samples: Float32Array | undefined;
}

/** One whose words did. */
export type KnownPiece = Pick<ChunkPiece, 'index' | 'text' | 'hardCut' | 'overlapMs'>;

/** Keeps a draft of each dictation, so that pieces which never come back can be retried later. */
export interface OfflineStore {
  registerOfflineSession(id: string): void;
  noteGoodPiece(id: string, piece: KnownPiece): void;
  noteFailedPiece(id: string, piece: FailedPiece): void;
  resolveFailedPiece(id: string, piece: KnownPiece): void;
  forgetDraft(id: string): void;
}

type PartialSink = (id: string, text: string) => void;
type PauseReadSink = (id: string, audio: Uint8Array, mimeType: string, durationMs: number) => void;

export const offlineStore = new Slot<OfflineStore>('offlineStore');
const habitSource = new Slot<() => string>('habitSource');
const partialSink = new Slot<PartialSink>('partialSink');
const pauseReadSink = new Slot<PauseReadSink>('pauseReadSink');

/** Gives the language that the user usually dictates in. */
export function setHabitSource(source: () => string): Unsubscribe {
  return habitSource.fill(source);
}

/** Is told the running text whenever it may have grown. */
export function setPartialSink(sink: PartialSink): Unsubscribe {
  return partialSink.fill(sink);
}

/** Is told the audio of a pause read once that has become a piece of the transcript. */
export function setPauseReadSink(sink: PauseReadSink): Unsubscribe {
  return pauseReadSink.fill(sink);
}

/** A fault in a listener must not cost the user a piece. */
function guarded<T>(name: string, call: () => T): T | undefined {
  try {
    return call();
  } catch (error) {
    log.warn(`the ${name} failed:`, error);
    return undefined;
  }
}

export function habitLanguageNow(): string {
  return guarded('habit source', () => habitSource.current?.()) ?? '';
}

export function tellPartial(...partial: Parameters<PartialSink>): void {
  guarded('partial sink', () => partialSink.current?.(...partial));
}

export function tellPauseRead(...read: Parameters<PauseReadSink>): void {
  guarded('pause-read sink', () => pauseReadSink.current?.(...read));
}
