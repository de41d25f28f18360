// How far the download or the model load under way has come. Null when there is none.
import { Emitter } from '../../../../../shared/basics/emitter.ts';
import type { ByteProgress } from '../../../../../shared/transcription/local-status.ts';

const changes = new Emitter<[ByteProgress | null]>();
let current: ByteProgress | null = null;

export const onLocalProgress = changes.on;

export function localProgress(): ByteProgress | null {
  return current;
}

export function publishProgress(progress: ByteProgress | null): void {
  current = progress;
  changes.emit(progress);
}
