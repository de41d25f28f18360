// Opening addresses in the right browser, bringing Dorvane's window back after a consent there, and
// exploring a tool server again.
import { platform } from '../../../../platform/current.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString } from '../../../../shared/basics/records.ts';
import { type BrowserId, isBrowserId } from '../../../../shared/browser/browsers.ts';
import { launchableAddress } from '../../../../shared/browser/launchable-address.ts';
import type { OpenedAddress } from '../../../../shared/connections/view.ts';
import type { ConnectorView } from '../../../../shared/mcp/view.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { handle, handleWithCaller } from '../../../core/bridge/handle.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { comeBack } from '../../../core/windows/come-back.ts';
import { openInNamedBrowser } from '../../browser/helper/opening.ts';
import { helperStatus } from '../../browser/helper/status.ts';
import { connectorViews } from '../../mcp/connectors/views.ts';
import { exploreMcpServer } from '../../mcp/servers/servers.ts';

const NOT_OPENABLE: OpenedAddress = { ok: false, error: 'That address cannot be opened.' };

async function openByDefault(url: string): Promise<OpenedAddress> {
  try {
    await platform().shell.openExternal(url);
    return { ok: true };
  } catch (error) {
    return { ok: false, error: errorMessage(error) };
  }
}

/** Where the user is signed in: the helper's browser, or the one they chose for the agent. */
async function agentBrowser(): Promise<BrowserId | null> {
  const helper = await helperStatus().catch(() => null);
  if (helper?.connected && helper.browser) return helper.browser;
  const chosen = getSettings().agentBrowser;
  if (isBrowserId(chosen)) return chosen;
  return helper?.connected ? helper.guide : null;
}

async function openAddress(url: string): Promise<OpenedAddress> {
  if (!/^https:\/\//i.test(url) || !launchableAddress(url)) return NOT_OPENABLE;
  const browser = await agentBrowser();
  const opened = browser && (await openInNamedBrowser(browser, url));
  return opened?.ok ? opened : openByDefault(url);
}

async function openInBrowser(browser: string, url: string): Promise<OpenedAddress> {
  if (!launchableAddress(url)) return NOT_OPENABLE;
  const opened = isBrowserId(browser) && (await openInNamedBrowser(browser, url));
  if (opened && opened.ok) return opened;
  return isWebLink(url) ? openByDefault(url) : { ok: false, error: 'That browser could not be started.' };
}

async function explore(id: string): Promise<ConnectorView[]> {
  const server = getSettings().mcpServers.find((config) => config.id === id);
  if (server) await exploreMcpServer(server).catch(() => null);
  return connectorViews();
}

export function registerIntegrationHub(): void {
  handleWithCaller('hub:come-back', comeBack);
  handle('hub:open', (url) => openAddress(asString(url)));
  handle('hub:open-in-browser', (browser, url) => openInBrowser(asString(browser), asString(url)));
  handle('hub:explore', (id) => explore(asString(id)));
}
