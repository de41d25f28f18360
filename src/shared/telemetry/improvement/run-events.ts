// A finished run as improvement events: one for the run, and one for each kind of thing that it made.
import { skillIdsOf } from '../../agent/skills/ledger.ts';
import type { ToolCall } from '../../agent/action.ts';
import { sum } from '../../basics/numbers.ts';
import { asCount, asNumber, oneOf } from '../../basics/records.ts';
import { SECOND_MS } from '../../basics/time.ts';
import type { StepFacts } from '../step-failures.ts';
import { agentTaskKind } from '../task-kind.ts';
import { buildEvent, type CommonFacts } from './common-facts.ts';
import { placesOf } from './places.ts';
import { channelOf, errorClass, generationKind, mcpCategory, triggerOf } from './run-categories.ts';
import { IMPROVE_ENUMS, type ImprovementEvent } from './schema.ts';
import { cleanToolName } from './scrub.ts';
import { coarse, costBucket } from './values.ts';

const QUILLET_TOOLS = ['code.claude', 'code.agents'];
const SEARCH_TOOLS = ['web.search', 'skills.search', 'history.search', 'memory.search'];

export interface RunFacts {
  steps?: readonly StepFacts[];
  outcome?: string;
  ok?: boolean;
  ms?: number;
  costUsd?: number;
  startedBy?: string | null;
  skillPin?: string | null;
  loopHits?: number;
  modelCalls?: number;
  userSkills?: number;
  calls?: readonly ToolCall[];
}

const isMcp = ({ tool }: StepFacts) => tool.startsWith('mcp.');
const isFailed = ({ ok }: StepFacts) => !ok;
const publicTool = ({ tool }: StepFacts) => cleanToolName(tool) ?? 'other.tool';
const countsOf = (steps: StepFacts[]) => ({ n: steps.length, fail: steps.filter(isFailed).length });
const mostFirst = (first: { n: number }, second: { n: number }) => second.n - first.n;

/** The scrubber cuts each list to its bound. */
function rollUps(steps: StepFacts[]) {
  const own = steps.filter((step) => !isMcp(step));
  const failures = Map.groupBy(
    own.filter(isFailed),
    (step) => `${publicTool(step)} ${errorClass(step.errorCode)}`,
  );
  return {
    tools: Array.from(Map.groupBy(own, publicTool), ([tool, used]) => ({ tool, ...countsOf(used) })).sort(
      mostFirst,
    ),
    fails: Array.from(failures, ([key, failed]) => {
      const [tool, err] = key.split(' ');
      return { tool, err, n: failed.length };
    }).sort(mostFirst),
    mcp: Array.from(
      Map.groupBy(steps.filter(isMcp), ({ tool }) => mcpCategory(tool)),
      ([cat, used]) => ({ cat, ...countsOf(used) }),
    ),
    firstFail: steps.findIndex((step) => isFailed(step) && !isMcp(step)) + 1 || undefined,
  };
}

export function runEvents(
  facts: RunFacts,
  common: CommonFacts,
): { run: ImprovementEvent | null; generations: ImprovementEvent[] } {
  const steps = (facts.steps ?? []).map((step) => ({ ...step, tool: step.tool.toLowerCase() }));
  const names = steps.map(({ tool }) => tool);
  const quillet = names.some((name) => QUILLET_TOOLS.includes(name));
  const channel = channelOf(facts.startedBy, quillet);
  const outcome = oneOf(facts.outcome, IMPROVE_ENUMS.outcome, facts.ok ? 'done' : 'unfinished');
  const cost = costBucket(facts.costUsd);
  const { apps, sites } = placesOf(facts.calls ?? []);

  const run = buildEvent('run', common, {
    kind: agentTaskKind(names),
    channel,
    trigger: triggerOf(facts.startedBy),
    outcome,
    steps: steps.length,
    secs: coarse(asNumber(facts.ms) / SECOND_MS),
    cost,
    appCat: apps[0] ?? 'unknown',
    siteCat: sites[0] ?? 'unknown',
    apps,
    sites,
    ...rollUps(steps),
    skills: skillIdsOf(facts.skillPin),
    userSkills: asCount(facts.userSkills),
    searched: names.some((name) => SEARCH_TOOLS.includes(name)),
    quillet,
    loops: asCount(facts.loopHits),
    calls: coarse(facts.modelCalls),
  });

  const generations = Array.from(
    Map.groupBy(steps, ({ tool }) => generationKind(tool)),
    ([kind, group]) =>
      kind &&
      buildEvent('gen', common, {
        kind,
        channel,
        ok: outcome !== 'unfinished' && group.some((step) => step.ok),
        secs: coarse(sum(group.map(({ ms }) => asNumber(ms))) / SECOND_MS),
        cost,
      }),
  );
  return { run, generations: generations.filter((event) => event !== null) };
}
