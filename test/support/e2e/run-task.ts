// A run of the agent, started from a page of the program.
import type { Page } from '@playwright/test';
import { until } from './processes.ts';

/** Resolves when the model has ended it. */
export async function runTask(page: Page, task: string): Promise<void> {
  await page.evaluate(`dorvane.agent.start(${JSON.stringify(task)}, 'all')`);
  await until('the run to end', () =>
    page.evaluate(
      `dorvane.agent.runs().then((runs) => runs.some(({ task }) => task === ${JSON.stringify(task)}))`,
    ),
  );
}
