// Clicking and hovering in a page, by script or with the real pointer.
import { asNumber, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { quoting } from '../../../../shared/agent/step-words.ts';
import { containsPoint, type Point, type Rect } from '../../../../shared/geometry/rect.ts';
import { unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { pressedInPage } from '../../../agent/loop/pressed-in-page.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { dipToPhysical, pointText } from '../../desktop/pointer/coordinates.ts';
import { clickRect } from '../../desktop/pointer/cursor.ts';
import { agentClicked } from '../../overlay/bridge.ts';
import { browserCommand } from '../bridge/commands.ts';
import { clickInTab, clickRefusal, type ElementTarget } from '../pages/click.ts';
import { aimOnDesktop, locate, readLocation } from '../pages/locate.ts';
import { type Aim, alongAxis, cellIn, describeGrid, type Grid, NO_SIZE } from '../pages/page-points.ts';
import { BROWSES, aimOf, browser, NO_REASON } from './page-command.ts';

const REGION_MS = 10_000;
const USUAL_GRID_SIDE = 8;

/** `clickRect` takes physical pixels, and a page's point is logical. An empty box has its corner as its centre. */
function clickPoint(point: Point) {
  return clickRect({ ...dipToPhysical(point), w: 0, h: 0 });
}

/** When the element is not there at all, the helper's reason says more than the first failure. */
async function clickWithDesktopPointer(target: ElementTarget, failure: string): Promise<ToolResult> {
  const { location, error } = await locate(target);
  if (!location) return failed(error ?? failure);
  const aim = aimOnDesktop(location);
  if (!aim.ok) {
    return failed(
      `${failure}\nThe desktop pointer could not be used instead: ${aim.reason}.\nTry page.scroll to bring it into view, or a different ref from page.state.`,
    );
  }
  const clicked = await clickPoint(aim.point);
  if (!clicked.ok) {
    return failed(
      `${failure}\nThe desktop pointer was tried instead and also failed: ${clicked.error ?? NO_REASON}.`,
    );
  }
  return {
    ok: true,
    text: `the page would not take a scripted click, so the real pointer was moved to ${pointText(aim.point)} and clicked "${location.name || 'it'}" there. Check the next page state actually changed before trusting this.`,
  };
}

const CLICK_STEP = quoting('click "{name}"', 'click on the page', 'label', 'text');

const click: Tool = {
  name: 'page.click',
  summary: serverPrompt('tool.page.click', 1),
  args: '{ "ref": 7 } or { "text": "Publish", "role": "button" }',
  step: CLICK_STEP,
  inTab: 'changes',
  actionClass: 'write',
  verifier: unverified('a click can land and do nothing, so only the page afterwards shows what it did'),
  lane: 'browser',
  tabScoped: true,
  paths: 'none',
  lock: 'none',
  app: 'browser',
  sends: 'presses',
  pressed: (args) => pressedInPage(aimOf(args, 'text', 'role', 'selector')),
  refuses: async (args) => clickRefusal(aimOf(args).tabId),
  async run(args, { holdsMachine }) {
    const target = aimOf(args, 'text', 'role', 'selector');
    const refusal = await clickRefusal(target.tabId);
    if (refusal) return failed(refusal);
    const clicked = await clickInTab(target, holdsMachine);
    if (clicked.ok) {
      const { submitted, opened } = asRecord(clicked.data);
      const text = `clicked via ${clicked.method}: ${JSON.stringify(clicked.data)}`;
      if (opened) {
        const where = 'That opened a tab of its own. Pass its tabId to the page tools to work there.';
        return { ok: true, text: `${text}\n${where}`, openedTab: true };
      }
      return { ok: true, text, ...(submitted === true && { submitted }) };
    }
    const failure = clicked.error ?? NO_REASON;
    return clicked.method === 'extension' ? failed(failure) : clickWithDesktopPointer(target, failure);
  },
};

const hover: Tool = {
  name: 'page.hover',
  summary: serverPrompt('tool.page.hover', 1),
  args: '{ "ref": 7 } or { "text": "More" }',
  step: CLICK_STEP,
  inTab: 'changes',
  actionClass: 'write',
  verifier: unverified('only the page afterwards shows what appeared'),
  lane: 'browser',
  paths: 'none',
  ...BROWSES,
  run: (args) => browser('page.hover', aimOf(args, 'text')),
};

function gridOf(args: UnknownRecord): Grid {
  return {
    columns: num(args.columns, USUAL_GRID_SIDE),
    rows: num(args.rows, USUAL_GRID_SIDE),
    bottomUp: Boolean(args.bottomUp),
    rightToLeft: Boolean(args.rightToLeft),
  };
}

/** The part of a region that a call asks for; null when it asks for none. */
function spotOf(args: UnknownRecord): { what: string; within(bounds: Rect): Aim } | null {
  if (args.column != null && args.row != null) {
    const cell = { column: num(args.column, 0), row: num(args.row, 0) };
    return {
      what: `cell ${cell.column},${cell.row}`,
      within: (bounds) => cellIn(bounds, gridOf(args), cell),
    };
  }
  if (args.fraction == null) return null;
  const fraction = num(args.fraction, 0);
  const orientation = args.orientation === 'vertical' ? 'vertical' : 'horizontal';
  return {
    what: `${Math.round(fraction * 100)}% along`,
    within: (bounds) => alongAxis(bounds, fraction, orientation),
  };
}

function aimInRegion(region: UnknownRecord, client: Point): Aim {
  const location = readLocation(region);
  const { innerWidth: width, innerHeight: height } = location.window;
  // A region can be taller than the viewport, and above the viewport lie the browser's own buttons.
  return aimOnDesktop({
    ...location,
    client,
    onScreen: containsPoint({ x: 0, y: 0, width, height }, client),
  });
}

const grid: Tool = {
  name: 'page.grid',
  summary: serverPrompt('tool.page.grid', 1),
  args: '{ "selector": "wc-chess-board", "columns": 8, "rows": 8, "column": 4, "row": 6, "bottomUp": true } or { "selector": ".timeline", "fraction": 0.25 }',
  step: 'click on the page',
  inTab: 'changes',
  actionClass: 'unknown',
  verifier: unverified('the surface is only drawn, so nothing says what the click hit'),
  // It always uses the real pointer, so it takes its turn at the screen in background work too.
  lane: 'foreground',
  paths: 'none',
  ...BROWSES,
  async run(args) {
    const spot = spotOf(args);
    const params = { ...aimOf(args, 'selector', 'text'), background: spot === null };
    const { ok, result, error } = await browserCommand('page.region', params, REGION_MS);
    if (!ok) return failed(error || 'could not find that region');
    const region = asRecord(result);
    const { x, y, width, height } = asRecord(region.bounds);
    const bounds = { x: asNumber(x), y: asNumber(y), width: asNumber(width), height: asNumber(height) };
    if (bounds.width <= 0) return failed(NO_SIZE);

    const name = asString(region.name) || str(args.selector);
    if (!spot) {
      const text = `"${name}" is ${describeGrid(bounds, gridOf(args))}.\nCall again with column and row to click a cell, or fraction to click along it.`;
      return { ok: true, text };
    }
    const inPage = spot.within(bounds);
    const aim = inPage.ok ? aimInRegion(region, inPage.point) : inPage;
    if (!aim.ok) return failed(aim.reason);
    const clicked = await clickPoint(aim.point);
    if (!clicked.ok) return failed(`the pointer could not reach it — ${clicked.error ?? NO_REASON}`);
    agentClicked(clicked.landed.x, clicked.landed.y);
    return {
      ok: true,
      text: `clicked ${spot.what} of "${name}" with the real pointer at ${pointText(aim.point)}. Nothing confirms that landed where you meant — read the surface again before relying on it.`,
    };
  },
};

export const pointerTools = [click, hover, grid];
