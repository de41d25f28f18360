// The small window beside the dictation bar that shows how the naming of a song is going.
import { platform } from '../../../../platform/current.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import type { Rect } from '../../../../shared/geometry/rect.ts';
import { type Sayable } from '../../../../shared/language/said.ts';
import type { SongCircle } from '../../../../shared/song/listening.ts';
import { push } from '../../../core/bridge/push.ts';
import { logger } from '../../../core/log/logger.ts';
import { getPillWindow } from '../../../shell/panels/bar/bar-window.ts';
import { createFloatingWindow, SingleWindow } from '../../../shell/panels/floating/floating-window.ts';
import { setChromeMouse } from '../../../shell/panels/floating/mouse.ts';
import { revealInactive } from '../../../shell/panels/floating/opacity.ts';
import { clampInto, workAreaNear } from '../../../shell/panels/floating/work-area.ts';

const WIDTH = 340;
const HEIGHT = 132;
const GAP_ABOVE_BAR = 12;
const BOTTOM_OFFSET = 96;
/** How long a result stays. */
const RESULT_MS = 7000;

let hideTimer: Timer | undefined;
let lastStatus: SongCircle | undefined;

/** Above the bar, or below it where there is no room; without a bar, near the bottom of the primary display. */
export function songCircleRect(): Rect {
  const size = { width: WIDTH, height: HEIGHT };
  const bar = getPillWindow();
  if (!bar?.isVisible()) {
    const area = platform().screen.primaryDisplay().workArea;
    return {
      x: Math.round(area.x + (area.width - WIDTH) / 2),
      y: Math.round(area.y + area.height - HEIGHT - BOTTOM_OFFSET),
      ...size,
    };
  }
  const { x, y, width, height } = bar.bounds();
  const area = workAreaNear({ x: x + Math.round(width / 2), y });
  const above = y - HEIGHT - GAP_ABOVE_BAR;
  const top = above >= area.y ? above : y + height + GAP_ABOVE_BAR;
  return clampInto(area, { x: x + width / 2 - WIDTH / 2, y: top, ...size }, 0);
}

const circle = new SingleWindow(() => {
  const created = createFloatingWindow({
    name: 'song-circle',
    route: '/song-circle',
    bounds: songCircleRect(),
    focusable: false,
  });
  setChromeMouse(created, true, false);
  created.on('loaded', () => {
    if (lastStatus) push(created, 'song:circle', lastStatus);
  });
  return created;
});

/** A result takes the circle away after a while, unless something else is shown before. */
function showSongCircle(status: SongCircle): void {
  lastStatus = status;
  clearTimeout(hideTimer);
  try {
    const target = circle.ensure();
    target.setBounds(songCircleRect());
    if (!target.isLoading()) push(target, 'song:circle', status);
    revealInactive(target);
  } catch (error) {
    return logger('song').error('could not open the recognising circle:', error);
  }
  if (status.phase !== 'working') hideTimer = setTimeout(hideSongCircle, RESULT_MS).unref();
}

function hideSongCircle(): void {
  clearTimeout(hideTimer);
  lastStatus = undefined;
  if (circle.isVisible()) circle.get()?.hide();
}

export function songStatus(text: Sayable, phase: SongCircle['phase']): void {
  showSongCircle({ text, phase });
}
