// The channels of the dictation bar, the language picker and the transcript clipboard.
import {
  asNumber,
  asRecord,
  asString,
  isFiniteNumber,
  oneOf,
  requireString,
  toText,
} from '../../../shared/basics/records.ts';
import { isDictationLanguage, resolveChoice } from '../../../shared/language/languages.ts';
import { uiLanguageOf } from '../../../shared/settings/settings.ts';
import { handle } from '../../core/bridge/handle.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import {
  chooseDictationLanguage,
  currentLanguagePin,
} from '../../speech/transcription/language/language-pin.ts';
import { popupBarMenu } from '../menus/bar-menu.ts';
import {
  dockPill,
  getPillOrientation,
  lastFocusContext,
  resetPillPosition,
  setPillActive,
} from './bar/bar-window.ts';
import { commitPillPosition, movePillTo, setPillInteractive } from './bar/pointer.ts';
import { pasteClipboardEntry } from './clipboard/clipboard-paste.ts';
import { clipboardEntries, hideClipboard, setClipboardHeight } from './clipboard/clipboard-window.ts';
import { hideLanguagePanel, setLanguagePanelHeight } from './language-panel.ts';

export function registerBarHandlers(): void {
  handle('pill:set-active', (active) => setPillActive(active, lastFocusContext.current?.()));
  handle('pill:set-interactive', setPillInteractive);
  handle('pill:orientation', getPillOrientation);
  handle('pill:menu', popupBarMenu);
  handle('bar:menu', popupBarMenu);
  handle('pill:move', (x, y) => {
    if (isFiniteNumber(x) && isFiniteNumber(y)) movePillTo(x, y);
  });
  handle('pill:commit-position', commitPillPosition);
  handle('pill:reset-position', resetPillPosition);
  handle('pill:dock', (spot) => dockPill(requireString(spot, 'The spot')));
  handle('bar:position', (position) => {
    const { x, y, edge } = asRecord(position);
    const stored = getSettings().barPosition;
    const barPosition = {
      x: asNumber(x, stored.x),
      y: asNumber(y, stored.y),
      edge: oneOf(edge, ['left', 'right', 'top', 'bottom'], stored.edge),
    };
    return setSettings({ barPosition }).barPosition;
  });
}

export function registerLanguagePanelHandlers(): void {
  handle('langpanel:state', () => {
    const settings = getSettings();
    return {
      enabled: resolveChoice(settings.language).languages,
      pin: currentLanguagePin(),
      uiLanguage: uiLanguageOf(settings),
      hotkey: toText(settings.languageHotkey),
    };
  });
  handle('langpanel:choose', (value, scope) => {
    hideLanguagePanel();
    if (value !== 'auto' && !isDictationLanguage(value)) return;
    chooseDictationLanguage(value, scope === 'once' ? 'once' : 'sticky', 'chosen in the picker');
  });
  handle('langpanel:close', hideLanguagePanel);
  handle('langpanel:height', (height) => setLanguagePanelHeight(asNumber(height)));
}

export function registerClipboardHandlers(): void {
  handle('clipboard:entries', clipboardEntries);
  handle('clipboard:paste', (text) => pasteClipboardEntry(asString(text)));
  handle('clipboard:close', hideClipboard);
  handle('clipboard:height', (height) => setClipboardHeight(asNumber(height)));
}
