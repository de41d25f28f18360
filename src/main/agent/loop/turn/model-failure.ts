// What a run does when the model client has given up on a call: wait, try once more, go on blind, or stop.
import type { AskAgentReply } from '../../../../shared/agent/model-call.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { backOff, MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { providersSaved } from '../../../core/account/local-api/providers-now.ts';
import { awakeMs } from '../../../core/machine/awake.ts';
import {
  ASKING_AGAIN_STATUS,
  isOffline,
  OFFLINE_STATUS,
  OUTAGE_STATUS,
  plainModelFailure,
  whyAway,
  WITHOUT_EYES,
} from '../../model/failures.ts';
import { pause } from '../../tools/pause.ts';
import { publish, sendBack } from '../channels.ts';
import { stopped } from '../finish/stop-report.ts';
import { CANCELLED, type Flow, NEXT_TURN } from '../flow.ts';
import { allowance, type RunSession } from '../session.ts';

const log = logger('agent');

/** Ten minutes in all: long enough for a router or a service that starts again. A test waits less often. */
export const OUTAGE = { waits: 23, firstMs: 2 * SECOND_MS, longestMs: 30 * SECOND_MS };
/** A plan that is used up until tomorrow is no outage to wait for. */
const LONGEST_PAUSE_MS = 10 * MINUTE_MS;
const REFUSAL_WAIT_MS = 1000;
/** A 402 asks for credit, a 424 for a provider, a 426 for an update, and a 429 was retried already. */
const REQUEST_REFUSED = / returned (?!402|424|426|429)4\d\d\b/;

const WORK_BLIND =
  'Do not guess what is on the screen, and do not aim a pointer at a coordinate you have reasoned out — a guessed coordinate is a real click on a real machine. ' +
  'Use the tools that report state as text (page.state, page.read, screen.state, files.*), or, if the task genuinely cannot be done without looking, say so plainly and stop. ' +
  'Working blind and saying so is worth more than a confident wrong answer.';

function goOnBlind(run: RunSession, error = ''): typeof NEXT_TURN {
  if (allowance(run, 'visionLost')) {
    log.info(`vision lost — ${error}`);
    run.task.speak(said('I have lost the model that can see the screen, so I am working from text only.'));
  }
  publish(run, { status: WITHOUT_EYES });
  const removed = sum(run.turns.map(({ images = [] }) => images.length));
  for (const turn of run.turns) delete turn.images;
  run.thinking.signals.declined = true;
  const why = error || 'No model that can look at a screenshot is available.';
  return sendBack(
    run,
    `YOU CANNOT SEE. ${why} ${counted(removed, 'screenshot was', 'screenshots were')} removed from this conversation.\n\n${WORK_BLIND}`,
  );
}

/** How long to wait before the turn is tried again; null when it is not. */
function retryDelay(run: RunSession, { error = '', outage, retryAfterMs }: AskAgentReply): number | null {
  if (outage) {
    const askedForMs = retryAfterMs ?? 0;
    if (run.model.outageWaits >= OUTAGE.waits || askedForMs > LONGEST_PAUSE_MS) return null;
    const waits = ++run.model.outageWaits;
    const offline = isOffline(error);
    publish(run, { status: offline ? OFFLINE_STATUS : OUTAGE_STATUS });
    const what = offline ? 'the internet connection dropped' : 'the model is away';
    log.info(`${what} — waiting (${waits} of ${OUTAGE.waits})`);
    return Math.max(askedForMs, backOff(waits - 1, OUTAGE.firstMs, OUTAGE.longestMs));
  }
  if (REQUEST_REFUSED.test(error) && allowance(run, 'refusalRetry')) {
    log.info(`the model's service refused a request — asking once more`);
    return REFUSAL_WAIT_MS;
  }
  return null;
}

/** Ends early when the user sets another model: it need not be waited for. */
async function waitForModel(run: RunSession, delayMs: number): Promise<void> {
  const isSetAnew = new AbortController();
  const unsubscribe = providersSaved.on(() => isSetAnew.abort());
  const waitedFrom = awakeMs();
  await pause(delayMs, AbortSignal.any([run.task.signal, isSetAnew.signal]));
  unsubscribe();
  run.waitedMs += awakeMs() - waitedFrom;
  if (isSetAnew.signal.aborted) publish(run, { status: ASKING_AGAIN_STATUS });
}

export async function recoverFromFailure(run: RunSession, reply: AskAgentReply): Promise<NonNullable<Flow>> {
  if (reply.visionUnavailable) return goOnBlind(run, reply.error);
  if (reply.cancelled) return CANCELLED;
  const delay = retryDelay(run, reply);
  if (delay === null) {
    run.model.away = whyAway(reply);
    // Other words would not mend a provider.
    return stopped(run, plainModelFailure(reply), { invitesAdvice: !reply.providerProblem });
  }
  await waitForModel(run, delay);
  return NEXT_TURN;
}
