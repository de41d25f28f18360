// The running program's one hub, and the sealed snapshot that shows after a restart what ran.
import type { TaskStateEvent } from '../../../../shared/agent/tasks/task-state.ts';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { parseJson } from '../../../../shared/basics/records.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';
import { createTaskStateHub, type TaskSnapshot } from './hub.ts';

export const TASK_STATE_FILE = 'task-state.sealed';
const WRITE_DELAY_MS = 1000;

const snapshotPath = () => dataPath('agent-runs', TASK_STATE_FILE);

/** Those that met incognito. The snapshot leaves them out. */
const privateTasks = new Set<string>();

let pending: TaskSnapshot | undefined;
/** Undefined until the stored snapshot has been read: writing before that would lose it. */
let syncedFile: string | undefined;

function writePending(): void {
  bestEffort(restoreOnce);
  if (pending && syncedFile) {
    const tasks = pending.tasks.filter(({ id }) => !privateTasks.has(id));
    writeSealedFile(syncedFile, JSON.stringify({ ...pending, tasks }));
  }
  pending = undefined;
}

function persistSoon(snapshot: TaskSnapshot): void {
  if (!pending) setTimeout(writePending, WRITE_DELAY_MS).unref();
  pending = snapshot;
}

export const taskState = createTaskStateHub({ persist: persistSoon });
taskState.subscribe(({ id }) => {
  if (isIncognito()) privateTasks.add(id);
});

function restoreOnce(): void {
  const file = snapshotPath();
  if (syncedFile === file) return;
  syncedFile = undefined;
  taskState.restore(parseJson(readSealedText(file) ?? ''));
  syncedFile = file;
  pending &&= taskState.snapshot();
}

export function startTaskStateSync(listener?: (event: TaskStateEvent) => void): Unsubscribe {
  // What cannot be read now is read before the next snapshot is written.
  bestEffort(restoreOnce);
  return listener ? taskState.subscribe(listener) : () => {};
}
