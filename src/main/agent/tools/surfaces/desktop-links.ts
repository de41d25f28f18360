// What the readiness probes need of the features above them. While a slot is empty, what it stands for is not available.
import { Slot } from '../../../../shared/basics/slot.ts';

export interface BrowserLink {
  isBrowserConnected(): boolean;
  /** The extension is paired but away. */
  browserReconnectExpected(): boolean;
  /** Waits as long as a reconnect may take; false when none came. */
  waitForBrowser(): Promise<boolean>;
  connectedExtension(): { caps: readonly string[] } | null;
}

export interface AppIndex {
  cachedApps(): readonly { name: string }[];
  refreshApps(): Promise<readonly { name: string }[]>;
}

export const browserLink = new Slot<BrowserLink>('browserLink');
export const appIndex = new Slot<AppIndex>('appIndex');
export const pointerLink = new Slot<{ cursorAvailable(): boolean | Promise<boolean> }>('pointerLink');
