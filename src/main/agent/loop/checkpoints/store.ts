// One sealed file for each run that has not finished, so that what is on disk is exactly what can be resumed.
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { AgentTurn } from '../../../../shared/agent/action.ts';
import type { RunStep, TodoItem } from '../../../../shared/agent/run.ts';
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { placeholderMark, withMarkRenewed } from '../../../core/routes/server-prompts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { canSealFiles, readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';
import { fileNamesIn, removeQuietly } from '../../../core/store/upkeep.ts';
import { dateIsSure } from '../../../core/store/sure-date.ts';
import type { RunGoal } from '../../reasoning/goal/goal.ts';
import type { HistoryRecord } from '../../reasoning/history/records.ts';

const log = logger('agent');

const CHECKPOINT_MAX_AGE_MS = 7 * DAY_MS;
const MAX_TURNS_KEPT = 120;
const PLAIN_ENDING = '.json';
const SCREENSHOT_NOTE = '[A screenshot was not saved; look again if you need it.]';
/** The task-state hub keeps its snapshot in the same folder. */
const CHECKPOINT_STEM = /^(?!task-state$)[\w-]+$/;

/** With what the run was held to: resumed, it is allowed no more. */
export interface RunCheckpoint extends RunBounds {
  id: string;
  task: string;
  taskId: string | null;
  startedAt: number;
  updatedAt: number;
  unattended: boolean;
  turns: AgentTurn[];
  todo: TodoItem[];
  steps: RunStep[];
  notes: string[];
  /** What the person said to it, and of that what its model has not been told yet. */
  heard?: string[];
  waiting?: readonly string[];
  /** What it was told of the user. Absent from the checkpoints of older versions. */
  memory?: string;
  dollars: number;
  workingMs: number;
  /** Absent, like `history`, from the checkpoints of older versions. */
  goal?: RunGoal;
  history?: HistoryRecord[];
}

export interface CheckpointCodec {
  ending: string;
  /** False while no file can be read or written, which says nothing against the files. */
  available(): boolean;
  write(file: string, text: string): boolean;
  /** Throws while the file cannot be read. */
  read(file: string): string | null;
}

/** Nothing here throws. While incognito is on nothing is written or removed. */
export interface CheckpointStore {
  save(checkpoint: RunCheckpoint): void;
  clear(id: string): void;
  /** Newest first. Removes the checkpoints that are expired or damaged. */
  list(now?: number): RunCheckpoint[];
}

export const sealedCheckpoints: CheckpointCodec = {
  ending: '.sealed',
  available: canSealFiles,
  write: writeSealedFile,
  read: readSealedText,
};

/** A run's id as the stem of a file name. */
export function fileIdOf(runId: string): string {
  return runId.replace(/[^\w-]/g, '');
}

function forDisk(checkpoint: RunCheckpoint): RunCheckpoint & { placeholderMark: string } {
  const turns = checkpoint.turns
    .slice(-MAX_TURNS_KEPT)
    .map((turn) =>
      turn.images?.length ? { role: turn.role, text: `${turn.text}\n\n${SCREENSHOT_NOTE}` } : turn,
    );
  return { ...checkpoint, turns, placeholderMark };
}

export function checkpointExpired({ updatedAt }: RunCheckpoint, now: number): boolean {
  return now - updatedAt > CHECKPOINT_MAX_AGE_MS && dateIsSure();
}

function isCheckpoint(value: unknown): value is RunCheckpoint {
  const { id, task, turns } = asRecord(value);
  return asString(id) !== '' && typeof task === 'string' && Array.isArray(turns);
}

function readCheckpoint(text: string | null): RunCheckpoint | null {
  const { placeholderMark: mark } = asRecord(parseJson(text ?? ''));
  const stored = parseJson(withMarkRenewed(text ?? '', mark));
  if (!isCheckpoint(stored)) return null;
  const listed = <Item>(items: Item[] | undefined) => (Array.isArray(items) ? items : []);
  return { ...stored, todo: listed(stored.todo), steps: listed(stored.steps), notes: listed(stored.notes) };
}

export function createCheckpointStore(folder: string, codec = sealedCheckpoints): CheckpointStore {
  const stems = (ending: string) =>
    fileNamesIn(folder)
      .filter((name) => name.endsWith(ending))
      .map((name) => name.slice(0, -ending.length))
      .filter((stem) => CHECKPOINT_STEM.test(stem));

  function discard(name: string): void {
    if (!isIncognito()) removeQuietly(join(folder, name));
  }

  /** Older versions kept checkpoints as plain text. */
  function convertPlainFiles(): void {
    if (codec.ending === PLAIN_ENDING || isIncognito()) return;
    for (const stem of stems(PLAIN_ENDING)) {
      try {
        const text = readFileSync(join(folder, stem + PLAIN_ENDING), 'utf8');
        if (codec.write(join(folder, stem + codec.ending), text)) discard(stem + PLAIN_ENDING);
      } catch (error) {
        log.warn(`could not checkpoint ${stem}: ${errorMessage(error)}`);
      }
    }
  }

  return {
    save(checkpoint) {
      if (isIncognito()) return;
      try {
        codec.write(
          join(folder, fileIdOf(checkpoint.id) + codec.ending),
          JSON.stringify(forDisk(checkpoint)),
        );
      } catch (error) {
        log.warn(`could not checkpoint ${checkpoint.id}: ${errorMessage(error)}`);
      }
    },
    clear(id) {
      for (const ending of [codec.ending, PLAIN_ENDING]) discard(fileIdOf(id) + ending);
    },
    list(now = Date.now()) {
      convertPlainFiles();
      if (!codec.available()) return [];
      const live: RunCheckpoint[] = [];
      for (const stem of stems(codec.ending)) {
        const stored = orElse(() => ({ text: codec.read(join(folder, stem + codec.ending)) }), null);
        // One that cannot be read now is for the next start.
        if (!stored) continue;
        const checkpoint = readCheckpoint(stored.text);
        if (checkpoint && !checkpointExpired(checkpoint, now)) live.push(checkpoint);
        else discard(stem + codec.ending);
      }
      return live.sort((first, second) => second.updatedAt - first.updatedAt);
    },
  };
}
