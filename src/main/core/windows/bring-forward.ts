// Windows lets a program take the keyboard only right after a key or a click of its own, and a shortcut is none. The helper
// can bring our window forward all the same.
import { platform } from '../../../platform/current.ts';
import { activateWindow } from '../win32/focus.ts';

export function startBringingForward(): void {
  platform().windows.onShown?.((handle) => void activateWindow(handle));
}
