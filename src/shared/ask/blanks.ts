// Questions with blanks to fill in: "Prepare me for my next call with {person}".
import { collapseSpaces } from '../text/strings.ts';

const SLOT = /\{([a-z][a-z\d_]*)\}/gi;

export function recipeSlots(text: string): string[] {
  return [...new Set(Array.from(text.matchAll(SLOT), ([, name = '']) => name))];
}

/** Null while a value is missing. */
export function fillRecipe(text: string, values: Readonly<Record<string, string>>): string | null {
  const valueOf = (name: string) => collapseSpaces((values[name] ?? '').replace(/[{}[\]]/g, ''));
  if (recipeSlots(text).some((name) => !valueOf(name))) return null;
  return text.replace(SLOT, (_slot, name: string) => valueOf(name));
}
