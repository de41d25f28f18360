// Nothing calls it yet: roughly how large a prompt is, and whether it still names the things that the steps named.
import type { RunStep } from '../../../../shared/agent/run.ts';

const TOKEN = /[A-Za-z]{1,4}|\d{1,3}|\n|\S/gu;
const ADDRESS = /https?:\/\/[^\s"'<>)\]]+/g;
const LONG_WORD = /\b[A-Za-z0-9][\w-]{7,}\b/g;

export function estimateTokens(text: string): number {
  return text.match(TOKEN)?.length ?? 0;
}

/** Web addresses, then words long enough to be an id; each once. */
function identifiersIn(text: string): string[] {
  return [...new Set([...(text.match(ADDRESS) ?? []), ...(text.match(LONG_WORD) ?? [])])];
}

/** @public Nothing calls it yet */
export function missingIdentifiers(text: string, steps: readonly Pick<RunStep, 'summary'>[]): string[] {
  const named = identifiersIn(steps.map(({ summary }) => summary).join('\n'));
  return named.filter((identifier) => !text.includes(identifier));
}
