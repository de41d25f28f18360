// How the tool registry reaches the three ways of acting on this computer. Each is filled by the feature that
// provides it; while one is empty, that surface is reported as not available.
import { Slot } from '../../../../shared/basics/slot.ts';

export interface BrowserLink {
  isBrowserConnected(): boolean;
  /** The extension is paired but away. */
  browserReconnectExpected(): boolean;
  /** Waits as long as a reconnect may take; false when none came. */
  waitForBrowser(): Promise<boolean>;
  connectedExtension(): { caps: readonly string[] } | null;
}

export interface FocusedWindow {
  process: string;
  title: string;
}

export interface WindowsLink {
  /** Why the Windows helper takes no requests at present, or null when it does. */
  helperDown(): string | null;
  getFocusContext(): Promise<FocusedWindow | null>;
  cachedApps(): readonly { name: string }[];
  refreshApps(): Promise<readonly { name: string }[]>;
}

export const browserLink = new Slot<BrowserLink>();
export const windowsLink = new Slot<WindowsLink>();
export const pointerLink = new Slot<{ cursorAvailable(): boolean | Promise<boolean> }>();
