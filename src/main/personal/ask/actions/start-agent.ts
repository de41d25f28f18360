// Hands an answer to the agent. An answer may quote anybody's mail, so its words are not the user's: they start a run at
// once, without being read as a command, a routine or leave to go ahead unasked.
import { securityLevel } from '../../../../shared/agent/safety/approval-levels.ts';
import { startRun } from '../../../agent/runs/start/start-run.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';

/** True once the run has started; false when it could not. */
export function startAgentWith(task: string): Promise<boolean> {
  const standing = securityLevel(getSettings());
  const { promise, resolve } = Promise.withResolvers<boolean>();
  // The user is told that whatever it would send is shown first.
  const approval = standing === 'money' ? 'sends' : standing;
  startRun(task, { approval, wordsGrantNothing: true }, { trigger: 'typed', onStarted: () => resolve(true) })
    .catch((error: unknown) => logger('ask').error('the run for an answer broke:', error))
    .finally(() => resolve(false));
  return promise;
}
