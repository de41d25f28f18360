// Asking the helper where things are: a tab's address, and an element's place on the desktop.
import { platform } from '../../../../platform/current.ts';
import {
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { readTabs } from '../../../../shared/browser/tabs.ts';
import { centreOf } from '../../../../shared/geometry/rect.ts';
import { browserCommand } from '../bridge/commands.ts';
import { type Aim, type PageLocation, pointerTargetFor } from './page-points.ts';

const LOCATE_MS = 8000;

/** A link is followed by its address, so no pointer is needed for it. */
export type NamedLocation = PageLocation & { name: string; isLink: boolean };

/** The tab that is named, or else the one in front, as it is at this moment. */
export async function presentTab(
  tabId: number | undefined,
): Promise<{ ok: true; tabId: number; url: string } | { ok: false; error: string }> {
  const { ok, result, error = 'no reason given' } = await browserCommand('tabs.list');
  if (!ok) return { ok, error };
  const tab = readTabs(result).find((open) => (tabId === undefined ? open.active : open.tabId === tabId));
  if (tab) return { ok, tabId: tab.tabId, url: tab.url };
  return {
    ok: false,
    error: tabId === undefined ? 'the browser has no window open' : `No tab with id: ${tabId}.`,
  };
}

export function readLocation({
  window,
  client,
  zoom,
  devicePixelRatio,
  onScreen,
  reason,
  name,
  isLink,
}: UnknownRecord): NamedLocation {
  const measure = (key: keyof PageLocation['window']) => asNumber(asRecord(window)[key]);
  return {
    window: {
      screenX: measure('screenX'),
      screenY: measure('screenY'),
      outerWidth: measure('outerWidth'),
      outerHeight: measure('outerHeight'),
      innerWidth: measure('innerWidth'),
      innerHeight: measure('innerHeight'),
    },
    client: { x: asNumber(asRecord(client).x, NaN), y: asNumber(asRecord(client).y, NaN) },
    zoom: isFiniteNumber(zoom) ? zoom : null,
    devicePixelRatio: asNumber(devicePixelRatio, NaN),
    onScreen: onScreen === true,
    reason: asString(reason),
    name: asString(name),
    isLink: isLink === true,
  };
}

/** `error` is the helper's, when it gave one. */
export async function locate(target: UnknownRecord): Promise<{ location?: NamedLocation; error?: string }> {
  const { ok, result, error } = await browserCommand('page.locate', target, LOCATE_MS);
  return ok && isRecord(result) && isRecord(result.window) ? { location: readLocation(result) } : { error };
}

/** By the scale of the display that most of the browser's window is on. */
export function aimOnDesktop(location: PageLocation): Aim {
  const { screenX: x, screenY: y, outerWidth: width, outerHeight: height } = location.window;
  const { scaleFactor } = platform().screen.displayNearest(centreOf({ x, y, width, height }));
  return pointerTargetFor(location, scaleFactor);
}
