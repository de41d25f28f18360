// The words of a recording for their page, and what a click there does to its edit. An undo takes back the whole edit as it
// was, for as long as the program runs.
import path from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isOneOf } from '../../../../shared/basics/records.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import type { RecordingWords } from '../../../../shared/video/footage/recording-words.ts';
import { BUSY_STATES } from '../../../../shared/video/project.ts';
import { toMainWindow } from '../../../core/windows/main-window.ts';
import { logger } from '../../../core/log/logger.ts';
import { cutWords, heardWords, restoreWords } from '../edits/cuts.ts';
import { playedMs } from '../edits/operation.ts';
import { exportEdit } from '../export/export-edit.ts';
import { liveOf } from '../export/live-exports.ts';
import { savedFile } from '../export/status-line.ts';
import { cacheFor, loadEdl, saveChanged } from '../store/edl-store.ts';

const log = logger('footage');

const MOST_STEPS = 50;

/** Earlier edits, the latest last. */
interface Steps {
  undo: EDL[];
  redo: EDL[];
}

const steps = new Map<string, Steps>();
const stepsOf = (id: string): Steps => steps.get(id) ?? { undo: [], redo: [] };

/** Null when there is no such edit. */
export function recordingWords(id: string): RecordingWords | null {
  const edl = loadEdl(id);
  if (!edl) return null;
  const { undo, redo } = stepsOf(id);
  const { state, message, progress = 0, error } = liveOf(id).status;
  const saved = savedFile(edl);
  // A short has only the words of its own part.
  const words = heardWords({ ...edl, cuts: [] }, cacheFor(edl)?.words ?? []);
  const heard = new Set(heardWords(edl, words));
  const lines = Map.groupBy(words, ({ seg }) => seg);
  return {
    name: edl.name,
    seconds: Math.round(playedMs(edl) / 1000),
    lines: Array.from(lines.values(), (line) =>
      line.map((word) => ({ i: word.i, w: word.w, isCut: !heard.has(word) })),
    ),
    canUndo: undo.length > 0,
    canRedo: redo.length > 0,
    ...(isOneOf(state, BUSY_STATES) && { saving: { message, progress } }),
    ...(state === 'failed' && { error }),
    ...(saved && { savedName: path.basename(saved) }),
  };
}

const tellPage = () => toMainWindow('footage:changed');

export function setWordsCut(id: string, numbers: readonly number[], isCut: boolean): boolean {
  const edl = loadEdl(id);
  const words = edl && cacheFor(edl)?.words;
  if (!words || numbers.length === 0) return false;
  saveChanged((isCut ? cutWords : restoreWords)(edl, words, numbers).edl);
  const { undo } = stepsOf(id);
  steps.set(id, { undo: [...undo, edl].slice(-MOST_STEPS), redo: [] });
  tellPage();
  return true;
}

/** Goes one step back or on, and leaves the present on the other side. */
export function stepThroughEdits(id: string, from: keyof Steps): boolean {
  const edl = loadEdl(id);
  const step = edl && stepsOf(id)[from].pop();
  if (!step) return false;
  stepsOf(id)[from === 'undo' ? 'redo' : 'undo'].push(edl);
  saveChanged(step);
  tellPage();
  return true;
}

/** Ends with the export. How it went stands among the words' facts. */
export async function saveRecording(id: string): Promise<void> {
  const edl = loadEdl(id);
  if (!edl) return;
  const exporting = exportEdit(edl, { onProgress: tellPage });
  tellPage();
  await exporting.catch((error: unknown) => log.warn(`an export failed: ${errorMessage(error)}`));
  tellPage();
}
