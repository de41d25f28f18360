// When the card's window takes the mouse and the keyboard. Elsewhere clicks fall through to what lies beneath.
import { platform } from '../../../../platform/current.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import type { CardRegions } from '../../../../shared/panels/card.ts';
import { lendKeyboard, returnKeyboard } from '../../../core/windows/lend-keyboard.ts';
import { setChromeMouse } from '../floating/mouse.ts';
import { setChromeHovered } from '../floating/opacity.ts';
import { cardTakesMouse, regionAt } from './geometry.ts';
import { currentCard, type Card } from './state.ts';

function isPointerOver({ window, regions }: Card, point?: Point): boolean {
  try {
    return (
      window.isVisible() && regionAt(point ?? platform().screen.pointer(), window.bounds(), regions) !== null
    );
  } catch {
    return false;
  }
}

export function evaluateMouse(card: Card, point?: Point): void {
  const pointer = isPointerOver(card, point);
  if (pointer !== card.hookOver) setChromeHovered(card.window, pointer);
  card.hookOver = pointer;
  const takes = cardTakesMouse({
    pointer,
    keyboard: card.keyboardHeld,
    dragging: card.hookPress !== undefined,
    rendererHold: card.rendererHold,
    measured: card.regions.shell !== null,
  });
  if (takes !== card.interactive) setChromeMouse(card.window, !takes, true);
  card.interactive = takes;
}

export function focusIfHeld({ window, keyboardHeld }: Card): void {
  if (keyboardHeld && window.isVisible()) window.bringForward();
}

function takeKeyboard(card: Card): void {
  void lendKeyboard(card.window, () => {
    if (!card.keyboardHeld) return;
    card.window.setFocusable(true);
    focusIfHeld(card);
  });
}

export function setNotchInteractive(hold: boolean, keyboard = false): void {
  const card = currentCard();
  if (!card) return;
  const wasHeld = card.keyboardHeld;
  card.rendererHold = hold;
  card.keyboardHeld = keyboard;
  // Only a new wish takes the focus. The pointer passing over the card is no reason to take it from another program.
  if (keyboard && !wasHeld) takeKeyboard(card);
  if (!keyboard && wasHeld) returnKeyboard(card.window);
  evaluateMouse(card);
}

export function setNotchRegions(regions: CardRegions): void {
  const card = currentCard();
  if (!card) return;
  card.regions = regions;
  evaluateMouse(card);
}
