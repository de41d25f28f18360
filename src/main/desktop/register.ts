// The agent's use of the desktop.
import { releaseSteps } from '../agent/loop/slots.ts';
import { registerTools } from '../agent/tools/registry.ts';
import { appIndex, pointerLink } from '../agent/tools/surfaces/desktop-links.ts';
import { FLAGS } from '../core/machine/flags.ts';
import { cachedApps, refreshApps } from './apps/app-index.ts';
import { cursorAvailable } from './pointer/cursor.ts';
import { releaseAll } from './pointer/held-input.ts';
import { windowsToolSpecs } from './tools/app-tools.ts';

export function registerDesktop(): void {
  if (FLAGS.winTools) registerTools(windowsToolSpecs);
  pointerLink.fill({ cursorAvailable });
  appIndex.fill({ cachedApps, refreshApps });
  releaseSteps.fill('heldInput', releaseAll);
}
