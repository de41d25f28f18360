// The channels and slots of the sessions window.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { readRect } from '../../../../shared/geometry/rect.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { activities } from '../../../core/lifecycle/activity.ts';
import { sendToNotch } from '../card/state.ts';
import {
  hideSessions,
  isSessionsOpen,
  setSessionsHeight,
  toggleSessions,
  watchSessionsVisibility,
} from './sessions-window.ts';

export function registerSessionsWindow(): Unsubscribe[] {
  return [
    handle('sessions:toggle', (button) => toggleSessions(readRect(button))),
    handle('sessions:close', hideSessions),
    handle('sessions:open', isSessionsOpen),
    handle('sessions:resize', (height) => setSessionsHeight(asNumber(height))),
    activities.fill('sessionsList', isSessionsOpen),
    watchSessionsVisibility((visible) => sendToNotch('sessions:visible', visible)),
  ];
}
