// When two requests are alike, and which recipe of a served book takes the place of our own.
import type { Recipe } from '../../../../shared/agent/skills/recipe.ts';
import {
  asCount,
  asList,
  asRecord,
  asString,
  asStrings,
  isRecord,
} from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { overlap } from '../../../../shared/text/word-sets.ts';
import { tokenise } from '../../../agent/memory/facts/policy.ts';

export const MAX_RECIPES = 80;
export const STEPS_KEPT = 14;
export const FIXES_HELD = 8;
export const RESULT_CHARS = 300;
const SERVED_CHARS = 2000;
const SAME_TASK = 0.7;
const PROVED_BONUS = 0.05;
const USE_BONUS = 0.01;
const USES_THAT_COUNT = 5;

export const wordsOf = (text: string): ReadonlySet<string> => new Set(tokenise(text));

export const isSameTask = (first: string, second: string): boolean =>
  overlap(wordsOf(first), wordsOf(second)) >= SAME_TASK;

export function scoreRecipe({ task, uses, proved }: Recipe, request: ReadonlySet<string>): number {
  const shared = overlap(request, wordsOf(task));
  return shared && shared + USE_BONUS * Math.min(uses, USES_THAT_COUNT) + (proved ? PROVED_BONUS : 0);
}

/** Null for what is no recipe. */
export function readRecipe(served: unknown): Recipe | null {
  const { id, task, steps, outcome, at, howTo, fixes, ...rest } = asRecord(served);
  const kept = asStrings(steps).slice(0, STEPS_KEPT);
  if (typeof id !== 'string' || typeof task !== 'string' || kept.length === 0) return null;
  const isDone = typeof outcome !== 'string' || outcome === 'done';
  return {
    id,
    task: cutText(task, SERVED_CHARS),
    steps: kept,
    ok: rest.ok === true && isDone,
    result: cutText(asString(rest.result), RESULT_CHARS),
    ms: asCount(rest.ms),
    at: asString(at, new Date().toISOString()),
    uses: asCount(rest.uses),
    ...(rest.proved === true && isDone && { proved: true }),
    ...(typeof howTo === 'string' && { howTo: cutText(howTo, SERVED_CHARS) }),
    ...(Array.isArray(fixes) && {
      fixes: asList(fixes)
        .filter(isRecord)
        .map(({ problem, fix, tool }) => ({
          problem: asString(problem),
          fix: asString(fix),
          tool: asString(tool),
        }))
        .filter(({ problem, fix }) => problem && fix)
        .slice(0, FIXES_HELD),
    }),
  };
}

function isBetter(served: Recipe, own: Recipe): boolean {
  return served.ok === own.ok ? served.at > own.at : served.ok;
}

export function mergeBooks(own: readonly Recipe[], served: readonly Recipe[]): Recipe[] {
  const book = [...own];
  for (const recipe of served) {
    const index = book.findIndex(({ id, task }) => id === recipe.id || isSameTask(task, recipe.task));
    const match = book[index];
    if (!match) book.push(recipe);
    else if (match.id !== recipe.id && isBetter(recipe, match))
      book[index] = { ...recipe, uses: Math.max(recipe.uses, match.uses) };
  }
  return book.slice(0, MAX_RECIPES);
}
