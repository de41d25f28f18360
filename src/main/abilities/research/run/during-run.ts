// Follows what a run searches and reads, and holds it to its search budget and its answer to its sources.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { logger } from '../../../core/log/logger.ts';
import type { RunSession } from '../../../agent/loop/session.ts';
import type { DoneCheck, FinishedBatch, StepGuard } from '../../../agent/loop/slots.ts';
import { verifyGoal } from '../../../agent/reasoning/goal/verdict.ts';
import type { RunOutcome } from '../../../agent/reasoning/outcome/outcome.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { convergeNote, foundSoFar, noteResult, searchBudgetSpent, searchRefusal } from '../ledger/ledger.ts';
import {
  checkReplicateAnswer,
  MAX_REPLICATE_SENDBACKS,
  replicateOutcome,
} from '../precedents/answer-checks.ts';
import { noteReplicateSource } from '../precedents/source-store.ts';
import { researchOf } from './state.ts';

const log = logger('agent');

const LOOKS_UP = new Set(['web.search', 'page.read']);

export const withinSearchBudget: StepGuard = (run, { tool }) => {
  const { ledger } = researchOf(run);
  if (tool !== 'web.search' || !searchBudgetSpent(ledger)) return null;
  return {
    code: 'SEARCH_BUDGET',
    text: searchRefusal(ledger, ledger.task),
    carryOn: true,
  };
};

export function noteFindings(run: RunSession, { tool }: ToolCall, { text, ok }: ToolResult): void {
  noteResult(researchOf(run).ledger, tool, text, ok);
}

export function noteSource(run: RunSession, { tool }: ToolCall, { text, ok }: ToolResult): void {
  noteReplicateSource(researchOf(run).ledger, tool, text, ok);
}

export function askWhetherEnough(run: RunSession, { calls }: FinishedBatch): string | null {
  if (!calls.some(({ tool }) => LOOKS_UP.has(tool))) return null;
  const { ledger } = researchOf(run);
  const { status, missing } = verifyGoal(run.goal);
  return convergeNote(ledger, ledger.task, status === 'NOT_COMPLETE' ? missing : []);
}

export const checkReplication: DoneCheck = (run, answer) => {
  const { ledger, intent, sent } = researchOf(run);
  if (!intent || sent.size >= MAX_REPLICATE_SENDBACKS) return null;
  const problem = checkReplicateAnswer(answer, ledger, sent);
  if (problem) log.info(`"done" sent back — ${problem.code}`);
  return problem?.note ?? null;
};

export function reportReplication(run: RunSession, { ok }: RunOutcome, text: string): void {
  const { intent, sent } = researchOf(run);
  if (intent) noteUse('replicate', replicateOutcome(text, ok, sent));
}

export function findingsOf(run: RunSession): string {
  const { ledger } = researchOf(run);
  return foundSoFar(ledger, ledger.task) ?? '';
}
