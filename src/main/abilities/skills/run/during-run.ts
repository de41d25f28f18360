// Where a run meets the user's skills and what earlier runs have taught.
import type { RunSession } from '../../../agent/loop/session.ts';
import type { FinishedBatch } from '../../../agent/loop/slots.ts';
import { USER_SKILL_LIMITS } from '../../../../shared/agent/skills/user-skill.ts';
import { logger } from '../../../core/log/logger.ts';
import { fixNote } from '../learning/problems.ts';
import { userSkills } from '../own/user-skills.ts';
import { recipeBlock } from '../recipes/block.ts';
import { markRecipesUsed, recallFix, recallRecipes } from '../recipes/book.ts';

const log = logger('agent');

export function briefRecipes({ briefing, task }: RunSession): void {
  const recipes = recallRecipes(task.about, task.earlierRuns);
  markRecipesUsed(recipes);
  briefing.recipes = recipes;
  briefing.experience = recipeBlock(recipes);
  briefing.hasOthersWords = recipes.some(({ howTo }) => howTo);
}

export async function briefUserSkills({ briefing, task }: RunSession): Promise<void> {
  briefing.experience += await userSkills.forTask(task.about);
  const fitting = await userSkills.search(task.about, USER_SKILL_LIMITS.topK);
  briefing.hasOthersWords ||= fitting.some(({ source, origin }) => source === 'user' && origin);
}

/** The way past the batch's latest failure, when an earlier run found one. */
export function knownFix(run: RunSession, { steps }: FinishedBatch): string | null {
  const failed = steps.findLast(({ ok, error }) => !ok && error);
  const fix = failed?.error ? recallFix(failed.error, failed.tool) : null;
  if (!fix) return null;
  log.info('an earlier run found a way past this failure');
  return fixNote(fix);
}
