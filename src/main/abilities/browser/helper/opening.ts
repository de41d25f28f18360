// Which browser web addresses open in, and opening one in a browser that is named.
import { Slot } from '../../../../shared/basics/slot.ts';
import { effectiveAgentBrowser } from '../../../../shared/browser/browsers.ts';
import type { OpenedExtensionsPage } from '../../../../shared/browser/helper-status.ts';
import { logger } from '../../../core/log/logger.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { openInBrowser, setPreferredBrowser } from '../../../core/win32/launch.ts';
import { browserCommand } from '../bridge/commands.ts';
import { connectedExtension } from '../bridge/helpers-present.ts';
import { rememberedBrowser } from './record.ts';
import { helperStatus } from './status.ts';

const log = logger('bridge');

const OPEN_TAB_MS = 8000;

/** Whatever starts browsers by their executables, as the agent's background browser does. */
export const browserLauncher = new Slot<{
  prefer(browser: string | null): void;
  /** False when it does not know the browser, or could not start it. */
  open(browser: string, url: string): Promise<boolean>;
}>('browserLauncher');

export function applyPreferredBrowser(): void {
  const browser = effectiveAgentBrowser(getSettings().agentBrowser, connectedExtension()?.browser);
  setPreferredBrowser(browser);
  browserLauncher.current?.prefer(browser || rememberedBrowser());
}

export async function openInNamedBrowser(
  browserId: string,
  url: string,
): Promise<{ ok: boolean; error?: string }> {
  if (await browserLauncher.current?.open(browserId, url)) return { ok: true };
  const { ok, error } = await openInBrowser(browserId, url);
  return ok ? { ok } : { ok, error };
}

/** Through the helper alone: a browser that is started at one of its own pages shows an empty tab instead. */
export async function openExtensionsPage(): Promise<OpenedExtensionsPage> {
  const { extensionsUrl: url } = await helperStatus();
  const tab = { url, active: true, wait: false, background: false };
  const { ok, error = 'no answer' } = await browserCommand('tabs.open', tab, OPEN_TAB_MS);
  if (ok) return { ok, url };
  log.warn(`the helper could not open ${url} (${error})`);
  return { ok: false, url, error };
}
