// The floating windows of dictation: the bar, the language picker and the transcript clipboard.
import { platform } from '../../../platform/current.ts';
import { isAnythingOn, isActive } from '../../core/lifecycle/activity.ts';
import { getSettings } from '../../core/store/settings.ts';
import { getForegroundWindow, rectIsFullscreen } from '../../core/win32/focus.ts';
import { clipboardWindowKey, languagePanelKey, pointerFollowers } from '../hotkeys/slots.ts';
import { barInMenus } from '../menus/menu-slots.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { lockEffects } from '../../core/lifecycle/app-lock.ts';
import {
  applyBarAppearance,
  createPillWindow,
  getPillWindow,
  resetPillPosition,
  setPillActive,
  showPillAtRest,
} from './bar/bar-window.ts';
import { pillMouseDown, pillMouseMove, pillMouseUp } from './bar/pointer.ts';
import {
  hideClipboard,
  isClipboardOpen,
  setClipboardTarget,
  showClipboard,
} from './clipboard/clipboard-window.ts';
import { setCinemaBusyCheck, startCinemaWatch, startTopMostWatch } from './floating/watches.ts';
import { registerBarHandlers, registerClipboardHandlers, registerLanguagePanelHandlers } from './handlers.ts';
import { openLanguagePicker } from './language-panel.ts';

export { stopChromeWatches } from './floating/watches.ts';

export function registerPanels(): void {
  registerBarHandlers();
  registerLanguagePanelHandlers();
  registerClipboardHandlers();

  pointerFollowers.fill('bar', { press: pillMouseDown, move: pillMouseMove, release: pillMouseUp });
  languagePanelKey.fill({ toggle: openLanguagePicker });
  clipboardWindowKey.fill({
    isOpen: isClipboardOpen,
    hide: hideClipboard,
    show(hwnd) {
      setClipboardTarget(hwnd ? { hwnd } : null);
      showClipboard();
    },
  });
  barInMenus.fill({
    window: createPillWindow,
    resetPosition: resetPillPosition,
    toggleLanguagePanel: openLanguagePicker,
  });
  settingsEffects.fill('barAtRest', ({ showBarAlways }) => {
    if (showBarAlways) showPillAtRest();
    else if (!isActive('recording', 'handsFree')) setPillActive(false);
  });
  settingsEffects.fill('barAppearance', applyBarAppearance);
  lockEffects.fill('bar', (locked) => {
    if (locked || getSettings().showBarAlways) showPillAtRest();
  });
}

export function startBar(): void {
  createPillWindow();
  // A hidden bar stays hidden, and finds its place when it is next shown.
  platform().screen.onDisplaysChanged(() => getPillWindow()?.isVisible() && showPillAtRest());
}

async function foregroundIsFullScreen(): Promise<boolean> {
  const foreground = await getForegroundWindow();
  return rectIsFullscreen(foreground?.rect, foreground?.maximized);
}

export function startChromeWatches(): void {
  startTopMostWatch();
  setCinemaBusyCheck(isAnythingOn);
  startCinemaWatch(foregroundIsFullScreen);
}
