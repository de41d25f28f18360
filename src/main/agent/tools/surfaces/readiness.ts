// Which ways of acting on this computer work right now. Each is asked within a small budget, so that a slow one
// never holds up the start of a run.
import { within } from '../../../../shared/basics/time.ts';
import { fillPlaceholders, type Said, said, type Sayable } from '../../../../shared/language/said.ts';

export interface ProbeAnswer {
  ready: boolean;
  reason?: Sayable;
  /** What is wrong, for the person: a sentence without a word of the trade. */
  plainly?: Said;
  /** Nobody expects it: this system never has it, or the user has not set it up. */
  isMissing?: boolean;
}

export interface SurfaceProbe {
  id: string;
  /** Shown to the model and on the run's card. */
  label: string;
  budgetMs: number;
  ask(): Promise<ProbeAnswer>;
}

export interface SurfaceReadiness {
  id: string;
  label: string;
  state: 'ready' | 'unavailable' | 'unknown';
  /** Null when ready. */
  reason: Sayable | null;
  ms: number;
  plainly?: Said;
  isMissing?: boolean;
}

export interface Readiness {
  surfaces: SurfaceReadiness[];
  ms: number;
}

const ACTING_SURFACES = ['chrome', 'windows', 'pixels'];

/** A probe that misses its budget is not stopped: what it learns may still arrive later. */
async function runProbe(probe: SurfaceProbe): Promise<SurfaceReadiness> {
  const { id, label, budgetMs } = probe;
  const startedAt = Date.now();
  const answer = await within(budgetMs, Promise.try(probe.ask), null).catch(() => null);
  const ms = Date.now() - startedAt;
  if (!answer)
    return { id, label, state: 'unknown', reason: said('did not answer within {n} ms', { n: budgetMs }), ms };
  if (answer.ready) return { id, label, state: 'ready', reason: null, ms };
  const { reason = '', plainly, isMissing } = answer;
  return {
    id,
    label,
    state: 'unavailable',
    reason: reason || said('not available on this machine'),
    ms,
    ...(plainly && { plainly }),
    ...(isMissing && { isMissing }),
  };
}

export async function prepareSurfaces(probes: readonly SurfaceProbe[]): Promise<Readiness> {
  const startedAt = Date.now();
  const surfaces = await Promise.all(probes.map(runProbe));
  return { surfaces, ms: Date.now() - startedAt };
}

/** Asks once more the surfaces that did not answer in time. */
export async function retryUnknown(snapshot: Readiness, probes: readonly SurfaceProbe[]): Promise<Readiness> {
  const unknown = unknownSurfaces(snapshot).map((surface) => surface.id);
  if (unknown.length === 0) return snapshot;
  const again = probes.filter((probe) => unknown.includes(probe.id));
  const retried = await prepareSurfaces(again);
  return {
    surfaces: snapshot.surfaces.map((surface) => surfaceOf(retried, surface.id) ?? surface),
    ms: snapshot.ms + retried.ms,
  };
}

function unknownSurfaces(snapshot: Readiness): SurfaceReadiness[] {
  return snapshot.surfaces.filter((surface) => surface.state === 'unknown');
}

function surfaceOf(snapshot: Readiness, id: string): SurfaceReadiness | null {
  return snapshot.surfaces.find((surface) => surface.id === id) ?? null;
}

export function isReady(snapshot: Readiness, id: string): boolean {
  return surfaceOf(snapshot, id)?.state === 'ready';
}

/** A surface that did not answer counts as perhaps usable. */
export function canActOnAnything(snapshot: Readiness): boolean {
  return snapshot.surfaces.some(({ id, state }) => ACTING_SURFACES.includes(id) && state !== 'unavailable');
}

/**
 * For the model: what should work here and is not ready. Empty when everything is. That the user's browser is away, and
 * what nobody expects here, it is told elsewhere.
 */
export function readinessBlock(snapshot: Readiness): string {
  const lines = snapshot.surfaces
    .filter(({ id, state, isMissing }) => state !== 'ready' && id !== 'chrome' && !isMissing)
    .map(({ label, state, reason }) => {
      const why = fillPlaceholders(reason ?? '');
      return state === 'unavailable'
        ? `- ${label}: NOT available — ${why}. Do not plan around it.`
        : `- ${label}: unknown — ${why}. Check it with a tool before you rely on it; do not assume either way.`;
    });
  return lines.length > 0 ? ['Control surfaces on this machine right now:', ...lines].join('\n') : '';
}

export function readinessSummary({ surfaces, ms }: Readiness): string {
  return `${surfaces.map(({ id, state }) => `${id} ${state}`).join(', ')} (${ms} ms)`;
}
