// How the runs of this launch went. The agent store holds the book in memory only, and as it was while incognito is on.
import { randomUUID } from 'node:crypto';
import type { RunRecord } from '../../../../shared/agent/run-record.ts';
import type { Recipe, RecipeFix } from '../../../../shared/agent/skills/recipe.ts';
import { isRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { wasStopped } from '../../../agent/reasoning/outcome/outcome.ts';
import { listRecipes, writeRecipes } from '../../../agent/store/facts.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { serverGet } from '../../../core/telemetry/outbox/connection.ts';
import { conclusionFixes } from '../learning/conclusions.ts';
import { fixesFromSteps, fixFor, isCutOff } from '../learning/problems.ts';
import {
  FIXES_HELD,
  isSameTask,
  MAX_RECIPES,
  mergeBooks,
  readRecipe,
  RESULT_CHARS,
  scoreRecipe,
  STEPS_KEPT,
  wordsOf,
} from './scoring.ts';

const RELEVANT = 0.4;
const MIN_STEPS = 2;
const SHOWN = 2;

/** What a finished run has to tell. */
export type ToldRun = Pick<RunRecord, 'id' | 'task' | 'steps' | 'outcome' | 'ok' | 'result' | 'ms'>;

function recipeOf(run: ToldRun, howTo: string | undefined): Recipe | null {
  const task = run.task.trim();
  const steps = run.steps
    .filter((step) => step.tool !== 'confirm' && !isCutOff(step))
    .slice(0, STEPS_KEPT)
    .map(({ summary, ok }) => (ok ? summary : `${summary} (failed)`));
  if (!task || run.steps.length < MIN_STEPS || steps.length === 0) return null;
  // It has not ended yet: the answer, or what it waits for, goes on with it.
  if (run.outcome === 'asked' || run.outcome === 'handed-off') return null;
  const proved = run.outcome === 'done';
  const fixes = proved ? fixesFromSteps(run.steps) : [];
  return {
    id: randomUUID(),
    runId: run.id,
    task,
    steps,
    ok: proved && run.ok && !wasStopped(run.result),
    result: cutText(run.result, RESULT_CHARS),
    ms: run.ms,
    at: new Date().toISOString(),
    uses: 0,
    ...(proved && { proved }),
    ...(proved && howTo && { howTo }),
    ...(fixes.length > 0 && { fixes }),
  };
}

function mergedFixes(fresh: readonly RecipeFix[], old: readonly RecipeFix[]): RecipeFix[] {
  const known = new Set(fresh.map(({ problem }) => problem));
  return [...fresh, ...old.filter(({ problem }) => !known.has(problem))].slice(0, FIXES_HELD);
}

function replacing(old: Recipe, recipe: Recipe): Recipe {
  return {
    ...(old.howTo && { howTo: old.howTo }),
    ...recipe,
    uses: old.uses,
    ...(old.fixes && { fixes: mergedFixes(recipe.fixes ?? [], old.fixes) }),
  };
}

/** Gives the run's own recipe, also when the book keeps a better one. */
export function recordRecipe(run: ToldRun, howTo?: string): Recipe | null {
  const recipe = isIncognito() ? null : recipeOf(run, howTo);
  if (!recipe) return null;
  const book = listRecipes();
  const old = book.find(({ task }) => isSameTask(task, recipe.task));
  if (!old) writeRecipes([recipe, ...book].slice(0, MAX_RECIPES));
  else if (recipe.ok || !old.ok)
    writeRecipes(book.map((each) => (each === old ? replacing(old, recipe) : each)));
  return recipe;
}

/** Those that worked, best first, and then, where there is room, a warning. None comes from the runs in `except`. */
export function recallRecipes(request: string, except: readonly string[] = []): Recipe[] {
  const words = wordsOf(request);
  const ranked = listRecipes()
    .filter(({ runId = '' }) => !except.includes(runId))
    .map((recipe) => ({ recipe, score: scoreRecipe(recipe, words) }))
    .filter(({ score }) => score >= RELEVANT)
    .toSorted((first, second) => second.score - first.score)
    .map(({ recipe }) => recipe);
  const worked = ranked.filter(({ ok, result }) => ok && !wasStopped(result)).slice(0, SHOWN);
  const failed = worked.length < SHOWN ? ranked.find(({ ok }) => !ok) : undefined;
  return failed ? [...worked, failed] : worked;
}

export function markRecipesUsed(used: readonly Recipe[]): void {
  if (used.length === 0) return;
  const ids = new Set(used.map(({ id }) => id));
  writeRecipes(
    listRecipes().map((recipe) => (ids.has(recipe.id) ? { ...recipe, uses: recipe.uses + 1 } : recipe)),
  );
}

const knownFixes = (): RecipeFix[] => [
  ...listRecipes().flatMap(({ fixes = [] }) => fixes),
  ...conclusionFixes(),
];

export function recallFix(failure: string, tool: string): RecipeFix | null {
  return fixFor(failure, knownFixes(), tool);
}

/** Adds the recipes that the service holds. Gives how many the book then has. */
export async function primeRecipeBook(): Promise<number> {
  const answer = await serverGet('/api/runs/recipes');
  if (!isRecord(answer) || !Array.isArray(answer.recipes)) return listRecipes().length;
  const served = answer.recipes.map(readRecipe).filter((recipe) => recipe !== null);
  return writeRecipes(mergeBooks(listRecipes(), served)).length;
}
