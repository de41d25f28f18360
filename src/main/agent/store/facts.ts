// What the agent has learned: its facts, which are stored, and its recipes, which last until the program quits.
import type { Recipe } from '../../../shared/agent/skills/recipe.ts';
import { isIncognito } from '../../core/store/incognito.ts';
import { changeAgentFile, readAgentFile, type AgentFact } from './agent-file.ts';

const MAX_FACTS = 300;

let recipeBook: readonly Recipe[] = [];

export function listFacts(): AgentFact[] {
  return readAgentFile().memory;
}

/** Keeps the most used, and among equals the most recent. */
export function writeFacts(facts: readonly AgentFact[]): AgentFact[] {
  const ranked = facts.toSorted(
    (first, second) => second.hits - first.hits || Date.parse(second.updatedAt) - Date.parse(first.updatedAt),
  );
  return changeAgentFile({ memory: ranked.slice(0, MAX_FACTS) }).memory;
}

export function listRecipes(): readonly Recipe[] {
  return recipeBook;
}

export function writeRecipes(recipes: readonly Recipe[]): readonly Recipe[] {
  if (!isIncognito()) recipeBook = recipes;
  return recipeBook;
}
