// Measures the user's sound folders in the background, one after the other.
import path from 'node:path';
import { errorMessage, type OkResult } from '../../../../shared/basics/errors.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { refuse } from '../../../core/files/guard.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { addRoot, listRoots, removeRoot } from '../library/library.ts';
import { scanRoot } from '../library/scan.ts';
import { closeMeasuringWindows } from '../measuring/windows.ts';
import { stopAtQuit } from './at-quit.ts';
import { measureFile } from '../measuring/measure-file.ts';

const log = logger('sound');

const REPORT_EVERY_MS = 15 * SECOND_MS;

interface RunningScan {
  folder: string;
  stop: AbortController;
  ended: Promise<void>;
}

let running: RunningScan | undefined;
let queue: string[] = [];

async function scan(folder: string, signal: AbortSignal): Promise<void> {
  const named = inQuotes(folder);
  let reportedAt = -Infinity;
  const onProgress = (done: number, total: number) => {
    if (Date.now() - reportedAt < REPORT_EVERY_MS) return;
    reportedAt = Date.now();
    log.info(`measuring ${named}: ${done}/${total}`);
  };
  try {
    const measure = (file: string) => measureFile(file, signal);
    const { added, updated, removed, failed } = await scanRoot(folder, { measure, signal, onProgress });
    log.info(`measured ${named}: ${added} new, ${updated} changed, ${removed} gone, ${failed} unreadable`);
  } catch (error) {
    log.warn(`scan of ${named} stopped: ${errorMessage(error)}`);
  }
}

function startNext(): void {
  const folder = running ? undefined : queue.shift();
  if (folder === undefined) return;
  stopAtQuit(stopScan);
  const stop = new AbortController();
  const ended = scan(folder, stop.signal).then(() => {
    running = undefined;
    startNext();
  });
  running = { folder, stop, ended };
}

/** One that waits or runs already is not asked for again. */
function scanFolder(folder: string): void {
  if (running?.folder === folder || queue.includes(folder)) return;
  queue.push(folder);
  startNext();
}

/** Resolves when what was found is saved. */
export async function stopScan(): Promise<void> {
  queue = [];
  running?.stop.abort();
  closeMeasuringWindows();
  await running?.ended;
}

export async function rescanAll(): Promise<void> {
  for (const { path: folder } of await listRoots()) scanFolder(folder);
}

export async function addFolder(given: string): Promise<OkResult & { message: string }> {
  const folder = resolvePath(given);
  const refusal = refuse(folder);
  if (refusal) return { ok: false, message: refusal };
  const facts = statOrNull(folder);
  if (!facts) return { ok: false, message: 'That folder does not exist.' };
  if (!facts.isDirectory()) return { ok: false, message: 'That is not a folder.' };
  await addRoot(folder);
  scanFolder(folder);
  return { ok: true, message: `Added ${given}; measuring its sounds in the background.` };
}

export async function removeFolder(given: string): Promise<void> {
  const folder = resolvePath(given);
  const isIt = (other: string) => path.resolve(other).toLowerCase() === folder.toLowerCase();
  queue = queue.filter((waiting) => !isIt(waiting));
  if (running && isIt(running.folder)) {
    running.stop.abort();
    await running.ended;
  }
  await removeRoot(folder);
}
