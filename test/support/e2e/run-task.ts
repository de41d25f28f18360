// A run of the agent, started from a page of the program.
import type { Page } from '@playwright/test';
import { until } from './processes.ts';

/** The ids of the runs with these words that have ended. One of incognito is on no list afterwards, only on the desk. */
const endedWith = (task: string) => `dorvane.incognito.get().then(async (isPrivate) => {
  const runs = isPrivate ? (await dorvane.agent.desk()).runs : await dorvane.agent.runs();
  const ended = runs.filter(({ task, phase = 'done' }) => task === ${JSON.stringify(task)} && phase === 'done');
  return ended.map(({ id }) => id);
})`;

const idOfCard = 'dorvane.agent.desk().then(({ runs }) => runs.find(({ confirm }) => confirm)?.confirm.id)';

/** Says yes to whatever the run asks on a card, and resolves when the model has ended it. */
export async function runTask(page: Page, task: string, timeoutMs?: number): Promise<void> {
  const endedRuns = () => page.evaluate<string[]>(endedWith(task));
  // An earlier run may have had the same words.
  const earlier = await endedRuns();
  await page.evaluate(`dorvane.agent.start(${JSON.stringify(task)}, 'all')`);
  const hasEnded = async () => {
    const card = await page.evaluate<string | undefined>(idOfCard);
    if (card) await page.evaluate(`dorvane.agent.confirm(${JSON.stringify(card)}, true)`);
    return (await endedRuns()).some((id) => !earlier.includes(id));
  };
  await until('the run to end', hasEnded, timeoutMs);
}
