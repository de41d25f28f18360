// When the agent card shows, and the line on it that comes before any run's own.
import type { Timer } from '../../../shared/basics/time.ts';
import { said, type Sayable } from '../../../shared/language/said.ts';
import { isActive } from '../../core/lifecycle/activity.ts';
import { meetState } from '../../personal/meetings/session/state.ts';
import { restNotch, showNotch } from '../../shell/panels/card/card-window.ts';
import { sendToNotch } from '../../shell/panels/card/state.ts';
import { agentDesk } from '../../agent/runs/desk/desk.ts';
import { keptRequests } from './kept-requests.ts';

export const NOT_CAUGHT_MS = 2500;

let hearing: Sayable = '';
let clearing: Timer | undefined;

/** A card that listens, asks who is in a call, says what became of the words or holds a request stays on an empty desk. */
export function restCardIfIdle(): void {
  const { askingWhosHere } = meetState();
  const isIdle = agentDesk().runs.length === 0 && !isActive('agentListening') && !hearing;
  if (isIdle && !askingWhosHere && keptRequests().length === 0) restNotch();
}

export function showOrRestCard(): void {
  if (agentDesk().runs.length > 0 || keptRequests().length > 0) showNotch();
  else restCardIfIdle();
}

/** The empty text clears the line. One that is given a time goes by itself, and the card with it. */
export function showHearing(line: Sayable, forMs?: number): void {
  clearTimeout(clearing);
  hearing = line;
  sendToNotch('agent:hearing', line);
  if (forMs === undefined) return;
  clearing = setTimeout(clearHearing, forMs).unref();
}

export function clearHearing(): void {
  showHearing('');
  restCardIfIdle();
}

/** Whoever was shown "Listening" is told why nothing comes of it. */
export function tellNotCalled(): void {
  showHearing(said('That did not sound like “Hey Dorvane”'), NOT_CAUGHT_MS);
}

export function tellKept(): void {
  sendToNotch('agent:kept-speech-changed', keptRequests());
  showOrRestCard();
}
