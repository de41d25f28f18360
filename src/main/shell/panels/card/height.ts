// Grows and shrinks the card's window to the height that its page asks for.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { logger } from '../../../core/log/logger.ts';
import { evaluateMouse } from './mouse.ts';
import { maxHeight, minHeight, positionFor } from './placement.ts';
import { currentCard, publishAnchor, stopGrowth, type Card } from './state.ts';

const log = logger('notch');

const GROW_MS = 200;
const GROW_MIN_MS = 90;
const GROW_FRAME_MS = 16;

/** Puts the window in its stored place at the wanted height, at once. */
export function settle(card: Card): void {
  stopGrowth(card);
  card.wantedHeight = clamp(card.wantedHeight, minHeight(), maxHeight());
  card.window.setBounds(positionFor(card.wantedHeight));
  publishAnchor(card);
  evaluateMouse(card);
}

function growTo(card: Card, target: number, limit: number): void {
  const from = card.window.bounds().height;
  if (Math.abs(target - from) <= 1) return settle(card);
  stopGrowth(card);
  const duration = Math.max(GROW_MIN_MS, Math.round(GROW_MS * Math.min(1, Math.abs(target - from) / limit)));
  const startedAt = Date.now();
  card.growth = setInterval(() => {
    const left = 1 - (Date.now() - startedAt) / duration;
    try {
      if (card.window.isClosed()) stopGrowth(card);
      else if (left <= 0) settle(card);
      else card.window.setBounds(positionFor(Math.round(from + (target - from) * (1 - left ** 3))));
    } catch {
      stopGrowth(card);
    }
  }, GROW_FRAME_MS).unref();
}

export function setNotchHeight(height: number): void {
  const card = currentCard();
  if (!card) return;
  const limit = maxHeight(card.window.bounds());
  card.wantedHeight = Math.round(clamp(height, minHeight(), limit));
  if (height > limit) {
    log.info(`the card wanted ${Math.round(height)}px and the limit is ${limit}px — it will scroll inside`);
  }
  // A dragged card takes its new height when it is dropped.
  if (!card.dragged) growTo(card, card.wantedHeight, limit);
}
