// The pages' way to the stored runs and to the live list of work.
import { asNumber, toText } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { holdWayBack } from '../../core/store/deletions.ts';
import { readOnlyInIncognito } from '../../core/store/incognito.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';
import { TASKS_READ_ONLY } from './agent-file.ts';
import { clearRuns, deleteSession, listRuns, savedLedger } from './runs.ts';
import { startTaskStateSync, taskState } from './task-state/live.ts';

export function registerAgentStore(): void {
  handle('agent:runs', listRuns);
  handle('agent:saved', savedLedger);
  handle('sessions:list', listRuns);
  handle(
    'sessions:delete',
    readOnlyInIncognito(TASKS_READ_ONLY, (runId: unknown) => {
      const id = toText(runId);
      const putBack = deleteSession(id);
      if (putBack) holdWayBack(id, putBack);
      return listRuns();
    }),
  );
  handle('sessions:clear', readOnlyInIncognito(TASKS_READ_ONLY, clearRuns));
  handle('taskstate:list', () => taskState.list());
  handle('taskstate:since', (seq: unknown) => taskState.since(asNumber(seq)));
}

export function startTaskState(): void {
  startTaskStateSync((event) => toMainWindow('taskstate:event', event));
}
