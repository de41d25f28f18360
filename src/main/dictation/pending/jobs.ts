// Dictations that wait on disk to be transcribed: one folder each, with a manifest and the audio of its pieces.
import { randomUUID } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { errorCode } from '../../../shared/basics/errors.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  isOneOf,
  isRecord,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import { logger } from '../../core/log/logger.ts';
import { writeDurably, writeFileAtomic } from '../../core/store/atomic-file.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { sizeOf, statOrNull } from '../../core/store/file-facts.ts';
import { readJsonFile } from '../../core/store/stored-json.ts';
import { untilWritten } from '../../core/store/until-written.ts';
import { fileNamesIn, removeQuietly } from '../../core/store/upkeep.ts';
import type { NoteKind } from '../../shell/hotkeys/slots.ts';
import type { FailedPiece, KnownPiece } from '../../speech/cleanup/pieces/slots.ts';

const log = logger('offline');

const ROOT = 'pending-dictation';
export const MANIFEST = 'job.json';
const PIECE_FILE = /^piece-(\d+)\.bin$/;
/** About what the bar records. */
const BYTES_PER_MS = 3;

/** Names this run of the program in the recordings that it is transcribing. */
export const BOOT = randomUUID();

export interface StoredPiece extends Omit<FailedPiece, 'audio' | 'samples'> {
  /** The encoded audio, as it was received. */
  file: string;
  /** The same audio as 16 kHz floats, for the offline recogniser. */
  pcm?: string;
}

export interface PendingDictationJob {
  id: string;
  savedAt: number;
  /** Those still to be transcribed. */
  pieces: StoredPiece[];
  known: KnownPiece[];
  /** In the cloud. */
  attempts: number;
  /** Nothing of the dictation was delivered. */
  whole: boolean;
  language: string | null;
  /** The words are a note, and not meant for a field. */
  noteKind?: NoteKind;
  /** The run of the program that was transcribing the recording. */
  inflight?: string;
  lastError?: string;
  /** The same in every copy of one recording, and in no other's. */
  recording?: string;
}

/** The folders of the recordings that this run is transcribing. One may not have its manifest yet. */
export const heldJobIds = new Set<string>();

export function recordingName(sessionId: string): string {
  return `${BOOT} ${sessionId}`;
}

export function jobPath(id: string, ...file: string[]): string {
  return dataPath(ROOT, id, ...file);
}

function samplesFile(index: number | string): string {
  return `piece-${index}.f32`;
}

export function storedPieceFor(piece: FailedPiece): StoredPiece {
  const { index, mimeType, durationMs, hardCut, overlapMs, samples } = piece;
  const pcm = samples && samplesFile(index);
  return { index, file: `piece-${index}.bin`, mimeType, durationMs, hardCut, overlapMs, pcm };
}

interface HeldJob {
  job: PendingDictationJob;
  /** By name, as they belong in the job's folder. */
  files: Map<string, Uint8Array>;
  onWritten: () => void;
}

/** Jobs that no disk would take, by their ids. They wait in memory until one does, and are tried again like any other. */
const heldInMemory = new Map<string, HeldJob>();

/** Throws when it cannot be written; the earlier manifest is then as it was. */
export function writeManifest(job: PendingDictationJob): void {
  writeFileAtomic(jobPath(job.id, MANIFEST), JSON.stringify(job, null, 2));
}

function writeHeldJob(id: string): void {
  const held = heldInMemory.get(id);
  if (!held) return;
  try {
    for (const [name, content] of held.files) writeDurably(jobPath(id, name), content);
    writeManifest(held.job);
  } catch (error) {
    // Half of it would keep a full disk full.
    removeQuietly(jobPath(id));
    throw error;
  }
  heldInMemory.delete(id);
  held.onWritten();
}

/** On disk, as soon as that is possible. False while a quit would lose it. */
export function keepJob(
  job: PendingDictationJob,
  files: Map<string, Uint8Array>,
  onWritten: () => void,
): boolean {
  heldInMemory.set(job.id, { job, files, onWritten });
  return untilWritten(jobPath(job.id), () => writeHeldJob(job.id));
}

export async function readJobFile(id: string, name: string): Promise<Uint8Array> {
  return heldInMemory.get(id)?.files.get(name) ?? fs.promises.readFile(jobPath(id, name));
}

/** False when the manifest could not be written. */
export function updateJob(job: PendingDictationJob): boolean {
  const held = heldInMemory.get(job.id);
  if (held) held.job = job;
  if (held) return true;
  try {
    writeManifest(job);
    return true;
  } catch (error) {
    log.warn(`could not update job ${job.id}:`, error);
    return false;
  }
}

/** Without `file`, the whole job. */
export function removeJob(id: string, ...file: string[]): void {
  const [name] = file;
  if (name === undefined) heldInMemory.delete(id);
  else heldInMemory.get(id)?.files.delete(name);
  try {
    fs.rmSync(jobPath(id, ...file), { recursive: true, force: true });
  } catch (error) {
    log.warn(`could not remove job ${id}:`, error);
  }
}

