// When the agent card shows, and the line on it that comes before any run's own.
import type { Timer } from '../../../shared/basics/time.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import { isActive } from '../../core/lifecycle/activity.ts';
import { meetState } from '../../personal/meetings/session/state.ts';
import { restNotch, showNotch } from '../../shell/panels/card/card-window.ts';
import { sendToNotch } from '../../shell/panels/card/state.ts';
import { agentDesk } from '../../agent/runs/desk/desk.ts';

let hearing: Sayable = '';
let clearing: Timer | undefined;

/** A card that is listening, asking who is in a call, or saying what became of the words, stays even with an empty desk. */
export function restCardIfIdle(): void {
  const { askingWhosHere } = meetState();
  if (agentDesk().runs.length === 0 && !isActive('agentListening') && !hearing && !askingWhosHere)
    restNotch();
}

export function showOrRestCard(): void {
  if (agentDesk().runs.length > 0) showNotch();
  else restCardIfIdle();
}

/** The empty text clears the line. One that is given a time goes by itself, and the card with it. */
export function showHearing(line: Sayable, forMs?: number, { canTryAgain = false } = {}): void {
  clearTimeout(clearing);
  hearing = line;
  sendToNotch('agent:hearing', line, canTryAgain);
  if (forMs === undefined) return;
  clearing = setTimeout(clearHearing, forMs).unref();
}

export function clearHearing(): void {
  showHearing('');
  restCardIfIdle();
}
