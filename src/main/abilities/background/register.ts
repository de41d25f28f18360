// The agent's own browser, and its tools for chats and inside other apps. See docs/abilities/background-browser.md.
import { registerTools } from '../../agent/tools/registry.ts';
import { backgroundBrowserInMenus } from '../../shell/menus/menu-slots.ts';
import { refreshTrayMenu } from '../../shell/menus/tray.ts';
import { backgroundBrowser } from '../credentials/use/inject.ts';
import { appToolSpecs } from './apps/tools.ts';
import { fillSecret, listPages } from './browser/pages.ts';
import { backgroundMode, onBackgroundChange } from './browser/running.ts';
import { backgroundTools } from './browser/tools.ts';
import { chatToolSpecs } from './chat/app-chat.ts';
import { openWatch, registerWatch } from './watch/watch-window.ts';

export { startIntegrations } from './apps/start.ts';
export { stopBackgroundBrowser } from './browser/take-over.ts';

export function registerBackground(): void {
  registerTools([...backgroundTools, ...chatToolSpecs, ...appToolSpecs]);
  registerWatch();
  backgroundBrowserInMenus.fill({ mode: backgroundMode, openWatch });
  onBackgroundChange(refreshTrayMenu);
  backgroundBrowser.fill({
    listPages,
    fill: ({ pageId, control, expectedName }, value) => fillSecret(pageId, control, value, expectedName),
  });
}
