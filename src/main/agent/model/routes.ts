// Which models a call may go to, in which order, and which of them have just stopped answering.
import type { ModelRole } from '../../../shared/agent/model-call.ts';
import { logger } from '../../core/log/logger.ts';
import type { Candidate } from '../../core/routes/ask-in-turn.ts';
import { deepseekChat } from '../../core/routes/model-routes.ts';
import { routes } from '../../core/routes/route-table.ts';

const log = logger('agent');

const STALL_COOLDOWN_MS = 90_000;

export interface AgentRoute extends Candidate {
  url: string;
  key: string;
  /** Its model may be sent images. */
  vision: boolean;
}

function agentRouteOrder(
  role: ModelRole,
  models: { execute: string; plan: string },
): Pick<AgentRoute, 'model' | 'vision'>[] {
  const execute = { model: models.execute, vision: true };
  const plan = { model: models.plan, vision: false };
  return role === 'plan' ? [plan, execute] : [execute, plan];
}

/** Empty until the user has signed in and agreed to the data policy. */
export function agentRoutes(role: ModelRole = 'execute'): AgentRoute[] {
  const { url, key } = deepseekChat();
  if (!key) return [];
  const { agentDeepseek: execute, agentPlanner: plan } = routes();
  return agentRouteOrder(role, { execute, plan }).map((entry) => ({
    via: 'agent',
    url,
    key,
    ...entry,
  }));
}

const stalledUntil = new Map<string, number>();

function isCoolingDown({ model }: AgentRoute): boolean {
  return (stalledUntil.get(model) ?? 0) > Date.now();
}

/** `name` is the model that really answers. */
export function noteStalled(route: AgentRoute, name: string): void {
  if (!isCoolingDown(route)) {
    const seconds = STALL_COOLDOWN_MS / 1000;
    log.warn(`${name} is not answering — asking the other model first for the next ${seconds}s`);
  }
  stalledUntil.set(route.model, Date.now() + STALL_COOLDOWN_MS);
}

export function noteAnswered({ model }: AgentRoute, name: string): void {
  if (stalledUntil.delete(model)) log.info(`${name} is answering again`);
}

export function resetStalls(): void {
  stalledUntil.clear();
}

export function coolingDownLast(candidates: readonly AgentRoute[]): AgentRoute[] {
  return candidates.toSorted((first, second) => Number(isCoolingDown(first)) - Number(isCoolingDown(second)));
}

export function visionHealth(): { ok: boolean; reason?: string } {
  const seeing = agentRoutes().filter((route) => route.vision);
  if (seeing.length === 0) {
    return {
      ok: false,
      reason:
        'no model that can see is configured — the backup model is text-only, so anything that depends on reading the screen cannot be checked',
    };
  }
  return seeing.every(isCoolingDown)
    ? {
        ok: false,
        reason: 'the model that can see stopped answering a moment ago and is in a 90-second cooldown',
      }
    : { ok: true };
}
