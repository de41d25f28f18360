// How long the release waits for pieces. The budgets are for a network: what this computer is reading will arrive.
import { within } from '../../../../shared/basics/time.ts';
import { localWorking } from '../../transcription/offline/recogniser.ts';

const LOOK_AGAIN_MS = 250;

/** Null when the budget is used up, and the offline recogniser has nothing left to do. */
export async function withinBudget<T>(budgetMs: number, work: Promise<T>): Promise<T | null> {
  let answer = await within(budgetMs, work, null);
  while (answer === null && localWorking()) answer = await within(LOOK_AGAIN_MS, work, null);
  return answer;
}
