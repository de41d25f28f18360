// What the person says to a run while it works.
import { said } from '../../../../shared/language/said.ts';
import { logger } from '../../../core/log/logger.ts';
import { pause } from '../../tools/pause.ts';
import { publish } from '../channels.ts';
import type { RunSession } from '../session.ts';

const log = logger('agent');

const LISTEN_HOLD_MS = 30_000;
const LISTEN_LAND_MS = 5000;
const HOLD_POLL_MS = 200;
const LAND_POLL_MS = 150;

/** Holds the run while the person is talking to the agent, and says whether they have said something. */
export async function heardUser(run: RunSession): Promise<boolean> {
  const { task } = run;
  async function waitWhile(holds: () => boolean, limitMs: number, pollMs: number): Promise<void> {
    const deadline = Date.now() + limitMs;
    while (holds() && Date.now() < deadline && !task.signal.aborted) await pause(pollMs, task.signal);
  }
  if (task.userSpeaking()) {
    log.info('the user is talking — holding the next step until they finish');
    const { status } = run.view;
    publish(run, { status: said('Listening to you') });
    await waitWhile(() => task.userSpeaking(), LISTEN_HOLD_MS, HOLD_POLL_MS);
    const isToCome = () => task.wordsToCome() && task.messagesWaiting().length === 0;
    await waitWhile(isToCome, LISTEN_LAND_MS, LAND_POLL_MS);
    publish(run, { status });
  }
  return task.messagesWaiting().length > 0;
}
