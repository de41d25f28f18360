// Everything that a run does before its first turn with the model.
import { said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { logger } from '../../../core/log/logger.ts';
import { criteriaFor } from '../../reasoning/goal/criteria.ts';
import { addCriterion } from '../../reasoning/goal/goal.ts';
import { publish } from '../channels.ts';
import type { Ending } from '../flow.ts';
import { agentSystemPrompt } from '../prompt/system-prompt.ts';
import type { RunSession } from '../session.ts';
import { briefingSteps, earlySetUp } from '../slots.ts';
import type { GivenCriterion } from '../task.ts';
import { resolveWithoutModel } from './local-plan.ts';
import { openConversation } from './opening.ts';
import { planAhead } from './planning.ts';
import { probe, surveySurfaces } from './probing.ts';

const log = logger('agent');

/** An ending when the run needs no turn at all: nothing can be controlled, or the machine knew the answer itself. */
export async function setUp(run: RunSession): Promise<Ending | null> {
  run.model.systemPrompt = agentSystemPrompt();
  for (const step of earlySetUp.filled()) await step(run);
  publish(run, { phase: 'preparing', status: said('Getting ready') });

  await probe(run);
  const obstacle = surveySurfaces(run);
  if (obstacle) return obstacle;

  for (const step of briefingSteps.filled()) await step(run);
  await planAhead(run);
  openConversation(run);
  logScopes(run);

  const ending = await resolveWithoutModel(run);
  if (!ending) setConditions(run);
  return ending;
}

function logScopes({ task }: RunSession): void {
  if (!task.scopes) return;
  const { folders, apps, files, browser } = task.scopes.scopes;
  log.info(
    `this run keeps to a named agent's limits — ${folders.length} folder(s), apps: ${apps.join(', ') || 'none'}, files: ${files}, browser: ${browser}`,
  );
}

function setConditions(run: RunSession): void {
  const { criteria, task } = run.task;
  const given: readonly GivenCriterion[] =
    criteria ?? criteriaFor(task).map((criterion) => ({ ...criterion, origin: 'request' }));
  for (const { origin, ...criterion } of given) {
    addCriterion(run.goal, { ...criterion, origin: origin === 'request' ? origin : 'model' });
  }
  const texts = run.goal.criteria.map(({ text }) => text);
  if (texts.length === 0) return;
  log.info(
    `this run has ${counted(texts.length, 'completion condition')} from what was asked: ${texts.join('; ')}`,
  );
}
