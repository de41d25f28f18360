// Hands the desktop's mouse events to those who follow the pointer.
import { noteFieldChange } from '../../../core/input/before-cursor.ts';
import { MOUSE_LEFT, MOUSE_RIGHT, type PointerEvent } from '../events.ts';
import { liveness, stampLiveness } from '../hook/liveness.ts';
import { fixKeys, learnKeys, pointerFollowers } from '../slots.ts';
import { currentDetectors } from './hold-keys.ts';
import { isProbablySelected, noteMouseDown, noteMouseUp } from './selecting.ts';
import { leaveTypedLetters } from './typed-letters.ts';

export function onGlobalMouseDown(event: PointerEvent): void {
  const { x, y, button } = event;
  liveness.lastHookEventAt = Date.now();
  noteMouseDown(event);
  learnKeys.current?.notePointer('click', { x, y }, button);
  currentDetectors().ctrlHold?.interrupt();
  const isOnOurPanel =
    button === MOUSE_LEFT && pointerFollowers.filled().some((window) => window.press({ x, y }));
  if (!isOnOurPanel) {
    noteFieldChange('click');
    leaveTypedLetters();
  }
  if (button === MOUSE_RIGHT) return fixKeys.current?.offerFix({ x, y });
  fixKeys.current?.dismissFixChip({ x, y });
}

export function onGlobalMouseUp(event: PointerEvent): void {
  noteMouseUp(event);
  if (event.button !== MOUSE_LEFT) return;
  if (isProbablySelected()) noteFieldChange();
  for (const window of pointerFollowers.filled()) window.release();
}

export function onGlobalMouseMove({ x, y }: PointerEvent): void {
  liveness.lastHookEventAt = stampLiveness(liveness.lastHookEventAt, Date.now());
  learnKeys.current?.notePointer('move', { x, y });
  for (const window of pointerFollowers.filled()) window.move({ x, y });
}

export function onGlobalWheel(): void {
  // Someone who only scrolls keeps the system busy too, and must not make the hook look dead.
  liveness.lastHookEventAt = Date.now();
  currentDetectors().ctrlHold?.interrupt();
}
