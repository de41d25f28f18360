// Whether the person is at the computer.
import { platform } from '../../../../../platform/current.ts';
import { orElse } from '../../../../../shared/basics/attempt.ts';

/** After so many seconds without a key or the mouse, the person is away. */
const AWAY_AFTER_S = 300;

function isAway(idleSeconds: number, locked: boolean): boolean {
  return locked || idleSeconds >= AWAY_AFTER_S;
}

export function personIsAway(): boolean {
  const { power } = platform();
  return orElse(() => isAway(power.idleSeconds(), power.isLocked()), false);
}
