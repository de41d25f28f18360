// The Quillet key makes the dictation that it starts a code request, without a spoken cue.
import { MINUTE_MS } from '../../../shared/basics/time.ts';

const KEY_ARM_MS = 10 * MINUTE_MS;

let armedAt = 0;

export function armQuilletKey(): void {
  armedAt = Date.now();
}

export function disarmQuilletKey(): void {
  armedAt = 0;
}

export function quilletKeyArmed(): boolean {
  return armedAt !== 0 && Date.now() - armedAt < KEY_ARM_MS;
}
