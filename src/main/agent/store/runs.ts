// The rows of finished runs, and the ledger of the time they saved, which outlives them.
import type { FinishedRun, RunRow } from '../../../shared/agent/run-row.ts';
import { addSaved, savedEntryOf, type SavedEntry } from '../../../shared/agent/time-saved/saved.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { changeAgentFile, noteInAgentFile, readAgentFile, sessionRow } from './agent-file.ts';

const MAX_RUNS = 60;

const recorded = new Emitter<[run: FinishedRun]>();
/** Gives the whole run, steps included. */
export const onRunRecorded = recorded.on;
const deleted = new Emitter<[ids: string[] | 'all']>();
export const onRunsDeleted = deleted.on;

export function listRuns(): RunRow[] {
  return readAgentFile().runs;
}

export function savedLedger(): SavedEntry[] {
  return readAgentFile().saved;
}

export function recordRun(run: FinishedRun): void {
  if (isIncognito()) return;
  const row = sessionRow(run);
  noteInAgentFile(({ runs, saved }) => ({
    runs: [row, ...runs].slice(0, MAX_RUNS),
    saved: addSaved(saved, savedEntryOf(row), Date.now()),
  }));
  recorded.emit(run);
}

const QUESTION_OVER = { answered: 'Answered', stopped: 'Stopped by you' };

/** For a run that ended with a question, once nobody waits for its answer any more. */
export function closeQuestion(runId: string, how: keyof typeof QUESTION_OVER): void {
  const isOpen = ({ id, outcome }: RunRow) => id === runId && outcome === 'asked';
  if (!listRuns().some(isOpen)) return;
  const closed = { outcome: how, outcomeLabel: QUESTION_OVER[how] };
  noteInAgentFile(({ runs }) => ({ runs: runs.map((run) => (isOpen(run) ? { ...run, ...closed } : run)) }));
}

function removeRuns(which: string[] | 'all'): RunRow[] {
  if (isIncognito()) return listRuns();
  const runs = which === 'all' ? [] : listRuns().filter(({ id }) => !which.includes(id));
  if (runs.length < listRuns().length) changeAgentFile({ runs });
  deleted.emit(which);
  return runs;
}

export function deleteRun(id: string): RunRow[] {
  return removeRuns([id]);
}

/** After its deletion. The index is where it stood. */
export function restoreRun(run: RunRow, index: number): void {
  changeAgentFile({ runs: listRuns().toSpliced(index, 0, run) });
  recorded.emit(run);
}

export function clearRuns(): RunRow[] {
  return removeRuns('all');
}
