// Tells the program's own pages from everything else. Only they may be shown in our windows and use the bridge.
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';

export interface OwnPages {
  /** The packaged bundle's file, or the development server's address. */
  bundleUrl: string;
  isPackaged: boolean;
  /** The inline page that the main process loaded into the window in question. */
  inlineUrl?: string;
}

const BLANK_PAGE = /^about:blank(#|$)/;
const DEVELOPER_TOOLS = /^devtools:\/\//i;

/** An address without its query and fragment, in one spelling; null when it is no address. */
function documentOf(url: string): string | null {
  try {
    const { protocol, host, pathname } = new URL(url);
    // The page engine and Node escape different characters of a path, and Windows ignores its letter case.
    const place = protocol === 'file:' ? decodeURI(pathname).toLowerCase() : pathname;
    return `${protocol}//${host}${place}`;
  } catch {
    return null;
  }
}

export function isOwnPageUrl(url: string, own: OwnPages): boolean {
  if (BLANK_PAGE.test(url)) return true;
  if (DEVELOPER_TOOLS.test(url)) return !own.isPackaged;
  if (url.split('#')[0] === own.inlineUrl) return true;
  const shown = documentOf(url);
  return shown !== null && shown === documentOf(own.bundleUrl);
}

export function isOwnPage(url: string, shownIn?: AppWindow): boolean {
  const { app, windows } = platform();
  return isOwnPageUrl(url, {
    bundleUrl: windows.bundleUrl(),
    isPackaged: app.isPackaged,
    inlineUrl: shownIn?.inlineUrl,
  });
}
