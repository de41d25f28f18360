// Lends the keyboard to a window that is never focused otherwise, and gives it back to the program that had it.
// Windows would hand it to whatever lies behind, which may be another panel of ours.
import type { AppWindow } from '../../../platform/windows.ts';
import { isWindows } from '../machine/os.ts';
import { activateWindow, getForegroundWindow } from '../win32/focus.ts';

/** By the borrowing window, the one that had the keyboard before. */
const lenders = new WeakMap<AppWindow, number>();

/** Calls `take`, which shows the window: at once, or on Windows once it is known who has the keyboard now. */
export async function lendKeyboard(target: AppWindow, take: () => void): Promise<void> {
  if (isWindows() && !target.isFocused()) {
    const front = await getForegroundWindow();
    if (front) lenders.set(target, front.hwnd);
  }
  take();
}

export function returnKeyboard(target: AppWindow): void {
  const lender = lenders.get(target);
  const hadKeyboard = target.isFocused();
  lenders.delete(target);
  target.setFocusable(false);
  // The user may have gone on in another program meanwhile.
  if (lender && hadKeyboard) void activateWindow(lender);
}
