// The rows of finished runs, and the ledger of the time they saved, which outlives them.
import { REFUSED } from '../../../shared/agent/run-record.ts';
import { conversationOf, type FinishedRun, type RunRow } from '../../../shared/agent/run-row.ts';
import { addSaved, savedEntryOf, type SavedEntry } from '../../../shared/agent/time-saved/saved.ts';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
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

const QUESTION_OVER = {
  answered: { outcome: 'answered', outcomeLabel: 'Answered' },
  refused: REFUSED,
  stopped: { outcome: 'stopped', outcomeLabel: 'Stopped by you' },
};

/** For a run that ended with a question, once nobody waits for its answer any more. */
export function closeQuestion(runId: string, how: keyof typeof QUESTION_OVER): void {
  const isOpen = ({ id, outcome }: RunRow) => id === runId && outcome === 'asked';
  if (!listRuns().some(isOpen)) return;
  noteInAgentFile(({ runs }) => ({
    runs: runs.map((run) => (isOpen(run) ? { ...run, ...QUESTION_OVER[how] } : run)),
  }));
}

function removeRuns(which: string[] | 'all'): RunRow[] {
  if (isIncognito()) return listRuns();
  const runs = which === 'all' ? [] : listRuns().filter(({ id }) => !which.includes(id));
  if (runs.length < listRuns().length) changeAgentFile({ runs });
  deleted.emit(which);
  return runs;
}

/** Deletes the run with the rest of its conversation: the history shows them as one. Gives the way back. */
export function deleteSession(id: string): Unsubscribe | undefined {
  const before = listRuns();
  const run = before.find((each) => each.id === id);
  if (!run || isIncognito()) return undefined;
  const gone = [...before.entries()].filter(([, each]) => conversationOf(each) === conversationOf(run));
  removeRuns(gone.map(([, each]) => each.id));
  return () => {
    changeAgentFile({ runs: gone.reduce((runs, [at, each]) => runs.toSpliced(at, 0, each), listRuns()) });
    for (const [, each] of gone) recorded.emit(each);
  };
}

export function clearRuns(): RunRow[] {
  return removeRuns('all');
}
