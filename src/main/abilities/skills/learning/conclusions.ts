// Fixes that a proved run found for a problem, offered again when the same problem comes up.
import { randomUUID } from 'node:crypto';
import type { LearnedView } from '../../../../shared/agent/skills/learned-view.ts';
import type { RecipeFix } from '../../../../shared/agent/skills/recipe.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { FoundFix } from '../../../agent/loop/links.ts';
import { inQuotes, logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { changeLearned, type Conclusion, learned, withMarks } from './learned-file.ts';
import { MIN_PROBLEM_CHARS, mostAlike, problemWords } from './problems.ts';
import { keepable, shareable } from './shareable.ts';

const log = logger('learned');

const MAX_CONCLUSIONS = 200;
const LIMITS = { fix: 700, query: 200, logged: 80 };
const ID_CHARS = 12;
const APP_WORDS = 4;
const PROBLEM_MARK = 'p:';
const MISSES_ALLOWED = 1;

/** They are in the title of every page, so they tell no two apart. */
const BROWSER_FRAME = wordSet(
  'chrome msedge edge firefox brave opera browser google new tab window home page',
);

function appKey(app: string | null | undefined): string {
  return problemWords(app).split(' ').slice(0, APP_WORDS).join(' ');
}

function sameApp(first: string, second: string): boolean {
  if (!first || !second) return true;
  const words = (key: string) => new Set(key.split(' ').filter((word) => !BROWSER_FRAME.has(word)));
  const [one, other] = [words(first), words(second)];
  return one.size && other.size ? !one.isDisjointFrom(other) : one.size === other.size;
}

function findConclusion(
  conclusions: readonly Conclusion[],
  failure: string,
  tool = '',
  app = '',
): Conclusion | null {
  const problem = problemWords(failure);
  if (problem.length < MIN_PROBLEM_CHARS) return null;
  const key = appKey(app);
  const fitting = conclusions.filter(
    (known) => (!known.tool || !tool || known.tool === tool) && sameApp(known.app, key),
  );
  return mostAlike(problem, fitting);
}

export function recallConclusion(failure: string, tool: string, app: string): Conclusion | null {
  return findConclusion(learned().conclusions, failure, tool, app);
}

/** Null when it is refused: in incognito, when it says too little, or when the user removed it before. */
export function addConclusion(
  found: Omit<FoundFix, 'tool' | 'app'> & { tool?: string; app?: string; origin: string; runId: string },
  now = new Date(),
): Conclusion | null {
  if (isIncognito()) return null;
  const { tool = '', app = '', patchId, origin, runId } = found;
  const { conclusions, forgotten } = learned();
  const problem = problemWords(found.problem);
  const fix = keepable(found.fix, LIMITS.fix);
  if (problem.length < MIN_PROBLEM_CHARS || fix.length < MIN_PROBLEM_CHARS) return null;
  const removed = forgotten.flatMap((mark) =>
    mark.startsWith(PROBLEM_MARK) ? [{ problem: mark.slice(PROBLEM_MARK.length) }] : [],
  );
  if (mostAlike(problem, removed)) return null;

  const query = shareable(found.query, LIMITS.query);
  const fresh = {
    fix,
    from: origin,
    runId,
    at: now.toISOString(),
    misses: 0,
    ...(query && { query }),
    ...(patchId && { patchId }),
  };
  const known = findConclusion(conclusions, problem, tool, app);
  if (known) {
    const refreshed = { ...known, ...fresh };
    changeLearned({ conclusions: conclusions.map((each) => (each === known ? refreshed : each)) });
    return refreshed;
  }
  const id = `c-${randomUUID().slice(0, ID_CHARS)}`;
  const added: Conclusion = { id, problem, tool, app: appKey(app), uses: 0, ...fresh };
  const ranked = [added, ...conclusions].toSorted(
    (first, second) => second.uses - first.uses || second.at.localeCompare(first.at),
  );
  changeLearned({ conclusions: ranked.slice(0, MAX_CONCLUSIONS) });
  return added;
}

/** One that fails more often than it helps is dropped. */
export function noteConclusionUsed(id: string, proved: boolean): void {
  const conclusions = learned().conclusions.flatMap((known) => {
    if (known.id !== id) return [known];
    const used = { ...known, uses: known.uses + 1, misses: known.misses + (proved ? 0 : 1) };
    if (used.misses <= MISSES_ALLOWED || used.misses <= used.uses - used.misses) return [used];
    log.info(`dropped a fix that stopped working: ${inQuotes(cutText(known.problem, LIMITS.logged))}`);
    return [];
  });
  if (learned().conclusions.some((known) => known.id === id)) changeLearned({ conclusions });
}

export function conclusionFixes(): RecipeFix[] {
  return learned().conclusions.map(({ problem, fix, tool }) => ({ problem, fix, tool }));
}

export function conclusionsOfRun(runId: string): Conclusion[] {
  return learned().conclusions.filter((known) => known.runId === runId);
}

export function learnedView(): LearnedView {
  const latestFirst = learned().conclusions.toSorted((first, second) => second.at.localeCompare(first.at));
  return {
    conclusions: latestFirst.map(({ id, problem, fix, app, from, at, uses }) => ({
      id,
      problem,
      fix,
      app,
      from,
      learnedAt: at,
      uses,
    })),
  };
}

export function forgetLearned(id: string): LearnedView {
  const { conclusions, forgotten } = learned();
  const known = conclusions.find((each) => each.id === id);
  if (known) {
    changeLearned({
      conclusions: conclusions.filter((each) => each !== known),
      forgotten: withMarks([PROBLEM_MARK + known.problem], forgotten),
    });
  }
  return learnedView();
}
