// Plans one operation, and checks afterwards whether it happened.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type {
  AppIntegration,
  AppState,
  IntegrationOperation,
  OperationArgs,
  OperationProof,
} from './integration.ts';
import { validateArgs } from './operation-args.ts';
import { capabilityLines, operationFor } from './registry.ts';

export interface OperationPlan {
  operation: IntegrationOperation;
  args: OperationArgs;
}

export type Planned = { ok: true; plan: OperationPlan } | { ok: false; refused: string };

export function planOperation(integration: AppIntegration, wanted: string, given: UnknownRecord): Planned {
  const { title } = integration;
  const operation = operationFor(integration, wanted.trim());
  if (!operation) {
    const offered = capabilityLines(integration).join('; ') || 'nothing';
    return {
      ok: false,
      refused: `${title} has no operation called "${wanted.trim()}". It can do: ${offered}`,
    };
  }
  const checked = validateArgs(operation.args, given);
  if (!checked.ok) return { ok: false, refused: `${title}.${operation.name}: ${checked.refused}` };
  return { ok: true, plan: { operation, args: checked.args } };
}

export interface ProofVerdict {
  proved: boolean;
  why: string;
}

export function checkProof(
  { key, must, expected, describe }: OperationProof,
  args: OperationArgs,
  before: AppState | null,
  after: AppState | null,
): ProofVerdict {
  const unproved = (why: string): ProofVerdict => ({ proved: false, why });
  const proved = (): ProofVerdict => ({ proved: true, why: describe(args) });
  if (!after) return unproved(`could not read ${key} afterwards, so nothing is proved`);
  const now = after[key];
  if (must === 'absent') return now === undefined ? proved() : unproved(`${key} is still there (${now})`);
  if (now === undefined) return unproved(`the application did not report ${key}, so nothing is proved`);
  if (must === 'changed') {
    const then = before?.[key];
    if (then === undefined)
      return unproved(`${key} was not read before the action, so a change cannot be shown`);
    return then === now ? unproved(`${key} is unchanged (${now})`) : proved();
  }
  const wanted = expected?.(args) ?? '';
  const [shown, asked] = [JSON.stringify(now), JSON.stringify(wanted)];
  if (must === 'equals') return now === wanted ? proved() : unproved(`${key} is ${shown}, not ${asked}`);
  return wanted && now.includes(wanted) ? proved() : unproved(`${key} (${shown}) does not contain ${asked}`);
}
