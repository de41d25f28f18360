// A virtual desktop of the agent's own, so that the windows which it opens stay out of the user's way. Runs that
// overlap share one: the first to open switches, and the last to leave switches back.
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { asString } from '../../../../shared/basics/records.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { whileInjecting } from '../../../core/input/echo-gate.ts';
import { inputLibrary, type InputLibrary } from '../../../core/input/input-library.ts';
import { pressKeys } from '../../../core/input/library-keys.ts';
import { logger } from '../../../core/log/logger.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { query } from '../../../core/win32/helper.ts';
import { readTexts } from '../../../core/win32/replies.ts';
import { allFloatingWindows, forEachWindow } from '../../../shell/panels/floating/floating-window.ts';

const log = logger('desktops');

const SWITCH_SETTLE_MS = 700;
/** Windows drops a switch that is asked for in the middle of another. */
const BETWEEN_SWITCHES_MS = 250;

let openCount = 0;
let switchCount = 0;
/** Desktops are never closed, since the user may want the windows on them. Each new one is added at the right end. */
let desktopsMade = 0;
/** The desktop that the user was on; empty when Windows named none. */
let home = '';
let policy: (() => boolean) | undefined;
const inTurn = oneAtATime();

export function setDesktopPolicy(mayUseOwnDesktop: () => boolean): void {
  policy = mayUseOwnDesktop;
}

export function onOwnDesktop(): boolean {
  return openCount > 0;
}

export function desktopSwitches(): number {
  return switchCount;
}

function policyAllows(): boolean {
  try {
    return policy?.() === true;
  } catch {
    return false;
  }
}

/** The desktops from left to right, and the one that shows. Windows lists none until a second one has been made. */
async function readDesktops(): Promise<{ ids: string[]; current: string }> {
  const reply = await query('desktops');
  return { ids: readTexts(reply?.ids), current: asString(reply?.current) };
}

/** How many desktops the user's lies to the left; negative when it is to the right. */
async function distanceFromHome(): Promise<number> {
  const { ids, current } = await readDesktops();
  // With nothing to go by, the user was on the last of their own.
  if (!ids.includes(current)) return desktopsMade;
  return ids.indexOf(current) - Math.max(0, ids.indexOf(home));
}

function pressDesktopKey(library: InputLibrary, name: 'd' | 'left' | 'right'): Promise<void> {
  const keys = ['meta', 'control', name];
  return whileInjecting({ keys: keys.length }, () => pressKeys(library, keys));
}

/** True when the agent is on its own desktop afterwards. */
export function openAgentDesktop(): Promise<boolean> {
  return inTurn(async () => {
    if (!capabilityOn('virtual-desktops')) return false;
    if (!policyAllows()) {
      log.info('not switching — the agent works where the user is');
      return false;
    }
    if (openCount === 0 && !(await switchToNewDesktop())) return false;
    openCount++;
    return true;
  });
}

async function switchToNewDesktop(): Promise<boolean> {
  const library = inputLibrary();
  if (!library) return false;
  try {
    home = (await readDesktops()).current;
    await pressDesktopKey(library, 'd');
    desktopsMade++;
    await sleep(SWITCH_SETTLE_MS);
    forEachWindow(allFloatingWindows(), (own) => own.showOnAllDesktops?.());
    log.info(`the agent is working on a desktop of its own (switch ${++switchCount} since launch)`);
    return true;
  } catch (error) {
    log.error('could not open a desktop for the agent:', error);
    return false;
  }
}

export function leaveAgentDesktop(): Promise<void> {
  return inTurn(async () => {
    if (openCount === 0 || --openCount > 0) return;
    const library = inputLibrary();
    if (!library) return;
    try {
      const distance = await distanceFromHome();
      for (let left = Math.abs(distance); left > 0; left--) {
        await pressDesktopKey(library, distance > 0 ? 'left' : 'right');
        await sleep(left > 1 ? BETWEEN_SWITCHES_MS : SWITCH_SETTLE_MS);
      }
      log.info(`handed the screen back to the user (switch ${++switchCount} since launch)`);
    } catch (error) {
      log.error("could not switch back to the user's desktop:", error);
    }
  });
}
