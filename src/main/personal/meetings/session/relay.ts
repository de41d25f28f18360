// Shows the state of the meeting: on the bar, on the card, in the main window and in the tray's menu.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import type { MeetPhase, MeetView } from '../../../../shared/meetings/view.ts';
import { agentFront } from '../../../agent/runs/slots.ts';
import { toMainWindow } from '../../../core/windows/main-window.ts';
import { refreshTrayMenu } from '../../../shell/menus/tray.ts';
import { keepPillForMeeting, sendToPill } from '../../../shell/panels/bar/bar-window.ts';
import { sendToNotch } from '../../../shell/panels/card/state.ts';
import { onMeetView } from './state.ts';

/** As long as the bar shows its last line. */
const LAST_LINE_MS = 4 * SECOND_MS;

let resting: Timer | undefined;

/** The bar has said all there is to say in these. */
const SETTLED: readonly MeetPhase[] = ['ready', 'offered'];

/**
 * With the meeting goes its bar, which would have said what became of it. An error may be an old one, of a side that
 * could not be recorded.
 */
function sayLastLine({ error, status }: MeetView, before: MeetPhase): void {
  const text = SETTLED.includes(before) ? '' : status || error;
  if (text) sendToPill('transcript:status', { text, phase: status ? 'done' : 'failed' });
  clearTimeout(resting);
  resting = setTimeout(() => keepPillForMeeting(false), text ? LAST_LINE_MS : 0).unref();
}

function showPhase(view: MeetView, before: MeetPhase): void {
  if (view.phase === 'idle') sayLastLine(view, before);
  else {
    clearTimeout(resting);
    keepPillForMeeting(true);
  }
  refreshTrayMenu();
}

export function relayMeetView(): Unsubscribe {
  let [phase, asking]: [MeetView['phase'], boolean] = ['idle', false];
  return onMeetView((view) => {
    sendToPill('meet:view', view);
    sendToNotch('meet:view', view);
    toMainWindow('meet:view', view);
    if (view.phase !== phase) {
      const before = phase;
      phase = view.phase;
      showPhase(view, before);
    }
    if (view.askingWhosHere === asking) return;
    asking = view.askingWhosHere;
    if (asking) agentFront.current?.showCard();
    else agentFront.current?.restCard();
  });
}
