// Failures told apart by their words alone: what differs from one time to the next is left out.
import type { RunStep } from '../../../../shared/agent/run.ts';
import type { RecipeFix } from '../../../../shared/agent/skills/recipe.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { dropSecrets, keepable } from './shareable.ts';

const KEY_CHARS = 120;
const WORDS_CHARS = 200;
const FIX_CHARS = 200;
export const MIN_PROBLEM_CHARS = 8;
const MIN_WORD_CHARS = 3;
const SAME_PROBLEM = 0.6;
export const FIXES_KEPT = 4;

const LEAD = /^\s*failed(?:\s*\[[^\]]*\])?\s*:?/;
const LINK = /https?:\/\/\S*/g;
const HOST_WITH_PATH = /((?:[a-z\d-]+\.)+[a-z]{2,})\/\S*/g;
const WINDOWS_PATH = /\b[a-z]:\\[^\s"']*/g;
const QUOTED = /(["'“”‘’])[^\n]{0,200}?\1/g;
const NOT_LETTERS = /[^\p{L}\s]/gu;

/** The words of a failure in one run. */
export function problemKey(text: string | null | undefined): string {
  const words = dropSecrets(text ?? '')
    .toLowerCase()
    .replace(LEAD, '')
    .replace(LINK, ' ')
    .replace(WINDOWS_PATH, ' ')
    .replace(QUOTED, ' ')
    .replace(NOT_LETTERS, ' ');
  return collapseSpaces(words).slice(0, KEY_CHARS);
}

/** The words under which a failure is remembered. The host names the place, so it stays. */
export function problemWords(text: string | null | undefined): string {
  const words = dropSecrets(text ?? '')
    .toLowerCase()
    .replace(LEAD, '')
    .replace(LINK, ' ')
    .replace(HOST_WITH_PATH, '$1')
    .replace(WINDOWS_PATH, ' ')
    .replace(NOT_LETTERS, ' ');
  return collapseSpaces(words).slice(0, WORDS_CHARS);
}

const wordsIn = (key: string) => new Set(key.split(' ').filter((word) => word.length >= MIN_WORD_CHARS));

/** The share of the larger text's words that both have. */
function problemScore(first: string, second: string): number {
  const [one, other] = [wordsIn(first), wordsIn(second)];
  return one.size && other.size ? one.intersection(other).size / Math.max(one.size, other.size) : 0;
}

/** Of those that are the same problem, the most alike; the earlier among equals. */
export function mostAlike<Known extends { problem: string }>(
  problem: string,
  known: Iterable<Known>,
): Known | null {
  let best: { known: Known; score: number } | null = null;
  for (const candidate of known) {
    const score = problemScore(problem, candidate.problem);
    if (score >= SAME_PROBLEM && score > (best?.score ?? 0)) best = { known: candidate, score };
  }
  return best?.known ?? null;
}

/** That one command ends well says nothing of why another one failed. */
const tellsWayPast = (tool: string) => tool !== 'confirm' && !factsOf(tool)?.reachesAnyFile;

/** A long command is named by its beginning, from which nobody could give it again. */
export const isCutOff = ({ summary }: RunStep): boolean => summary.endsWith('…');

/** Failures that a later step of the same tool got past. */
export function fixesFromSteps(steps: readonly RunStep[]): RecipeFix[] {
  const fixes = new Map<string, RecipeFix | null>();
  for (const [index, step] of steps.entries()) {
    const { tool, ok, error, summary } = step;
    if (ok || !tellsWayPast(tool)) continue;
    const problem = problemKey(error || summary);
    if (problem.length < MIN_PROBLEM_CHARS || fixes.has(problem)) continue;
    const cure = steps.slice(index + 1).find((later) => later.ok && later.tool === tool && !isCutOff(later));
    fixes.set(problem, cure ? { problem, fix: keepable(cure.summary, FIX_CHARS), tool } : null);
  }
  return [...fixes.values()].filter((fix) => fix !== null).slice(0, FIXES_KEPT);
}

export function fixFor(failure: string, fixes: readonly RecipeFix[], tool = ''): RecipeFix | null {
  const problem = problemKey(failure);
  if (problem.length < MIN_PROBLEM_CHARS) return null;
  return mostAlike(
    problem,
    fixes.filter((fix) => !fix.tool || !tool || fix.tool === tool),
  );
}

export function fixNote({ fix }: RecipeFix): string {
  return `KNOWN FIX: this error was seen before and got past by: ${fix}. Try that first.`;
}