/** A name from a manifest is opened and deleted, so it must not lead out of the job's folder. */
function pieceFileName(value: unknown): string | undefined {
  const name = asString(value);
  return name.startsWith('piece-') && name === path.basename(name) ? name : undefined;
}

/** Older manifests have none. */
function overlapOf({ overlapMs }: UnknownRecord): number | undefined {
  return isFiniteNumber(overlapMs) ? overlapMs : undefined;
}

function readPiece(value: UnknownRecord): StoredPiece | [] {
  const file = pieceFileName(value.file);
  if (!file) return [];
  return {
    index: asNumber(value.index),
    file,
    mimeType: asString(value.mimeType),
    durationMs: asNumber(value.durationMs),
    hardCut: value.hardCut === true,
    overlapMs: overlapOf(value),
    pcm: pieceFileName(value.pcm),
  };
}

function readJob(id: string, manifest: UnknownRecord): PendingDictationJob {
  return {
    id,
    savedAt: asNumber(manifest.savedAt, Date.now()),
    pieces: asList(manifest.pieces).map(asRecord).flatMap(readPiece),
    known: asList(manifest.known)
      .map(asRecord)
      .map((known) => ({
        index: asNumber(known.index),
        text: asString(known.text),
        hardCut: known.hardCut === true,
        overlapMs: overlapOf(known),
      })),
    attempts: asNumber(manifest.attempts),
    whole: manifest.whole === true,
    language: asString(manifest.language) || null,
    noteKind: isOneOf(manifest.noteKind, ['quick', 'meeting']) ? manifest.noteKind : undefined,
    inflight: asString(manifest.inflight) || undefined,
    lastError: asString(manifest.lastError) || undefined,
    recording: asString(manifest.recording) || undefined,
  };
}

function jobFolders(): string[] {
  try {
    const entries = fs.readdirSync(dataPath(ROOT), { withFileTypes: true });
    return entries.filter((entry) => entry.isDirectory()).map(({ name }) => name);
  } catch (error) {
    if (errorCode(error) !== 'ENOENT') log.warn('could not list the kept dictations:', error);
    return [];
  }
}

/** What a folder tells without its manifest. The words that had come back are lost, and the audio is read again. */
function jobFromAudio(id: string): PendingDictationJob | undefined {
  const files = fileNamesIn(jobPath(id));
  const pieces = files.flatMap((file): StoredPiece | [] => {
    const index = PIECE_FILE.exec(file)?.[1];
    if (!index) return [];
    const samples = samplesFile(index);
    return {
      index: Number(index),
      file,
      mimeType: '',
      durationMs: sizeOf(jobPath(id, file)) / BYTES_PER_MS,
      hardCut: false,
      pcm: files.includes(samples) ? samples : undefined,
    };
  });
  const [first] = pieces;
  if (!first) return undefined;
  const savedAt = statOrNull(jobPath(id, first.file))?.mtimeMs ?? Date.now();
  return { id, savedAt, pieces, known: [], attempts: 0, whole: true, language: null };
}

/** A run that ended right after it had kept a failed recording leaves its in-flight copy too. */
function withoutCopies(jobs: PendingDictationJob[]): PendingDictationJob[] {
  const kept = new Set(jobs.flatMap(({ inflight, recording }) => (inflight ? [] : (recording ?? []))));
  return jobs.filter(({ id, inflight, recording }) => {
    const isCopy = inflight !== undefined && recording !== undefined && kept.has(recording);
    if (isCopy) removeJob(id);
    return !isCopy;
  });
}

/**
 * The jobs that wait, oldest first. A folder without a manifest is done with, and deleted. One whose manifest merely
 * cannot be read at the moment is counted as `unreadable` and left for the next time.
 */
export function listJobs(): { jobs: PendingDictationJob[]; unreadable: number } {
  const jobs: PendingDictationJob[] = [];
  let unreadable = 0;
  for (const { job } of heldInMemory.values()) jobs.push(job);
  for (const id of jobFolders().filter((folder) => !heldJobIds.has(folder) && !heldInMemory.has(folder))) {
    const reading = readJsonFile(jobPath(id, MANIFEST), isRecord);
    if (reading.state === 'unreadable') {
      log.warn(`could not read job ${id} just now — keeping it: ${reading.problem}`);
      unreadable++;
      continue;
    }
    const job = reading.state === 'ok' ? readJob(id, reading.value) : undefined;
    const kept = reading.state === 'damaged' ? jobFromAudio(id) : job;
    // This run's own copies are released, and could not be deleted then.
    if (kept && kept.inflight !== BOOT) jobs.push(kept);
    else removeJob(id);
  }
  return {
    jobs: withoutCopies(jobs).toSorted((first, second) => first.savedAt - second.savedAt),
    unreadable,
  };
}

export function pendingDictations(): number {
  const { jobs, unreadable } = listJobs();
  return jobs.length + unreadable;
}
