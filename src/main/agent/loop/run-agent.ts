// One run, from its first status to its record: set up, take turns until something ends it, finish.
import type { RunRecord } from '../../../shared/agent/run-record.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { logger } from '../../core/log/logger.ts';
import { privacyScoped } from '../../core/store/incognito.ts';
import { restoreAllChrome } from '../../shell/panels/floating/mouse.ts';
import { finish } from './finish/finish.ts';
import { noteLeftBehind } from './finish/left-behind.ts';
import { keepRemarks } from './keeping.ts';
import { newSession } from './new-session.ts';
import type { RunSession } from './session.ts';
import { setUp } from './set-up/set-up.ts';
import { releaseSteps } from './slots.ts';
import type { AgentTask } from './task.ts';
import { takeTurns } from './turn/take-turns.ts';

const log = logger('agent');

/** Resolves on every ordinary ending, Stop included. It throws only on a fault, and then keeps its checkpoint. */
export const runAgent = privacyScoped(async (settings: Settings, task: AgentTask): Promise<RunRecord> => {
  const run = newSession(settings, task);
  keepRemarks(run);
  try {
    return finish(run, (await setUp(run)) ?? (await takeTurns(run)));
  } catch (error) {
    noteLeftBehind(run);
    throw error;
  } finally {
    letGo(run);
  }
});

function letGo(run: RunSession): void {
  for (const release of [...releaseSteps.filled(), restoreAllChrome, ...run.cleanUps]) {
    void Promise.try(() => release(run)).catch((error: unknown) =>
      log.warn('could not let go of what the run held:', error),
    );
  }
}
