// The window of the keyboard language picker, which opens beside the dictation bar.
import { centreOf, type Rect } from '../../../shared/geometry/rect.ts';
import { push } from '../../core/bridge/push.ts';
import { logger } from '../../core/log/logger.ts';
import { getPillWindow } from './bar/bar-window.ts';
import { pillRestingRect } from './bar/placement.ts';
import { createFloatingWindow, SingleWindow, whenLoaded } from './floating/floating-window.ts';
import { fadeInWindow } from './floating/opacity.ts';
import { clampInto, panelHeight, workAreaNear } from './floating/work-area.ts';

const WIDTH = 300;
const LEAST_HEIGHT = 160;
const MOST_HEIGHT = 480;
const GAP_TO_BAR = 10;
const EDGE_MARGIN = 8;

/** On the side of the bar that has more room. */
function placement(wantedHeight: number): Rect {
  const bar = getPillWindow();
  const anchor = bar?.isVisible() ? bar.bounds() : pillRestingRect();
  const centre = centreOf(anchor);
  const area = workAreaNear(centre);
  const height = panelHeight(wantedHeight, LEAST_HEIGHT, MOST_HEIGHT, area);
  const opensAbove = centre.y > centreOf(area).y;
  const y = opensAbove ? anchor.y - height - GAP_TO_BAR : anchor.y + anchor.height + GAP_TO_BAR;
  return clampInto(area, { x: centre.x - WIDTH / 2, y, width: WIDTH, height }, EDGE_MARGIN);
}

const panel = new SingleWindow(() => {
  const created = createFloatingWindow({
    name: 'language-panel',
    logName: 'language',
    route: '/language-panel',
    bounds: placement(MOST_HEIGHT),
    focusable: true,
  });
  created.on('blur', hideLanguagePanel);
  return created;
});

const getLanguagePanelWindow = panel.get;
export const isLanguagePanelOpen = panel.isVisible;

function showLanguagePanel(): void {
  const target = panel.ensure();
  if (target.isCrashed()) target.load({ route: '/language-panel' });
  target.setBounds(placement(target.bounds().height));
  whenLoaded(target, () => {
    target.bringForward();
    fadeInWindow(target);
    push(target, 'langpanel:opened');
  });
}

export function hideLanguagePanel(): void {
  if (isLanguagePanelOpen()) getLanguagePanelWindow()?.hide();
}

/** Closes the picker when it is open. */
export function openLanguagePicker(reason: string): void {
  if (isLanguagePanelOpen()) return hideLanguagePanel();
  logger('language').info(`picker opened — ${reason}`);
  showLanguagePanel();
}

export function setLanguagePanelHeight(height: number): void {
  const target = getLanguagePanelWindow();
  if (!target) return;
  const wanted = placement(height);
  const current = target.bounds();
  if (wanted.height !== current.height || wanted.y !== current.y) target.setBounds(wanted);
}
