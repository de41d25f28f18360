// What the pages can ask of the runs.
import { readTaskApproval } from '../../../shared/agent/safety/approval-levels.ts';
import { ONLY_SETTINGS } from '../../../shared/agent/safety/run-bounds.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asString, toText } from '../../../shared/basics/records.ts';
import { demoById, type DemoRefusal, demoStartRefusal } from '../../../shared/onboarding/demo-jobs.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { handle } from '../../core/bridge/handle.ts';
import { logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { listRuns } from '../store/runs.ts';
import { boundsOfAnotherTry } from './bounds-of-run.ts';
import { answerConfirm, cancelRun } from './desk/confirmations.ts';
import { agentDesk, deskEntry, dismissAgent, isAgentRunning } from './desk/desk.ts';
import { answerQuestion, recalledContext, recallStored } from './routing/conversation.ts';
import { limitsOf } from './named-agent.ts';
import { handleSpoken } from './routing/handle-spoken.ts';
import { resumableRuns, resumeRun } from './routing/resume.ts';
import { agentFront } from './slots.ts';
import { startRun } from './start/start-run.ts';
import { voiceNote } from './voice-notes.ts';

const log = logger('agent');

function inBackground(failure: string, work: Promise<unknown>): void {
  work.catch((error: unknown) => log.error(failure, error));
}

/** `agentLimits` come with a task for a named agent, whose run is held to them. */
async function runTyped(task: unknown, approval: unknown, agentLimits: unknown): Promise<void> {
  const scopes = agentLimits ? await limitsOf(agentLimits) : null;
  await handleSpoken(asString(task), { trigger: 'typed', approval: readTaskApproval(approval), scopes });
}

function startTyped(...args: Parameters<typeof runTyped>): void {
  inBackground('typed task failed:', runTyped(...args));
}

/** Each demo runs once in a launch. */
function demoStarter(): (demoId: unknown) => DemoRefusal | null {
  const started = new Set<string>();
  return (demoId) => {
    const demo = demoById(demoId);
    const refusal = demoStartRefusal(demoId, { started, busy: isAgentRunning() });
    if (refusal || !demo) {
      log.info(`onboarding demo ${toText(demoId)} not started: ${refusal ?? 'unknown'}`);
      return refusal ?? 'unknown';
    }
    started.add(demo.id);
    const task = demo.task[uiLanguageOf(getSettings())];
    inBackground('onboarding demo failed:', startRun(task, ONLY_SETTINGS, { trigger: 'demo' }));
    return null;
  };
}

function cancel(runId: unknown): void {
  agentFront.current?.endListening();
  cancelRun(asString(runId));
}

function dismiss(runId: unknown): void {
  agentFront.current?.endListening();
  dismissAgent(asString(runId));
  if (agentDesk().runs.length === 0) agentFront.current?.restCard();
}

function resume(runId: unknown): boolean {
  const checkpoint = resumeRun({ id: asString(runId) });
  const started = checkpoint !== null && deskEntry(checkpoint.id) !== undefined;
  if (started) agentFront.current?.showCard();
  return started;
}

function fromSessionsToCard(): void {
  agentFront.current?.hideSessions();
  agentFront.current?.showCard();
}

/** Whoever gave the task first may not have been the person, so it is held to what held it then. */
function runAgain(runId: unknown): boolean {
  const earlier = listRuns().find(({ id }) => id === runId);
  if (!earlier?.task.trim()) return false;
  fromSessionsToCard();
  // Whatever it had done by then must not be done a second time.
  const context = recalledContext(earlier.id);
  const follows = context?.failed ? context : undefined;
  const request = { ...boundsOfAnotherTry(earlier.id), trigger: 'again', follows } as const;
  inBackground('running a task again failed:', handleSpoken(earlier.task, request));
  return true;
}

function followUpStored(runId: unknown): boolean {
  const stored = recallStored(asString(runId));
  if (!stored?.task.trim()) return false;
  fromSessionsToCard();
  agentFront.current?.toggleListening(stored.id, "the card's follow-up button");
  return true;
}

export function registerRunHandlers(): Unsubscribe[] {
  return [
    handle('agent:desk', agentDesk),
    handle('agent:start', startTyped),
    handle('agent:start-demo', demoStarter()),
    handle('agent:confirm', (cardId, approved, edited) =>
      answerConfirm(asString(cardId), approved === true, asString(edited)),
    ),
    handle('agent:answer', (runId, answer) =>
      inBackground('typed answer failed:', answerQuestion(asString(runId), asString(answer))),
    ),
    handle('agent:cancel', cancel),
    handle('agent:dismiss', dismiss),
    handle('agent:resumable', resumableRuns),
    handle('agent:resume', resume),
    handle('agent:voice-note', (runId) => voiceNote(asString(runId))),
    handle('sessions:again', runAgain),
    handle('sessions:resume', followUpStored),
  ];
}
