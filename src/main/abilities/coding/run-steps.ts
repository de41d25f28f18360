// What coding jobs add to an agent run: its terminals on the card, who is to write the code, an agent's question, and
// the check on what the answer claims.
import { SECOND_MS, within } from '../../../shared/basics/time.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';
import { needsCodingAgent } from '../../agent/reasoning/research/coding-task.ts';
import { publish } from '../../agent/loop/channels.ts';
import { allowance, type RunSession } from '../../agent/loop/session.ts';
import type { FinishedBatch } from '../../agent/loop/slots.ts';
import type { HistoryRecord } from '../../agent/reasoning/history/records.ts';
import { deskEntry, updateCard } from '../../agent/runs/desk/desk.ts';
import { str } from '../../agent/tools/arguments.ts';
import { isInside } from '../../core/files/inside-folder.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import { logger } from '../../core/log/logger.ts';
import { answersCodingQuestion, codingRouteLine, decideCoding, type InstalledAgent } from './agents/route.ts';
import { installedAgents } from './agents/run-agent.ts';
import { unprovedHandoffClaim } from './handoff/claims.ts';
import { handoffsFor } from './handoff/ledger.ts';
import { codingView } from './handoff/waiting.ts';
import { isCommandJob, isLive, processesFor, terminalsView, watchRunProcesses } from './records/processes.ts';

const log = logger('agent');

const LOOKUP_MS = 3 * SECOND_MS;
const MAX_CLAIMS_SENT_BACK = 2;
const READS_JOBS = new Set(['dorvane.activity', 'code.terminal']);
const CODING_STEPS = new Set(['code.build', 'code.claude', 'code.start', 'code.terminal']);

/** The search for installed agents that a run's set-up has begun. */
const lookups = new WeakMap<RunSession, Promise<InstalledAgent[] | null>>();

const terminalsOf = (runId: string) => ({ terminals: terminalsView(runId) });

/** For after the run. The listener stays, so it must not hold on to the session, which is large. */
function followOnCard(runId: string): void {
  watchRunProcesses(runId, () => {
    const card = deskEntry(runId);
    if (card) updateCard(card, terminalsOf(runId));
  });
}

/** A job outlives its run, and shows on the card for as long as that stays. */
export function followTerminals(run: RunSession): void {
  const { id } = run.task;
  watchRunProcesses(id, () => publish(run, terminalsOf(id)));
  run.cleanUps.push(() => followOnCard(id));
}

export function lookUpAgents(run: RunSession): void {
  const { task, quotes, follows, resume } = run.task;
  if (quotes) return;
  const isAnswer = answersCodingQuestion(task, follows?.task) && needsCodingAgent(follows?.task ?? '');
  if (!resume && (needsCodingAgent(task) || isAnswer))
    lookups.set(
      run,
      installedAgents().catch(() => null),
    );
}

/** What calls for programming, without naming who is to do it. */
const PROGRAMMING = wordSet('coding website-build build-product ai-agent automation-build database-work');

/** Where no coding agent is installed, there is nobody to hand the work to, and nothing is told of how that is done. */
export async function keepUsableHints({ briefing }: RunSession): Promise<void> {
  if (!briefing.hints.some((tag) => PROGRAMMING.has(tag))) return;
  const installed = await within(LOOKUP_MS, installedAgents(), null).catch(() => null);
  if (installed?.length === 0) briefing.hints = briefing.hints.filter((tag) => !PROGRAMMING.has(tag));
}

export async function chooseRoute(run: RunSession): Promise<void> {
  const lookup = lookups.get(run);
  if (!lookup) return;
  const { task, follows } = run.task;
  const installed = await within(LOOKUP_MS, lookup, null);
  const route = decideCoding(task, follows?.task ?? null, installed, run.settings.agentCodingTool || 'none');
  run.briefing.coding = codingRouteLine(route);
  log.info(`coding job — ${route.kind}: ${route.why}`);
}

export function showQuestion(run: RunSession, { calls }: FinishedBatch): void {
  if (calls.some(({ tool }) => CODING_STEPS.has(tool)))
    publish(run, { coding: codingView(run.task.id) ?? undefined });
}

/** A job that ends while its run goes on is followed up by nobody else, so the run must know how it ended. */
function unreadEnding(run: RunSession): string | null {
  const done = run.history.filter(({ ok }) => ok);
  const started = done.findLastIndex(({ action }) => action === 'code.start');
  // The newest first: a job that was continued has been looked at.
  const job = started >= 0 && processesFor(run.task.id).find((entry) => !isCommandJob(entry));
  // The answer to a start says how a job went that was over by then.
  if (!job || isLive(job) || done[started]?.result.startsWith('ENDED')) return null;
  const isLook = ({ action, args }: HistoryRecord) => {
    const place = resolvePath(str(args.path ?? args.cwd));
    return READS_JOBS.has(action) || (place !== '' && isInside(job.cwd, place));
  };
  if (done.slice(started + 1).some(isLook)) return null;
  return `THE CODING JOB HAS ENDED. ${job.label} is not working any more, and nobody has looked at what it left. Read dorvane.activity {"id":"${job.id}"}, have it finish what is missing with code.start {"continue":"${job.id}", …}, and then tell the user how it stands.`;
}

export function refuseClaim(run: RunSession, answer: string): string | null {
  const tools = run.steps.flatMap(({ tool }) => tool ?? []);
  const objection = unprovedHandoffClaim(answer, handoffsFor(run.task.id), tools) ?? unreadEnding(run);
  if (!objection || !allowance(run, 'codingClaim', MAX_CLAIMS_SENT_BACK)) return null;
  const times = run.used.get('codingClaim');
  log.info(`an answer about a coding job was sent back (${times}/${MAX_CLAIMS_SENT_BACK})`);
  return objection;
}
