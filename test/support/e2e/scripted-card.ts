// The agent card's real page and window, shown desks that a test makes up.
import type { Page } from '@playwright/test';
import type { AgentRun } from '../../../src/shared/agent/run.ts';
import { scriptBridge, takeOver } from './scripted-bridge.ts';

/** From now on the page hears of no real run, and its answers to confirmations are kept in `window.answers`. */
export async function scriptCard(card: Page): Promise<void> {
  const keepAnswers =
    'window.answers = []; dorvane.agent.confirm = async (...answer) => answers.push(answer);';
  const pushes = [takeOver('agent.onDesk', 'pushDesk'), takeOver('agent.onAudio', 'pushAudio')];
  await scriptBridge(card, pushes.join('') + keepAnswers);
  await card.locator('.receipt-bar').waitFor();
}

export async function showDesk(card: Page, runs: AgentRun[]): Promise<void> {
  await card.evaluate(`pushDesk(${JSON.stringify({ runs })})`);
}
