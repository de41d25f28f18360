// The card's wishes for the mouse and the keyboard. Its window has neither until it asks.
import { useSyncExternalStore } from 'react';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { dorvane } from '../../../kit/bridge.ts';

/** Each time the person gives the card the keyboard. */
type KeyboardGift = object;

const giftChanged = new Emitter();
let gift: KeyboardGift | undefined;
let wantsMouse = false;

function ask(mouse: boolean, keyboard: KeyboardGift | undefined): void {
  wantsMouse = mouse;
  gift = keyboard;
  giftChanged.emit();
  void dorvane.notch.setInteractive(mouse, keyboard !== undefined);
}

/** Leaves the wish for the keyboard as it is. */
export const wantMouse = (wanted: boolean) => ask(wanted, gift);

/** Only for what the person does to get it: never because the card has something to ask. */
export const takeInput = () => ask(true, {});

export const releaseInput = () => ask(false, undefined);

/** For who goes on in another program. */
export function giveKeyboardBack(): void {
  if (gift) ask(wantsMouse, undefined);
}

export function useKeyboardGift(): KeyboardGift | undefined {
  return useSyncExternalStore(giftChanged.on, () => gift);
}
