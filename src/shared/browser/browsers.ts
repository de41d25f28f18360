// The Chromium browsers that the helper runs in, and the choice among them.
import { isOneOf } from '../basics/records.ts';

/** The first row stands in for any browser that is not known. */
const BROWSERS = [
  { id: 'chrome', label: 'Chrome', scheme: 'chrome' },
  { id: 'msedge', label: 'Edge', scheme: 'edge' },
  { id: 'brave', label: 'Brave', scheme: 'brave' },
  { id: 'opera', label: 'Opera', scheme: 'opera' },
  { id: 'vivaldi', label: 'Vivaldi', scheme: 'vivaldi' },
  { id: 'chromium', label: 'Chromium', scheme: 'chrome' },
] as const;

type BrowserInfo = (typeof BROWSERS)[number];
export type BrowserId = BrowserInfo['id'];

export const BROWSER_IDS: readonly BrowserId[] = BROWSERS.map(({ id }) => id);

export function isBrowserId(value: unknown): value is BrowserId {
  return isOneOf(value, BROWSER_IDS);
}

function browserInfo(id: unknown): BrowserInfo {
  return BROWSERS.find((browser) => browser.id === id) ?? BROWSERS[0];
}

export function browserLabel(id: unknown): string {
  return browserInfo(id).label;
}

export function isExtensionId(text: string): boolean {
  return /^[a-p]{32}$/.test(text);
}

export function extensionsPageUrl(id: unknown, extensionId = ''): string {
  return `${browserInfo(id).scheme}://extensions${isExtensionId(extensionId) ? `/?id=${extensionId}` : ''}`;
}

export interface BrowserClues {
  connected?: BrowserId | null;
  /** The `agentBrowser` setting, which may name anything. */
  chosen?: string;
  defaultBrowser?: BrowserId | null;
  installed?: readonly BrowserId[];
}

/** The browser that instructions about the helper should speak of. */
export function browserToGuide({ connected, chosen, defaultBrowser, installed }: BrowserClues): BrowserId {
  return [connected, chosen, defaultBrowser, installed?.[0]].find(isBrowserId) ?? 'chrome';
}

/** An empty setting means "wherever the helper is". */
export function effectiveAgentBrowser(setting: string, connected: BrowserId | null | undefined): string {
  return setting.trim() || (connected ?? '');
}
