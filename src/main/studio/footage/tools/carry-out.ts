// Applies a plan for a tool's call.
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { applyPlan, type PlanResult, telemetryFor } from '../plan/apply-plan.ts';
import type { EditPlan } from '../request/edit-plan.ts';
import { persistTelemetry } from '../store/edl-store.ts';
import type { FootageCache } from '../store/footage-cache.ts';
import { type Call, limitsOf, Refusal } from './target.ts';

/** With a record of its model calls. `wholly` ends it at the first step that cannot be done. */
export async function carryOutPlan(
  edl: EDL,
  cache: FootageCache,
  plan: EditPlan,
  request: string,
  call: Call,
  wholly = false,
): Promise<PlanResult> {
  const limits = limitsOf(call);
  const telemetry = telemetryFor(edl);
  const result = await applyPlan(edl, cache, plan, request, { ...limits, telemetry, wholly });
  persistTelemetry(edl, telemetry);
  if (call.context.signal.aborted) throw new Refusal('stopped.');
  return result;
}
