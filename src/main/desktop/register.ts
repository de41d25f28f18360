// The agent's use of the desktop.
import { pointerLink } from '../agent/tools/surfaces/desktop-links.ts';
import { cursorAvailable } from './pointer/cursor.ts';

export function registerDesktop(): void {
  pointerLink.fill({ cursorAvailable });
}
