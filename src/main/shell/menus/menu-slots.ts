// What the features put into the tray's and the bar's menus. The rows of an empty slot are left out.
// A feature calls `refreshTrayMenu` when something that its tray rows show has changed.
import type { AppWindow } from '../../../platform/windows.ts';
import { Slot } from '../../../shared/basics/slot.ts';
import type { BrowserMode } from '../../../shared/browser/watch.ts';
import type { LanguageCode } from '../../../shared/language/languages.ts';
import type { PinScope } from '../../../shared/language/pin.ts';

export const dictationInMenus = new Slot<{
  /** Recording, or hands-free. */
  isRecording(): boolean;
  start(): void;
  stop(): void;
  /** Empty until the first dictation of this launch. */
  lastTranscript(): string;
  chooseLanguage(code: LanguageCode | 'auto', scope: PinScope, reason: string): void;
}>('dictationInMenus');

export const barInMenus = new Slot<{
  /** The bar's window, made if need be. It never has the focus, except while its menu is open. */
  window(): AppWindow;
  resetPosition(): void;
  toggleLanguagePanel(reason: string): void;
}>('barInMenus');

export const agentInMenus = new Slot<{
  isListening(): boolean;
  toggleListening(reason: string): void;
}>('agentInMenus');

export const backgroundBrowserInMenus = new Slot<{
  /** Who drives it; null while it does not run. */
  mode(): BrowserMode | null;
  openWatch(): void;
}>('backgroundBrowserInMenus');

export const meetingInMenus = new Slot<{
  isRecording(): boolean;
  start(): Promise<unknown>;
  stop(reason: string): void;
  discard(): void;
}>('meetingInMenus');

export const feedbackInMenus = new Slot<{ open(reason: 'manual'): void }>('feedbackInMenus');
