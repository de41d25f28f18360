// The card's wishes for the mouse and the keyboard. Its window has neither until it asks.
import { dorvane } from '../../../kit/bridge.ts';

let wantsKeyboard = false;

/** Leaves the wish for the keyboard as it is. */
export function wantMouse(wanted: boolean): void {
  void dorvane.notch.setInteractive(wanted, wantsKeyboard);
}

export function takeInput(): void {
  wantsKeyboard = true;
  wantMouse(true);
}

export function releaseInput(): void {
  wantsKeyboard = false;
  wantMouse(false);
}
