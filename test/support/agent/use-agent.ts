// Real runs in a unit test: the registry, the loop and the model client, with the scripted provider as the model.
// Register the tools that the run needs with `withTools` before it starts.
import { afterEach, beforeEach, vi } from 'vitest';
import { detectAndSanitizeSecrets } from '../../../src/main/abilities/credentials/secrets/detector.ts';
import { answerConfirm, cancelRun } from '../../../src/main/agent/runs/desk/confirmations.ts';
import { agentDesk, dismissAgent, isAgentRunning } from '../../../src/main/agent/runs/desk/desk.ts';
import { forgetFollowUp } from '../../../src/main/agent/runs/desk/follow-up.ts';
import { registerAgentRuns } from '../../../src/main/agent/runs/register.ts';
import type { RunRequest } from '../../../src/main/agent/runs/request.ts';
import { secretMask } from '../../../src/main/agent/runs/slots.ts';
import { startRun } from '../../../src/main/agent/runs/start/start-run.ts';
import { registerTools } from '../../../src/main/agent/tools/registry.ts';
import { pointerLink } from '../../../src/main/agent/tools/surfaces/desktop-links.ts';
import { setSettings } from '../../../src/main/core/store/settings.ts';
import type { ConfirmCard } from '../../../src/shared/agent/confirm-card.ts';
import type { RunRecord } from '../../../src/shared/agent/run-record.ts';
import type { AgentRun } from '../../../src/shared/agent/run.ts';
import type { Unsubscribe } from '../../../src/shared/basics/emitter.ts';
import type { TestApi } from '../local-api/install.ts';
import { useLocalApi } from '../local-api/use-local-api.ts';
import { answerSideCalls, SCRIPTED_RUN_SETTINGS } from './replies.ts';

export const PATIENCE = { timeout: 40_000, interval: 5 };

/** In place of `useLocalApi`. */
export function useAgent(options: Parameters<typeof useLocalApi>[0] = {}): () => TestApi {
  const api = useLocalApi(options);
  let undos: Unsubscribe[] = [];
  beforeEach(() => {
    setSettings(SCRIPTED_RUN_SETTINGS);
    answerSideCalls(api().provider);
    // Undoing the empty family thaws the registry, which a run freezes even in a test that has no tools.
    undos = [
      registerAgentRuns(),
      registerTools([]),
      pointerLink.fill({ cursorAvailable: () => true }),
      secretMask.fill((text) => detectAndSanitizeSecrets(text).text),
    ];
  });
  afterEach(async () => {
    cancelRun();
    await runsEnded();
    dismissAgent();
    forgetFollowUp();
    for (const undo of undos) undo();
  });
  return api;
}

/** Starts a run as if it had been typed, and resolves when it has ended. */
export async function runTyped(task: string, request: RunRequest = {}): Promise<RunRecord> {
  const finished = await startRun(task, request, { trigger: 'typed', ...request });
  if (!finished) throw new Error(`The run "${task}" was refused, or broke.`);
  return finished;
}

/** Waits for a run on the desk that `matches`. */
export function runOnDesk(matches: (run: AgentRun) => unknown): Promise<AgentRun> {
  return vi.waitUntil(() => agentDesk().runs.find(matches) ?? false, PATIENCE);
}

const cardsSeen = new Set<string>();

/** Waits for a card that this function has not given before. Answer it with `answerConfirm`. */
export async function nextCard(): Promise<ConfirmCard> {
  const { confirm } = await runOnDesk((run) => run.confirm && !cardsSeen.has(run.confirm.id));
  cardsSeen.add(confirm!.id);
  return confirm!;
}

export async function answerNextCard(approved: boolean, editedText?: string): Promise<ConfirmCard> {
  const card = await nextCard();
  answerConfirm(card.id, approved, editedText);
  return card;
}

/** All that a card says, line by line. */
export const wordsOn = ({ title, detail, list = '' }: ConfirmCard): string =>
  [title, detail, list].join('\n');

export async function runsEnded(): Promise<void> {
  await vi.waitUntil(() => !isAgentRunning(), PATIENCE);
}
