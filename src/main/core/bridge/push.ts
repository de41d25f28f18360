// Pushing state and events to the pages.
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import type { Pushes } from '../../../shared/bridge/contract.ts';

export function push<Channel extends keyof Pushes>(
  target: AppWindow | null | undefined,
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  if (target && !target.isClosed()) target.send(channel, payload);
}

/** Pushes to every window. One that is still loading misses it, and asks for its state when it starts. */
export function broadcastAll<Channel extends keyof Pushes>(
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  for (const target of platform().windows.all()) {
    if (!target.isLoading()) push(target, channel, ...payload);
  }
}
