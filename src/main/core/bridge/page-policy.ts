// What a page may do: who may use the bridge, where a window may go, and which permissions it gets.
// Whatever is not listed is refused.
import type { BridgeSender } from '../../../platform/bridge-transport.ts';
import { platform } from '../../../platform/current.ts';
import type { AppWindow } from '../../../platform/windows.ts';
import { isWebLink } from '../../../shared/text/web-link.ts';
import { logger } from '../log/logger.ts';
import { isOwnPage } from './own-page.ts';

const log = logger('hardening');

const LOGGED_URL_CHARS = 120;

const ALLOWED_PERMISSIONS: readonly string[] = [
  'media',
  'audioCapture',
  'videoCapture',
  'display-capture',
  'clipboard-read',
  'clipboard-sanitized-write',
  'fullscreen',
  'notifications',
  'speaker-selection',
];

const TELEGRAM_LINK = /^tg:\/\/resolve\?domain=\w{3,64}(&start=[\w-]{1,128})?$/;

function shorten(url: string): string {
  return url.slice(0, LOGGED_URL_CHARS);
}

export function isTrustedSender({ url, window: sentFrom }: BridgeSender): boolean {
  // The frame is gone. That happens whenever a window closes with a call under way, so it is not worth a line.
  if (url === undefined) return false;
  if (isOwnPage(url, sentFrom)) return true;
  log.warn(`refused an IPC message from ${shorten(url) || 'an unknown frame'}`);
  return false;
}

function permissionAllowed(permission: string): boolean {
  return ALLOWED_PERMISSIONS.includes(permission);
}

function mayNavigate(url: string, shownIn?: AppWindow): boolean {
  if (isOwnPage(url, shownIn)) return true;
  log.warn(`refused to navigate a window to ${shorten(url)}`);
  return false;
}

function mayUse(permission: string, url: string): boolean {
  if (permissionAllowed(permission)) return true;
  log.warn(`denied the ${permission} permission to ${shorten(url)}`);
  return false;
}

async function displaySource() {
  try {
    return (await platform().screen.captureSources(['screen']))[0] ?? null;
  } catch (error) {
    logger('meet').error('could not offer a display source:', error);
    return null;
  }
}

/** Other schemes start other programs with arguments of the page's choosing, so only these two leave. */
function openOutside(url: string): void {
  if (!isWebLink(url) && !TELEGRAM_LINK.test(url)) return;
  platform()
    .shell.openExternal(url)
    .catch((error: unknown) => log.warn('could not open a link:', error));
}

/** Installs the navigation guard, the permission policy and the new-window rule on every page. */
export function applyPagePolicy(): void {
  platform().windows.setPolicy({
    mayNavigate,
    mayUse,
    displaySource,
    onWindowRequest: openOutside,
    onEmbedRequest: () => log.warn('refused to attach a <webview>'),
  });
}
