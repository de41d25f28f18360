// Finds a hint for a run that is stuck: a fix that an earlier run proved, else a fresh look-up. What was looked up
// is kept only when the run ends proved.
import { setKeepingLast } from '../../../../shared/basics/bounded-map.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { shortId } from '../channels.ts';
import { type FoundFix, learningLink, type LearningLink, type PatchRequest, researchLink } from '../links.ts';
import {
  answerBody,
  HINT_CHARS,
  stuckApp,
  type StuckHint,
  stuckProblem,
  stuckQuery,
  type StuckReport,
} from './stuck-words.ts';

const log = logger('stuck');

const STUCK_RESEARCH_BUDGET_MS = 12_000;
const RESEARCH_PER_RUN = 3;
const MAX_RUNS_REMEMBERED = 50;
const RESEARCH_CHARS = 2500;
const SIGNATURE_CHARS = 400;
const SKILLS_SENT = 4;
const OBSERVATIONS_SENT = 3;

interface StuckState {
  asked: Set<string>;
  pending: FoundFix[];
  /** The learned conclusions that were offered. */
  applied: Set<string>;
  patches: string[];
}

const states = new Map<string, StuckState>();

function stateOf(runId: string): StuckState {
  const state = states.get(runId) ?? { asked: new Set(), pending: [], applied: new Set(), patches: [] };
  setKeepingLast(states, runId, state, MAX_RUNS_REMEMBERED);
  return state;
}

/** The body of the search engine's answer, or the empty text. */
async function askTheWeb(query: string, signal?: AbortSignal): Promise<string> {
  try {
    const answer = query
      ? await researchLink.current?.aiModeSearch(query, signal, STUCK_RESEARCH_BUDGET_MS)
      : null;
    if (answer?.ok) {
      log.info(`AI Mode answered (${answer.sources} sources)`);
      return answerBody(answer.text, RESEARCH_CHARS);
    }
    log.info(`AI Mode not used — ${query ? (answer?.why ?? 'nothing to ask') : 'no question'}`);
  } catch (error) {
    log.info(`AI Mode not used — ${errorMessage(error)}`);
  }
  return '';
}

async function findHint(
  learning: LearningLink,
  report: StuckReport,
  signal?: AbortSignal,
): Promise<StuckHint | null> {
  const { runId, task, tool, error } = report;
  const state = stateOf(runId);
  const problem = stuckProblem(report, learning);
  const app = stuckApp(report.app, learning);
  const known = learning.recallConclusion(problem, tool, app);
  if (known && !state.applied.has(known.id)) {
    state.applied.add(known.id);
    log.info(`a fix learned before for this problem with ${tool}`);
    return { from: 'learned', hint: known.fix };
  }

  if (!report.mayLookUp) return null;
  const key = `${tool}|${problem}`;
  if (state.asked.has(key) || state.asked.size >= RESEARCH_PER_RUN || signal?.aborted) return null;
  state.asked.add(key);
  report.onLookup?.();
  const query = stuckQuery(report, learning);
  const research = await askTheWeb(query, signal);
  if (signal?.aborted) return null;

  const request: PatchRequest = {
    runId,
    task,
    error,
    skillIds: report.skillIds.slice(0, SKILLS_SENT),
    signature: cutText(`${tool}: ${report.action}`, SIGNATURE_CHARS),
    observations: report.observations.slice(-OBSERVATIONS_SENT),
    environment: app,
    ...(research && { research }),
    ...(app && { app }),
  };
  const patch = await learning.requestPatch(request, signal).catch(() => null);
  const hint = cutText(patch?.hint?.trim() || answerBody(research), HINT_CHARS);
  if (!hint) return null;

  const source = { ...(query && { query }), ...(patch?.id && { patchId: patch.id }) };
  if (patch?.id) state.patches.push(patch.id);
  state.pending.push({ problem, tool, app, fix: hint, ...source });
  return { from: research ? 'research' : 'server', hint, ...source };
}

/** Never throws. */
export async function researchWhenStuck(
  report: StuckReport,
  signal?: AbortSignal,
): Promise<StuckHint | null> {
  if (!report.runId) return null;
  try {
    return await findHint(learningLink.current, report, signal);
  } catch (error) {
    log.warn(`research failed: ${errorMessage(error)}`);
    return null;
  }
}

/** Reports whether the run's hints helped, and forgets the run. Gives the number of fixes that were kept. */
export function settleStuck(runId: string, proved: boolean): number {
  const state = states.get(runId);
  states.delete(runId);
  if (!state) return 0;
  let saved = 0;
  try {
    const learning = learningLink.current;
    for (const patchId of state.patches) learning.reportPatch(patchId, proved);
    for (const id of state.applied) learning.noteConclusionUsed(id, proved);
    for (const fix of proved ? state.pending : []) {
      learning.addConclusion({ ...fix, origin: 'research', runId });
      saved++;
    }
    if (saved > 0) log.info(`saved ${saved} conclusion(s) from run ${shortId(runId)}`);
  } catch (error) {
    log.warn(`could not settle run ${shortId(runId)}: ${errorMessage(error)}`);
  }
  return saved;
}

/** @public Tests begin anew with it */
export function resetStuck(): void {
  states.clear();
}
