// Tool servers that speak the Model Context Protocol: programs of the user's computer, and servers on the web.
import { isDeepStrictEqual } from 'node:util';
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { promptSources } from '../../agent/loop/links.ts';
import { mcpSource } from '../../agent/tools/mcp-source.ts';
import { handle } from '../../core/bridge/handle.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { browserLauncher } from '../browser/helper/opening.ts';
import { registerMcpConnectorIpc } from './connectors/handlers.ts';
import { launchBrowserAt, setPreferredAgentBrowser } from './launch/browsers.ts';
import { seedBuiltins } from './launch/builtins.ts';
import { callMcpTool } from './servers/call.ts';
import { mcpCatalogue } from './servers/catalogue.ts';
import { findMcpTool, mcpTools } from './servers/offers.ts';
import { mcpStatus, reloadMcpServers, startMcpServers } from './servers/servers.ts';

export { stopMcpServers } from './servers/servers.ts';

export function registerMcp(): Unsubscribe {
  registerMcpConnectorIpc();
  handle('agent:mcp-status', mcpStatus);
  handle('agent:mcp-reload', async () => {
    await reloadMcpServers(getSettings().mcpServers);
    return mcpStatus();
  });
  const undos = [
    mcpSource.fill({ findMcpTool, mcpTools, callMcpTool }),
    promptSources.mcpCatalogue.fill(mcpCatalogue),
    browserLauncher.fill({ prefer: setPreferredAgentBrowser, open: launchBrowserAt }),
  ];
  return combinedUndo(undos);
}

export async function startMcp(): Promise<void> {
  const stored = getSettings().mcpServers;
  const seeded = seedBuiltins(stored);
  if (!isDeepStrictEqual(seeded, stored)) setSettings({ mcpServers: seeded });
  await startMcpServers(seeded);
}
