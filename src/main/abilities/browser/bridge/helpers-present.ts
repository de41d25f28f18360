// The helpers that have been accepted, and news of them. Commands go to the one accepted last.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import type { BrowserId } from '../../../../shared/browser/browsers.ts';
import type { AppMessage } from '../../../../shared/browser/protocol.ts';
import { hasHelperRecord } from '../helper/record.ts';
import { readLedger } from '../pairing/stored.ts';
import type { WsConnection } from '../socket/connection.ts';

export const BROWSER_RECONNECT_WAIT_MS = 45_000;

export interface ConnectedExtension {
  version: string;
  caps: string[];
  browser: BrowserId | null;
  peerPort?: number;
}

/** In the order of acceptance. */
export const pairedHelpers = new Map<WsConnection, ConnectedExtension>();

export const browserEvents = new Emitter<[name: string, data: unknown]>();

/** "connected" and "disconnected", with null, and every event of the extension, such as "page-changed". */
export const onBrowserEvent = browserEvents.on;

export function say(connection: WsConnection, message: AppMessage): void {
  connection.send(JSON.stringify(message));
}

export function controller(): WsConnection | undefined {
  return [...pairedHelpers.keys()].findLast(({ open }) => open);
}

export function isBrowserConnected(): boolean {
  return controller() !== undefined;
}

export function connectedExtension(): ConnectedExtension | null {
  const connection = controller();
  return (connection && pairedHelpers.get(connection)) ?? null;
}

export function setConnectedBrowser(id: BrowserId | null): void {
  const extension = connectedExtension();
  if (extension) extension.browser = id;
}

/** A helper that has been here before is away, and comes back by itself. */
export function browserReconnectExpected(): boolean {
  return !isBrowserConnected() && (readLedger().pairings.length > 0 || hasHelperRecord());
}

export function waitForBrowser(ms = BROWSER_RECONNECT_WAIT_MS, signal?: AbortSignal): Promise<boolean> {
  if (isBrowserConnected()) return Promise.resolve(true);
  if (signal?.aborted) return Promise.resolve(false);
  return new Promise((resolve) => {
    const timer = setTimeout(() => settle(isBrowserConnected()), Math.max(0, ms)).unref();
    const unsubscribe = onBrowserEvent((name) => name === 'connected' && settle(true));
    const onAbort = () => settle(false);
    signal?.addEventListener('abort', onAbort);

    function settle(connected: boolean): void {
      clearTimeout(timer);
      unsubscribe();
      signal?.removeEventListener('abort', onAbort);
      resolve(connected);
    }
  });
}
