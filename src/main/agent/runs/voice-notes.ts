// The recording of a spoken request, kept with its run so that the person can hear again what they said.
import { mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { extname } from 'node:path';
import type { VoiceNote } from '../../../shared/agent/run-record.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { OWNER_ONLY } from '../../core/store/atomic-file.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { fileNamesIn, removeQuietly } from '../../core/store/upkeep.ts';
import { fileIdOf } from '../loop/checkpoints/store.ts';

const log = logger('voice-notes');

const RECORDINGS_KEPT = 60;
const FILING_WINDOW_MS = 2 * MINUTE_MS;
const FILE_ID_CHARS = 80;
const MATCHED_TASK_CHARS = 200;
const PENDING = 'pending-';

const FORMATS = [
  { ending: '.ogg', mime: 'audio/ogg', names: /ogg/i },
  { ending: '.wav', mime: 'audio/wav', names: /wav/i },
  { ending: '.m4a', mime: 'audio/mp4', names: /mp4|m4a|aac/i },
];
const WEBM = { ending: '.webm', mime: 'audio/webm' };

let pending: { text: string; file: string; at: number } | null = null;

const notesPath = (...names: string[]) => dataPath('voice-notes', ...names);
const stemOfRun = (runId: string) => fileIdOf(runId).slice(0, FILE_ID_CHARS);

/** Keeps the recording until a run with these words claims it. */
export function noteVoice(text: string, audio: Uint8Array, mimeType: string): void {
  if (isIncognito() || audio.length === 0 || !text.trim()) return;
  const { ending } = FORMATS.find(({ names }) => names.test(mimeType)) ?? WEBM;
  const name = `${PENDING}${Date.now()}${ending}`;
  try {
    mkdirSync(notesPath(), { recursive: true });
    writeFileSync(notesPath(name), audio, { mode: OWNER_ONLY });
    pending = { text: text.trim().toLowerCase(), file: notesPath(name), at: Date.now() };
  } catch (error) {
    return log.warn(`could not keep the recording: ${errorMessage(error)}`);
  }
  // Those of earlier launches too, which nothing else would ever remove.
  for (const other of fileNamesIn(notesPath())) {
    if (other.startsWith(PENDING) && other !== name) removeQuietly(notesPath(other));
  }
}

function prune(): void {
  const filed = fileNamesIn(notesPath())
    .filter((name) => !name.startsWith(PENDING))
    .map((name) => ({ name, at: statSync(notesPath(name)).mtimeMs }))
    .sort((first, second) => second.at - first.at);
  for (const { name } of filed.slice(RECORDINGS_KEPT)) removeQuietly(notesPath(name));
}

export function linkVoice(runId: string, task: string): void {
  if (!pending || Date.now() - pending.at > FILING_WINDOW_MS) return;
  const { text, file } = pending;
  const words = task.trim().toLowerCase();
  if (!words.includes(text) && !text.includes(words.slice(0, MATCHED_TASK_CHARS))) return;
  pending = null;
  try {
    renameSync(file, notesPath(stemOfRun(runId) + extname(file)));
    prune();
  } catch (error) {
    log.warn(`could not file the recording with its run: ${errorMessage(error)}`);
  }
}

export function voiceNote(runId: string): VoiceNote | null {
  const stem = stemOfRun(runId);
  const name = stem && fileNamesIn(notesPath()).find((other) => other.startsWith(`${stem}.`));
  if (!name) return null;
  const { mime } = FORMATS.find(({ ending }) => ending === extname(name)) ?? WEBM;
  try {
    return { mime, data: readFileSync(notesPath(name), 'base64') };
  } catch {
    return null;
  }
}
