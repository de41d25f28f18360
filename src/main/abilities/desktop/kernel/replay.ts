// Nothing calls it yet: runs recorded steps through a kernel again, with scripted adapters and a scripted clock.
import type { StateFingerprint } from './action-proof.ts';
import type { AdapterContext, AdapterId } from './adapter-ranks.ts';
import type { Action, ActResult } from './adapter.ts';
import { Kernel, type KernelEvent } from './kernel.ts';

export interface ReplayStep {
  action: Action;
  context?: AdapterContext;
  result: ActResult;
  before?: StateFingerprint;
  after?: StateFingerprint;
}

/** @public Nothing calls it yet */
export async function replay(
  steps: readonly ReplayStep[],
  ids: readonly AdapterId[],
): Promise<KernelEvent[]> {
  const timeline: KernelEvent[] = [];
  for (const [index, { action, context, result, before, after }] of steps.entries()) {
    const looks = [before, after];
    const adapters = ids.map((id) => ({
      id,
      act: async () => result,
      observe: async () => looks.shift() ?? null,
    }));
    const kernel = new Kernel({ adapters, now: () => 1000 + 10 * index, freshnessMs: 0 });
    await kernel.perform(action, context);
    timeline.push(...kernel.timeline());
  }
  return timeline;
}
