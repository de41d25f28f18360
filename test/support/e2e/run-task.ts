// A run of the agent, started from a page of the program.
import type { Page } from '@playwright/test';
import { until } from './processes.ts';

/** A run of incognito is on no list afterwards, only on the desk. */
const isOver = (task: string) => `dorvane.incognito.get().then(async (isPrivate) => {
  const runs = isPrivate ? (await dorvane.agent.desk()).runs : await dorvane.agent.runs();
  return runs.some(({ task, phase = 'done' }) => task === ${JSON.stringify(task)} && phase === 'done');
})`;

const idOfCard = 'dorvane.agent.desk().then(({ runs }) => runs.find(({ confirm }) => confirm)?.confirm.id)';

/** Says yes to whatever the run asks on a card, and resolves when the model has ended it. */
export async function runTask(page: Page, task: string, timeoutMs?: number): Promise<void> {
  await page.evaluate(`dorvane.agent.start(${JSON.stringify(task)}, 'all')`);
  const hasEnded = async () => {
    const card = await page.evaluate<string | undefined>(idOfCard);
    if (card) await page.evaluate(`dorvane.agent.confirm(${JSON.stringify(card)}, true)`);
    return page.evaluate<boolean>(isOver(task));
  };
  await until('the run to end', hasEnded, timeoutMs);
}
