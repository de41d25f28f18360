// What the runs ask of long tasks: which ledger a new run carries on, and how a part of one is started.
import type { LongTask } from '../../../shared/agent/tasks/long-task.ts';
import { orElse } from '../../../shared/basics/attempt.ts';
import { logger } from '../../core/log/logger.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { readSealedText, replaceSealedFile } from '../../core/store/sealed.ts';
import { shortId } from '../../agent/loop/channels.ts';
import type { LongSetup } from '../../agent/loop/long-run.ts';
import { runContextName } from '../../agent/memory/service/lives.ts';
import { cancelRun } from '../../agent/runs/desk/confirmations.ts';
import type { JobRunHooks } from '../../agent/runs/request.ts';
import { startRun } from '../../agent/runs/start/start-run.ts';
import { taskState } from '../../agent/store/task-state/live.ts';
import { patchFromLong } from '../../agent/store/task-state/patches.ts';
import type { LongProgress } from './ledger/progress.ts';
import { longRunFor, startLongRun } from './long-run.ts';
import { matchLongTask } from './match.ts';
import { LONG_TODO_STEPS } from './sizing.ts';
import { createLongTaskStore, type LongTaskStore } from './store.ts';
import { mergeSubJobs, type SubJob, type SubJobParent, type SubJobResult } from './sub-jobs.ts';

const log = logger('agent');

interface RunFacts {
  resumeId: string | null;
  job: JobRunHooks | null;
  followUp: boolean;
}

export function longTaskStore(): LongTaskStore {
  return createLongTaskStore(dataPath('tasks'), {
    write: (file, text) => orElse(() => replaceSealedFile(file, text), false),
    read: readSealedText,
  });
}

function storedLedgerFor(
  store: LongTaskStore,
  task: string,
  { resumeId, followUp }: RunFacts,
): LongTask | null {
  // A run that had itself carried a ledger on is among that ledger's runs, and has none under its own id.
  const resumed =
    resumeId && (store.load(resumeId) ?? store.list().find(({ runs }) => runs.includes(resumeId)));
  if (resumed) return resumed;
  return followUp ? null : matchLongTask(task, store.carryable());
}

/** Sub-jobs that the end of the program cut off do not resume, but what they had done must not be done again. */
function settleAbandonedSubJobs(store: LongTaskStore, ledger: LongTask): void {
  if (ledger.runs.some((runId) => longRunFor(runId))) return;
  const abandoned = ledger.children.filter(({ status }) => status === 'active');
  const results = abandoned.map(({ id }) => ({ id, ledger: store.load(id) }));
  // At the ledger's own last moment, so that the run is still told how long ago that was.
  mergeSubJobs(ledger, results, ledger.updatedAt);
}

/** Null for the run of a background job, which keeps its own place. */
export function longSetupFor(runId: string, task: string, facts: RunFacts): LongSetup | null {
  if (facts.job && !facts.job.long) return null;
  const store = longTaskStore();
  const carried = facts.job?.long ?? storedLedgerFor(store, task, facts);
  if (carried) {
    log.info(`continuing long job ${shortId(carried.id)} (${carried.items.length} items)`);
    settleAbandonedSubJobs(store, carried);
  }

  const lifeNow = () => runContextName(runId);
  function onChange(ledger: LongTask, progress: LongProgress): void {
    ledger.life ??= lifeNow();
    taskState.upsert(patchFromLong(runId, { ...ledger, life: ledger.life ?? undefined }, progress));
  }
  return {
    carried: carried !== null,
    shouldGoLong: (todoSteps) => carried !== null || todoSteps >= LONG_TODO_STEPS,
    startLongRun: (source) => startLongRun(source, { store, carried, life: lifeNow(), onChange }),
  };
}

export function interruptLong(runId: string): void {
  longRunFor(runId)?.interrupt();
}

/** A quiet run of its own. It is held to all that its parent is held to, and stops with it. */
export async function startSubJob(
  { ledger, part }: SubJob,
  { task, bounds, signal }: SubJobParent,
): Promise<SubJobResult> {
  const { id } = ledger;
  const cancel = () => cancelRun(id);
  signal.addEventListener('abort', cancel, { once: true });
  try {
    const job: JobRunHooks = {
      id,
      label: part.title,
      about: part.instruction || part.title,
      quiet: true,
      sentence: task,
      isPartOfMore: true,
      long: ledger,
      onFinished() {},
    };
    const record = await startRun(ledger.task, bounds, { job });
    // The run has worked on this very record, which holds its results also where nothing may be written.
    if (record || ledger.turnsUsed > 0) return { id, ledger, answer: record?.result };
    return { id, ledger: null, error: 'the part could not start' };
  } finally {
    signal.removeEventListener('abort', cancel);
  }
}
