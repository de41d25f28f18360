// A copy on disk of the recording under way, for when the computer loses its power while the user speaks.
import { randomUUID } from 'node:crypto';
import fs from 'node:fs/promises';
import { dirname } from 'node:path';
import { logger } from '../../core/log/logger.ts';
import { writeFileAtomic } from '../../core/store/atomic-file.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { pinnedLanguage } from '../language/languages.ts';
import { isPrivateSession } from './drafts.ts';
import { BOOT, heldJobIds, jobPath, MANIFEST, recordingName, storedPieceFor } from './jobs.ts';

const log = logger('offline');

/** The next part of a recording's bytes. */
export interface RecordedPart {
  /** How many bytes came before it. */
  offset: number;
  audio: Uint8Array;
  mimeType: string;
  noteKind: NoteKind | null;
}

class RunningCopy {
  readonly #id = `running-${randomUUID()}`;
  readonly #sessionId: string;
  #size = 0;
  #writing: Promise<void> = Promise.resolve();
  /** The dictation's release needs it until its words are safe. */
  isHandedIn = false;

  constructor(sessionId: string) {
    this.#sessionId = sessionId;
    heldJobIds.add(this.#id);
  }

  append(part: RecordedPart): void {
    if (part.offset !== this.#size) return;
    this.#size += part.audio.byteLength;
    this.#writing = this.#writing
      .then(() => this.#write(part))
      .catch((error: unknown) => log.warn('could not keep a copy of the recording under way:', error));
  }

  async remove(): Promise<void> {
    await this.#writing;
    await fs.rm(jobPath(this.#id), { recursive: true, force: true }).catch(() => {});
    heldJobIds.delete(this.#id);
  }

  async #write({ offset, audio, mimeType, noteKind }: RecordedPart): Promise<void> {
    const piece = storedPieceFor({
      index: 0,
      audio,
      mimeType,
      durationMs: 0,
      hardCut: false,
      samples: undefined,
    });
    const file = jobPath(this.#id, piece.file);
    if (offset === 0) await fs.mkdir(dirname(file), { recursive: true });
    await fs.appendFile(file, audio, { flush: true });
    if (offset > 0) return;
    const job = {
      id: this.#id,
      savedAt: Date.now(),
      pieces: [piece],
      known: [],
      attempts: 0,
      whole: true,
      language: pinnedLanguage(dictationSettings()),
      noteKind: noteKind ?? undefined,
      inflight: BOOT,
      recording: recordingName(this.#sessionId),
    };
    writeFileAtomic(jobPath(this.#id, MANIFEST), JSON.stringify(job));
  }
}

/** By the recording's session. */
const copies = new Map<string, RunningCopy>();

/** `mayBegin` is false once the recording is over: what is late for a copy that has gone begins no new one. */
export function copyRecording(sessionId: string, part: RecordedPart, mayBegin: boolean): void {
  if (isPrivateSession(sessionId)) return void dropCopy(sessionId);
  const copy =
    copies.get(sessionId) ?? (mayBegin && part.offset === 0 ? new RunningCopy(sessionId) : undefined);
  if (!copy) return;
  copies.set(sessionId, copy);
  copy.append(part);
}

async function dropCopy(sessionId: string): Promise<void> {
  const copy = copies.get(sessionId);
  copies.delete(sessionId);
  await copy?.remove();
}

/** For the release of a dictation in pieces. The result deletes the copy. Undefined where there is none. */
export function takeCopy(sessionId: string | undefined): (() => Promise<void>) | undefined {
  const copy = sessionId === undefined ? undefined : copies.get(sessionId);
  if (!copy || sessionId === undefined) return undefined;
  copy.isHandedIn = true;
  return () => dropCopy(sessionId);
}

/** Those of recordings that nobody hands in any more, or with `all` every one. */
export function dropCopies({ all = false } = {}): void {
  for (const [sessionId, copy] of copies) if (all || !copy.isHandedIn) void dropCopy(sessionId);
}
