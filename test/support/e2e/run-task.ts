// A run of the agent, started from a page of the program.
import type { Page } from '@playwright/test';
import { until } from './processes.ts';

const idOfCard = 'dorvane.agent.desk().then(({ runs }) => runs.find(({ confirm }) => confirm)?.confirm.id)';

/** Says yes to whatever the run asks on a card, and resolves when the model has ended it. */
export async function runTask(page: Page, task: string, timeoutMs?: number): Promise<void> {
  await page.evaluate(`dorvane.agent.start(${JSON.stringify(task)}, 'all')`);
  const hasEnded = async () => {
    const card = await page.evaluate<string | undefined>(idOfCard);
    if (card) await page.evaluate(`dorvane.agent.confirm(${JSON.stringify(card)}, true)`);
    return page.evaluate<boolean>(
      `dorvane.agent.runs().then((runs) => runs.some(({ task }) => task === ${JSON.stringify(task)}))`,
    );
  };
  await until('the run to end', hasEnded, timeoutMs);
}
