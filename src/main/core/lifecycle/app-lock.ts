// The flag that dictation, the agent and the floating windows test: true while a required update is pending.
import { OrderedSlots } from '../../../shared/basics/slot.ts';

let locked = false;

export function appLocked(): boolean {
  return locked;
}

export function setAppLocked(value: boolean): void {
  locked = value;
}

/**
 * Told when the lock comes or goes, after the flag has changed.
 * - agentListening: on locking, stops with the reason "an update is required".
 * - bar: goes to rest, which hides it while locked; on unlocking, only when it is always shown.
 * - agentCard: hides on locking; on unlocking, goes to rest unless the desk holds a run.
 */
export const lockEffects = new OrderedSlots<
  'agentListening' | 'bar' | 'agentCard',
  (locked: boolean) => void
>('lockEffects', ['agentListening', 'bar', 'agentCard']);
