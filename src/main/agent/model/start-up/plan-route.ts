// Whether a request that the judge would plan is worth the planner's time.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { wasStopped } from '../../reasoning/outcome/outcome.ts';
import type { Judgement, PlanKind } from '../../reasoning/triage/judge.ts';

/** The skill tags that are separate places to work in. */
const PLACE_TAGS =
  wordSet(`dorvane claude-code codex cursor gemini copilot excel mail whatsapp slack telegram browser media
  photoshop figma canva notion github files screen-recording documents pdf calendar terminal social messages assistants`);

/** Whoever does fewer things than this sees them at once. */
const MIN_ORDERS = 3;

interface RecalledRecipe {
  ok: boolean;
  proved?: unknown;
  result?: string;
}

export interface PlanRouteFacts {
  judged: Judgement['mode'];
  /** The feature of our own that does all of it. */
  builtIn?: string | null;
  kind?: PlanKind;
  taskTags: readonly string[];
  recipes: readonly RecalledRecipe[];
  /** The things that the request has done. */
  orders: number;
}

function placesIn(tags: readonly string[]): string[] {
  return [...new Set(tags)].filter((tag) => PLACE_TAGS.has(tag));
}

function provedRecipe(recipes: readonly RecalledRecipe[]): boolean {
  return recipes.some(({ ok, proved, result = '' }) => ok && proved === true && !wasStopped(result));
}

export function planRoute({ judged, builtIn, kind, taskTags, recipes, orders }: PlanRouteFacts): {
  plan: boolean;
  why: string;
} {
  const plan = (why: string) => ({ plan: true, why });
  const direct = (why: string) => ({ plan: false, why });
  if (judged !== 'plan') return direct('the judge did not ask for a plan');
  if (builtIn) return direct(`Dorvane's own ${builtIn} does this in one step`);
  if (kind === 'unattended') return plan('nobody is watching, so the steps are written down first');
  if (kind === 'numbered') return plan('the request lists its own steps');
  if (provedRecipe(recipes))
    return direct('a proved recipe from an earlier run covers it — that is the plan');
  if (orders < MIN_ORDERS) return direct('a plan would say no more than the request');
  const places = placesIn(taskTags);
  if (places.length >= 2) return plan(`it spans ${places.length} places (${places.join(', ')})`);
  if (kind === 'sequence') return plan('the request is a sequence');
  if (kind === 'long-work') return plan('the request is long work');
  return direct(
    places[0]
      ? `a long request about one place (${places[0]}) — acting on it directly`
      : 'a long request, but no second place in it — acting on it directly',
  );
}
