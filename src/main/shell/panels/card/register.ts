// The channels and slots of the agent card's window.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { asNumber, asRecord, isFiniteNumber, requireString } from '../../../../shared/basics/records.ts';
import { type Point, readRect } from '../../../../shared/geometry/rect.ts';
import { handle, listen } from '../../../core/bridge/handle.ts';
import { activities } from '../../../core/lifecycle/activity.ts';
import { pointerFollowers } from '../../hotkeys/slots.ts';
import { settingsEffects } from '../../../core/store/settings-effects.ts';
import { setChromeHovered } from '../floating/opacity.ts';
import { applyAgentAppearance, getNotchWindow, notchHasContent, noteFirstPaint } from './card-window.ts';
import * as drag from './drag.ts';
import { setNotchHeight } from './height.ts';
import { setNotchInteractive, setNotchRegions } from './mouse.ts';

function withPoint(action: (point: Point) => void) {
  return (x: unknown, y: unknown) => {
    if (isFiniteNumber(x) && isFiniteNumber(y)) action({ x, y });
  };
}

export function registerCardWindow(): Unsubscribe[] {
  return [
    handle('notch:resize', (height) => {
      setNotchHeight(asNumber(height));
      // A page that has measured itself has drawn, also on a host that cannot tell.
      noteFirstPaint();
    }),
    handle('notch:interactive', (hold: unknown, keyboard: unknown) => {
      setChromeHovered(getNotchWindow(), hold === true);
      setNotchInteractive(hold === true, keyboard === true);
    }),
    handle('notch:grab', withPoint(drag.grabNotchAt)),
    handle('notch:move', withPoint(drag.moveNotchTo)),
    handle('notch:commit-position', () => {
      drag.releaseNotchGrab();
      drag.commitNotchPosition();
    }),
    handle('notch:dock', (spot) => drag.dockNotch(requireString(spot, 'The spot'))),
    listen('notch:regions', (regions) => {
      const { shell, bar } = asRecord(regions);
      setNotchRegions({ shell: readRect(shell), bar: readRect(bar) });
    }),
    pointerFollowers.fill('agentCard', {
      press: drag.notchMouseDown,
      move: drag.notchMouseMove,
      release: drag.notchMouseUp,
    }),
    settingsEffects.fill('agentCardAppearance', applyAgentAppearance),
    activities.fill('agentCardContent', notchHasContent),
  ];
}
