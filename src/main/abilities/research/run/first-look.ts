// What a run that is to do as others did looks up before its first turn: who did the same best.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { publish } from '../../../agent/loop/channels.ts';
import type { RunSession } from '../../../agent/loop/session.ts';
import { mayUseBrowser } from '../../../agent/loop/standing.ts';
import { ventureNames } from '../../../agent/memory/service/lives.ts';
import { REPLICATE_TAG, REPLICATE_TASK } from '../../../agent/reasoning/research/replicate-task.ts';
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
import { researchOf } from './state.ts';

const log = logger('agent');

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
  run.briefing.plannerLines.push(replicatePlanLine());
  noteUse('replicate', `start:${intent.category}`);
  log.info(`a replication — ${[intent.category, intent.channel, intent.market].filter(Boolean).join(', ')}`);
}

/** The answer counts as the run's first search. The empty text when there is none. */
async function lookUp(run: RunSession, question: string): Promise<string> {
  publish(run, { phase: 'preparing', status: said('Looking up how this is done') });
  const answer = await aiModeSearch(question, run.task.signal, REPLICATE_LOOKUP_BUDGET_MS);
  if (!answer.ok) {
    log.info(`not looked up — ${answer.why}`);
    return '';
  }
  log.info(`looked up ${inQuotes(question)} — ${answer.text.length} characters, ${answer.sources} sources`);
  const { ledger } = researchOf(run);
  noteResult(ledger, 'web.search', answer.text, true);
  noteReplicateSource(ledger, 'web.search', answer.text, true);
  return answer.text;
}

function mayLookUp(run: RunSession): boolean {
  return FLAGS.researchFirst && isBrowserConnected() && mayUseBrowser(run) && !run.task.signal.aborted;
}

export async function briefReplication(run: RunSession): Promise<void> {
  const { intent } = researchOf(run);
  if (!intent) return;
  const { hints } = run.briefing;
  if (!hints.includes(REPLICATE_TAG)) hints.unshift(REPLICATE_TAG);
  run.briefing.research = replicateBrief(intent);
  if (!mayLookUp(run)) return;
  const question = precedentQuery(intent);
  const leads = await lookUp(run, question);
  run.briefing.research += replicateLeadsBlock(question, leads);
}
