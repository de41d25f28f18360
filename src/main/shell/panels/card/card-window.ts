// The agent card's window: making it, showing it and putting it away.
import type { AppWindow } from '../../../../platform/windows.ts';
import { endDrag } from './drag.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { appLocked } from '../../../core/lifecycle/app-lock.ts';
import { createFloatingWindow, raiseOwnChrome } from '../floating/floating-window.ts';
import { setChromeMouse } from '../floating/mouse.ts';
import { endCinema, opacityOf, revealInactive, setOpacity } from '../floating/opacity.ts';
import { hideSessions } from '../sessions/sessions-window.ts';
import { settle } from './height.ts';
import { focusIfHeld, setNotchInteractive } from './mouse.ts';
import { minHeight, positionFor } from './placement.ts';
import { adoptCard, currentCard, publishAnchor, sendToNotch, stopGrowth, type Card } from './state.ts';

const log = logger('notch');

const FIRST_PAINT_WAIT_MS = 1000;
const FADE_OUT_MS = 140;
const FADE_FRAME_MS = 16;
/** Taller than its least height by more than this, the card shows more than its bar. */
const CONTENT_MARGIN = 4;

const pageLost = new Emitter();

/** The page, and with it the agent's microphone, is gone. */
export const onCardPageLost = pageLost.on;

/** A window shown before its page has drawn would flash. */
export function noteFirstPaint(card = currentCard()): void {
  if (!card || card.firstPaint) return;
  card.firstPaint = true;
  if (card.pendingShow) showNotch();
}

/** The new page holds neither the mouse nor the keyboard, and has yet to be told its size. */
function forgetPage(card: Card): void {
  endDrag(card);
  setNotchInteractive(false, false);
  pageLost.emit();
  publishAnchor(card);
}

function createCard(): Card {
  const window = createFloatingWindow({ name: 'notch', route: '/notch', bounds: positionFor(minHeight()) });
  const card = adoptCard(window);
  setChromeMouse(window, true, true);
  window.on('crashed', () => forgetPage(card));
  window.on('blur', () => sendToNotch('notch:keyboard-lost'));
  window.on('painted', () => noteFirstPaint(card));
  setTimeout(() => {
    if (card.firstPaint || window.isClosed()) return;
    log.info('the card never reported a first paint — showing it anyway');
    noteFirstPaint(card);
  }, FIRST_PAINT_WAIT_MS).unref();
  return card;
}

const ensureCard = () => currentCard() ?? createCard();

export function createNotchWindow(): AppWindow {
  return ensureCard().window;
}

export function getNotchWindow(): AppWindow | undefined {
  return currentCard()?.window;
}

function stopFade(card: Card): void {
  clearInterval(card.fade);
  card.fade = undefined;
}

/** Called on every change of the desk, so it leaves a growth, a drag and a screenshot's opacity alone. */
export function showNotch(): void {
  if (appLocked()) return hideNotch();
  const card = ensureCard();
  card.pendingShow = !card.firstPaint;
  if (card.pendingShow) return;
  if (card.fade) setOpacity(card.window, 1);
  stopFade(card);
  if (!card.growth && !card.dragged) settle(card);
  if (!card.window.isVisible()) {
    revealInactive(card.window);
    focusIfHeld(card);
  }
  raiseOwnChrome();
  endCinema();
}

function fadeOut(card: Card): void {
  const { window } = card;
  const from = opacityOf(window);
  const startedAt = Date.now();
  function finish(): void {
    stopFade(card);
    window.hide();
    setOpacity(window, 1);
  }
  card.fade = setInterval(() => {
    const left = 1 - (Date.now() - startedAt) / FADE_OUT_MS;
    try {
      if (left > 0) return setOpacity(window, from * left);
    } catch {
      // Without the fade it goes at once.
    }
    finish();
  }, FADE_FRAME_MS).unref();
}

export function hideNotch(): void {
  const card = currentCard();
  if (!card) return;
  card.pendingShow = false;
  setNotchInteractive(false, false);
  stopGrowth(card);
  stopFade(card);
  fadeOut(card);
  hideSessions();
}

export function restNotch(): void {
  if (getSettings().showAgentAlways) showNotch();
  else hideNotch();
}

export function notchHasContent(): boolean {
  const window = getNotchWindow();
  return window !== undefined && window.isVisible() && window.bounds().height > minHeight() + CONTENT_MARGIN;
}

export function applyAgentAppearance(): void {
  const card = currentCard();
  if (card) settle(card);
}
