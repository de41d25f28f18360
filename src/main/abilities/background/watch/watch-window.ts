// The Watch window: what the agent's own browser is doing, and the buttons that take it over and hand it back.
import { platform } from '../../../../platform/current.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import type { WatchState } from '../../../../shared/browser/watch.ts';
import { said } from '../../../../shared/language/said.ts';
import { backgroundPageLock } from '../../../agent/tools/sharing/resource-locks.ts';
import { heldSurfaces } from '../../../agent/tools/sharing/leases.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { push } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { brandIcon } from '../../../core/windows/brand-icon.ts';
import { forwardRendererLogs } from '../../../core/windows/renderer-logs.ts';
import { listPages, screenshot } from '../browser/pages.ts';
import { backgroundMode, onBackgroundChange } from '../browser/running.ts';
import { handBack, takeOver } from '../browser/take-over.ts';

const log = logger('watch');
const inWords = wordedBy({ 'Dorvane — Watch': 'Dorvane — متابعة الوكيل' });

const SIZE = { width: 980, height: 720 };
const FRAME_MS = 1500;
const NOBODY = said('nobody right now');
const USER = said('you (taken over)');

let current: AppWindow | null = null;
/** Outlasts the window, which then shows the same page again. */
let selected: number | null = null;
let refreshesUnderWay = 0;

async function watchState(): Promise<WatchState> {
  const pages = await listPages();
  const mode = backgroundMode();
  const drivers = new Map(heldSurfaces().map(({ surface, label }) => [surface, label]));
  if (!pages.some(({ id }) => id === selected)) selected = pages[0]?.id ?? null;
  return {
    mode,
    selected,
    pages: pages.map((page) => ({
      ...page,
      driver: mode === 'user' ? USER : (drivers.get(backgroundPageLock({ page: page.id })) ?? NOBODY),
    })),
  };
}

async function refresh(): Promise<void> {
  const target = current;
  if (!target) return;
  refreshesUnderWay += 1;
  try {
    const state = await watchState();
    push(target, 'watch:state', state);
    if (state.mode !== 'job' || state.selected === null) return;
    const picture = await screenshot(state.selected);
    if (!picture) return;
    const dataUrl = `data:image/jpeg;base64,${picture.toString('base64')}`;
    push(target, 'watch:frame', { page: state.selected, at: Date.now(), dataUrl });
  } catch (error) {
    log.warn('tick failed:', error);
  } finally {
    refreshesUnderWay -= 1;
  }
}

/** A busy browser can take longer than the time between two, which must not pile up. */
function refreshInTime(): void {
  if (refreshesUnderWay === 0) void refresh();
}

export function openWatch(): void {
  if (current) return current.bringForward();
  const created = platform().windows.create({
    name: 'watch',
    kind: 'framed',
    title: inWords('Dorvane — Watch'),
    bounds: SIZE,
    iconPath: brandIcon(),
  });
  current = created;
  forwardRendererLogs(created);
  const timer = setInterval(refreshInTime, FRAME_MS);
  const unfollow = onBackgroundChange(() => void refresh());
  created.on('loaded', () => created.bringForward());
  created.on('closed', () => {
    clearInterval(timer);
    unfollow();
    if (current === created) current = null;
  });
  created.load({ route: '/watch' });
}

function closeWatch(): void {
  current?.close();
}

export function registerWatch(): void {
  handle('watch:state', watchState);
  handle('watch:select', (page) => {
    selected = asNumber(page);
    void refresh();
  });
  handle('watch:take-over', takeOver);
  handle('watch:hand-back', handBack);
  handle('watch:close', closeWatch);
}
