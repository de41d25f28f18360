// The feedback card's window: where it sits, and showing and hiding it.
import { platform } from '../../../../platform/current.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import type { Timer } from '../../../../shared/basics/time.ts';
import type { FeedbackShow } from '../../../../shared/feedback/card.ts';
import type { RunEnding } from '../../../../shared/feedback/feedback-ask.ts';
import type { FeedbackTrigger } from '../../../../shared/feedback/report.ts';
import type { ScreenBox } from '../../../../shared/focus/focus-context.ts';
import type { Rect } from '../../../../shared/geometry/rect.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { push } from '../../../core/bridge/push.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { visibleMainWindow } from '../../../core/windows/main-window.ts';
import { createFloatingWindow, SingleWindow, whenLoaded } from '../../panels/floating/floating-window.ts';
import { setChromeMouse } from '../../panels/floating/mouse.ts';
import { fadeInWindow } from '../../panels/floating/opacity.ts';

const inWords = wordedBy({ 'Dorvane feedback': 'ملاحظاتك على Dorvane' });

const WIDTH = 392;
const MIN_HEIGHT = 200;
const FIRST_HEIGHT = 360;
const MAX_HEIGHT = 560;
const MARGIN = 16;
const UNTOUCHED_MS = 90_000;

export interface EndedRun {
  id: string;
  /** What was asked for, in a line. */
  task: string;
  outcome: RunEnding;
  /** "tool:code", most frequent first. */
  failureCodes: string[];
}

interface Presentation {
  show: FeedbackShow;
  /** Kept with the show: another run may end before the user sends. */
  run?: EndedRun;
}

let waiting: Presentation | undefined;
let current: Presentation | undefined;
let untouched: Timer | undefined;

/** In the bottom corner where the interface's lines end. */
export function cardPlacement(wantedHeight: number, workArea: Rect, isArabic: boolean): Rect {
  const height = Math.round(
    Math.min(Math.max(wantedHeight, MIN_HEIGHT), MAX_HEIGHT, workArea.height - 2 * MARGIN),
  );
  const x = isArabic ? workArea.x + MARGIN : workArea.x + workArea.width - WIDTH - MARGIN;
  return {
    x: Math.round(x),
    y: Math.round(workArea.y + workArea.height - height - MARGIN),
    width: WIDTH,
    height,
  };
}

function placementFor(height: number): Rect {
  const { screen } = platform();
  return cardPlacement(
    height,
    screen.displayNearest(screen.pointer()).workArea,
    uiLanguageOf(getSettings()) === 'ar',
  );
}

/** Whether the card would lie over that part of the desktop. */
export function covers({ x, y, width, height }: Rect): boolean {
  const place = placementFor(MAX_HEIGHT);
  const overlapsX = x < place.x + place.width && x + width > place.x;
  return overlapsX && y < place.y + place.height && y + height > place.y;
}

/** The same for a part of the screen in physical pixels. */
export function coversOnScreen({ x, y, w, h }: ScreenBox): boolean {
  const { screen } = platform();
  const from = screen.toLogical({ x, y });
  const to = screen.toLogical({ x: x + w, y: y + h });
  return covers({ ...from, width: to.x - from.x, height: to.y - from.y });
}

const card = new SingleWindow(() => {
  const created = createFloatingWindow({
    name: 'feedback',
    title: inWords('Dorvane feedback'),
    route: '/feedback',
    bounds: placementFor(FIRST_HEIGHT),
    focusable: true,
  });
  setChromeMouse(created, false);
  created.on('closed', hideCard);
  return created;
});

export const cardWindow = card.get;
export const isCardOpen = card.isVisible;

/** Undefined while the card is hidden. */
export function currentPresentation(): Presentation | undefined {
  return current;
}

/** Whether there is a card to place. */
export function setCardHeight(height: number): boolean {
  const target = card.get();
  if (!target) return false;
  const now = target.bounds();
  const wanted = placementFor(height);
  if (wanted.height !== now.height || wanted.x !== now.x || wanted.y !== now.y) target.setBounds(wanted);
  return true;
}

export function noteCardTouched(): void {
  clearTimeout(untouched);
}

export function hideCard(): void {
  clearTimeout(untouched);
  waiting = undefined;
  current = undefined;
  card.get()?.hide();
}

function revealWaiting(target: AppWindow): void {
  if (!waiting) return;
  current = waiting;
  waiting = undefined;
  setCardHeight(target.bounds().height);
  push(target, 'feedback:show', current.show);
  clearTimeout(untouched);
  if (current.show.automatic) {
    // Nobody asked for it, so it must not take the keyboard from what the user is doing.
    target.show();
    untouched = setTimeout(hideCard, UNTOUCHED_MS).unref();
  } else {
    target.bringForward();
  }
  fadeInWindow(target);
}

export function presentCard(
  trigger: FeedbackTrigger,
  { automatic, run }: { automatic: boolean; run?: EndedRun },
): void {
  const settings = getSettings();
  const show: FeedbackShow = {
    trigger,
    uiLanguage: uiLanguageOf(settings),
    hotkey: settings.hotkey || 'ctrl',
    hotkeyMode: settings.hotkeyMode === 'toggle' ? 'toggle' : 'hold',
    canScreenshot: visibleMainWindow() !== undefined,
    runId: run?.id ?? null,
    task: run?.task ?? '',
    automatic,
  };
  const target = card.ensure();
  waiting = { show, run };
  whenLoaded(target, () => revealWaiting(target));
}

export function openFeedbackCard(trigger: 'manual' | 'voice' = 'manual'): void {
  presentCard(trigger, { automatic: false });
}
