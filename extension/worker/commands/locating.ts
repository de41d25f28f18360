// Where an element is in its window, for a click with the real pointer.
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { sleep } from '../../../src/shared/basics/time.ts';
import type { Point } from '../../../src/shared/geometry/rect.ts';
import { type Frame, Page, targetOf } from '../frames.ts';
import { bringForward, poll, type Tab, tabFor } from '../tabs.ts';

const COME_FORWARD_MS = 1500;
/** A scroll takes a moment to pass from an embedded frame to the page around it. */
const SCROLL_ARRIVES_MS = 120;

async function isInFront({ id }: Tab): Promise<boolean> {
  const { active, windowId } = await tabFor({ tabId: id });
  return active && (await chrome.windows.get(windowId)).focused;
}

/** Where a frame's own 0,0 lies in the page. */
async function cornerOf(page: Page, { path }: Frame): Promise<Point | null> {
  const corner = { x: 0, y: 0 };
  for (const [depth, index] of path.entries()) {
    const parent = page.frames.find((frame) => frame.path.join() === path.slice(0, depth).join());
    const offset = parent && (await page.ask(parent, 'frameCorner', index));
    if (!offset) return null;
    corner.x += offset.x;
    corner.y += offset.y;
  }
  return corner;
}

/** Brings the tab to the front, unless the work is in the background: then the answer says that it is not there. */
export async function locate(params: UnknownRecord) {
  const page = await Page.of(params);
  const target = targetOf(params);
  const frame = await page.frameWith(target);
  const mayComeForward = params.background !== true;
  if (mayComeForward) await bringForward(page.tab);
  const inFront = await poll(mayComeForward ? COME_FORWARD_MS : 0, () => isInFront(page.tab));

  await page.ask(frame, 'place', target);
  await sleep(SCROLL_ARRIVES_MS);
  // The pointer hits what is drawn.
  await page.drawn();
  const { client: inFrame, bounds, reason, ...about } = await page.ask(frame, 'place', target);
  const corner = await cornerOf(page, frame);
  const inPage = ({ x, y }: Point) => ({ x: x + (corner?.x ?? 0), y: y + (corner?.y ?? 0) });
  const client = inPage(inFrame);
  const geometry = await page.ask(page.top, 'windowGeometry');
  const { innerWidth, innerHeight } = geometry.window;
  const hindrances = [
    !inFront && 'its tab is not in front, so the pointer would hit something else',
    !corner && 'it is in an embedded frame whose place on the page is not known',
    reason,
  ];
  return {
    ...geometry,
    ...about,
    client,
    bounds: { ...bounds, ...inPage(bounds) },
    zoom: await chrome.tabs.getZoom(page.tab.id).catch(() => null),
    onScreen: client.x >= 0 && client.y >= 0 && client.x < innerWidth && client.y < innerHeight,
    reason: hindrances.find(Boolean) || undefined,
  };
}
