// A run's failed steps as tool names and codes, without anything that the steps did or saw.
import { asString } from '../basics/records.ts';
import { signalSlug } from './slug.ts';

const TOOL_NAME_CHARS = 64;
const CODE_CHARS = 40;
const MAX_ROLLUP_ITEMS = 24;

/** What telemetry may read of a run's step. */
export interface StepFacts {
  tool: string;
  ok: boolean;
  ms?: number;
  errorCode?: string;
}

export interface ToolFailure {
  tool: string;
  code: string;
  n: number;
}

export function toolName(value: unknown): string {
  return asString(value)
    .trim()
    .toLowerCase()
    .replace(/[^a-z0-9._-]+/g, '_')
    .replace(/^[^a-z0-9]+/, '')
    .slice(0, TOOL_NAME_CHARS);
}

export function stepFailureCode(step: Pick<StepFacts, 'errorCode'>): string {
  return signalSlug(step.errorCode, CODE_CHARS) || 'no_code';
}

/** Most frequent first. */
export function toolFailureRollup(steps: readonly StepFacts[]): ToolFailure[] {
  const items = new Map<string, ToolFailure>();
  for (const step of steps) {
    const tool = toolName(step.tool);
    if (step.ok || !tool) continue;
    const code = stepFailureCode(step);
    const key = `${tool} ${code}`;
    const item = items.get(key);
    if (item) item.n++;
    else if (items.size < MAX_ROLLUP_ITEMS) items.set(key, { tool, code, n: 1 });
  }
  return [...items.values()].sort(
    (first, second) => second.n - first.n || first.tool.localeCompare(second.tool, 'en'),
  );
}
