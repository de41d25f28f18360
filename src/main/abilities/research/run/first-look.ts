// What a run looks up before its first turn: how its task is done, or who did the same best.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { publish, trace } from '../../../agent/loop/channels.ts';
import { skillsLink } from '../../../agent/loop/links.ts';
import { connectedServicesFor } from '../../../agent/loop/prompt/capability/services.ts';
import type { RunSession } from '../../../agent/loop/session.ts';
import { mayUseBrowser } from '../../../agent/loop/standing.ts';
import { ventureNames } from '../../../agent/memory/service/lives.ts';
import { researchQuery } from '../../../agent/reasoning/research/how-to.ts';
import { REPLICATE_TAG, REPLICATE_TASK } from '../../../agent/reasoning/research/replicate-task.ts';
import { triageSlots } from '../../../agent/reasoning/triage/slots.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { isBrowserConnected } from '../../browser/bridge/helpers-present.ts';
import { noteResult, REPLICATE_SEARCH_LIMIT } from '../ledger/ledger.ts';
import { replicateIntent } from '../precedents/intent.ts';
import { noteReplicateSource, startReplicate } from '../precedents/source-store.ts';
import {
  precedentQuery,
  replicateBrief,
  replicateLeadsBlock,
  replicatePlanLine,
} from '../precedents/texts.ts';
import { aiModeSearch } from '../search/ai-mode-search.ts';
import { researchBlock, wantsResearch } from './research-first.ts';
import { researchOf } from './state.ts';

const RESEARCH_FIRST_BUDGET_MS = 10 * SECOND_MS;
const REPLICATE_LOOKUP_BUDGET_MS = 12 * SECOND_MS;

export function recogniseReplication(run: RunSession): void {
  const { task, resume } = run.task;
  // The names lie in files, so they are read only for a request that may need them.
  if (resume || !REPLICATE_TASK.test(task, true)) return;
  const intent = replicateIntent(task, { ventures: ventureNames() });
  if (!intent) return;

  const research = researchOf(run);
  research.intent = intent;
  startReplicate(research.ledger);
  research.ledger.limit = Math.max(research.ledger.limit ?? 0, REPLICATE_SEARCH_LIMIT);
  run.briefing.forceStyle = true;
  run.briefing.multiStep = true;
  run.briefing.plannerLines.push(replicatePlanLine());
  noteUse('replicate', `start:${intent.category}`);
  trace(
    run,
    `a replication — ${[intent.category, intent.channel, intent.market].filter(Boolean).join(', ')}`,
  );
}

/** The answer counts as the run's first search. The empty text when there is none. */
async function lookUp(run: RunSession, question: string, budgetMs: number): Promise<string> {
  publish(run, { phase: 'preparing', status: said('Looking up how this is done') });
  const answer = await aiModeSearch(question, run.task.signal, budgetMs);
  if (!answer.ok) {
    trace(run, `not looked up — ${answer.why}`);
    return '';
  }
  trace(run, `looked up "${question}" — ${answer.text.length} characters, ${answer.sources} sources`);
  const { ledger } = researchOf(run);
  noteResult(ledger, 'web.search', answer.text, true);
  noteReplicateSource(ledger, 'web.search', answer.text, true);
  return answer.text;
}

function mayLookUp(run: RunSession): boolean {
  return FLAGS.researchFirst && isBrowserConnected() && mayUseBrowser(run) && !run.task.signal.aborted;
}

export async function researchFirst(run: RunSession): Promise<void> {
  const { briefing, judgement, facts } = run;
  const { id, about: task, follows, resume } = run.task;
  const { intent } = researchOf(run);
  if (intent && !briefing.hints.includes(REPLICATE_TAG)) briefing.hints.unshift(REPLICATE_TAG);
  const { research, why } = wantsResearch({
    task,
    shape: judgement?.classification.shape,
    followUp: follows !== null,
    resumed: resume !== null,
    browserConnected: isBrowserConnected(),
    recipes: briefing.recipes,
    hints: briefing.hints,
    skillsServed: skillsLink.current?.skillsHaveBeenServed() ?? false,
    connectedTask: connectedServicesFor(task).length > 0,
    dorvaneTask: Boolean(triageSlots.dorvaneIntent.current?.(task)),
    replicate: intent !== null,
  });
  trace(run, `research-first: ${research ? 'yes' : 'no'} — ${why}`);
  const app = facts.focus?.process ?? '';
  const query = research && mayLookUp(run) ? researchQuery(task, app) : '';
  const text = query && (await lookUp(run, query, RESEARCH_FIRST_BUDGET_MS));
  if (!text) return;
  briefing.research = researchBlock(query, text);
  skillsLink.current?.noteResearch({ runId: id, query, text, app, task });
}

export async function briefReplication(run: RunSession): Promise<void> {
  const { intent } = researchOf(run);
  if (!intent) return;
  run.briefing.research = replicateBrief(intent);
  if (!mayLookUp(run)) return;
  const question = precedentQuery(intent);
  const leads = await lookUp(run, question, REPLICATE_LOOKUP_BUDGET_MS);
  run.briefing.research += replicateLeadsBlock(question, leads);
}
