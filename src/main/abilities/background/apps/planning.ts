// Plans one operation, chooses its way into the app, and checks afterwards whether it happened.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { Action } from '../../desktop/kernel/adapter.ts';
import type {
  AppIntegration,
  AppState,
  FallbackStep,
  OperationArgs,
  OperationProof,
  Risk,
} from './integration.ts';
import { validateArgs } from './operation-args.ts';
import { operationFor } from './registry.ts';

export interface OperationPlan {
  integration: string;
  version: string;
  operation: string;
  risk: Risk;
  /** The person has to confirm it. */
  confirm: boolean;
  /** What the app itself is asked for. */
  native: Action & { kind: 'domain'; operation: string; args: OperationArgs; label: string };
  fallback: FallbackStep[];
  proves: OperationProof;
  args: OperationArgs;
  /** What is said when the proof holds. */
  expectation: string;
}

export type Planned = { ok: true; plan: OperationPlan } | { ok: false; refused: string };

export const needsConfirmation = (risk: Risk): boolean => risk === 'irreversible';

/** Whether a version serves what was written for another. */
export function compatible(wanted: string, offered: string): boolean {
  const [needs, has] = [wanted, offered].map((version) => /^\s*(\d+)\.(\d+)/.exec(version));
  return Boolean(needs && has && needs[1] === has[1] && Number(has[2]) >= Number(needs[2]));
}

export function planOperation(
  integration: AppIntegration,
  wanted: string,
  given: UnknownRecord,
  wantedVersion?: string,
): Planned {
  const { id, title, version, operations } = integration;
  if (wantedVersion !== undefined && !compatible(wantedVersion, version)) {
    const refused = `${title} speaks version ${version} and this was written for ${wantedVersion} — refusing rather than guessing at the difference`;
    return { ok: false, refused };
  }
  const operation = operationFor(integration, wanted.trim());
  if (!operation) {
    const names = operations.map(({ name }) => name).join(', ') || 'nothing';
    return {
      ok: false,
      refused: `${title} has no operation called "${wanted.trim()}". It can do: ${names}`,
    };
  }
  const { name, risk, proves } = operation;
  const checked = validateArgs(operation.args, given);
  if (!checked.ok) return { ok: false, refused: `${title}.${name}: ${checked.refused}` };
  const { args } = checked;
  return {
    ok: true,
    plan: {
      integration: id,
      version,
      operation: name,
      risk,
      confirm: needsConfirmation(risk),
      native: { kind: 'domain', operation: name, args, label: `${id}.${name}` },
      fallback: operation.fallback(args),
      proves,
      args,
      expectation: proves.describe(args),
    },
  };
}

export interface OperationRoute {
  how: 'native' | 'keyboard' | 'none';
  actions: (OperationPlan['native'] | FallbackStep)[];
  /** For the model. */
  why: string;
}

/** `semantic`: the app can be asked itself. `keyboard`: the steps by hand may be taken. */
export function routeFor(
  { integration, operation, native, fallback, proves }: OperationPlan,
  { semantic, keyboard }: { semantic: boolean; keyboard: boolean },
): OperationRoute {
  if (semantic) {
    const why = `${integration} can do this itself, and can say whether it worked`;
    return { how: 'native', actions: [native], why };
  }
  if (fallback.length === 0) {
    const why = `${operation} has no keyboard equivalent, and ${integration} is not connected`;
    return { how: 'none', actions: [], why };
  }
  if (!keyboard) return { how: 'none', actions: [], why: `nothing here can reach ${integration} right now` };
  return {
    how: 'keyboard',
    actions: fallback,
    why: `${integration} is not connected, so this goes through the keyboard — slower, and only ${proves.key} will prove it`,
  };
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
