// How a local tool server is started: the user's command as it stands, or the program behind a built-in one.
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { browserArgs, chooseBrowser, NO_BROWSER_REASON } from './browsers.ts';
import { BUILTIN_PREFIX } from './builtins.ts';
import { serverEntryPoint } from './entry-point.ts';
import { findNode, nodeIsNewEnough } from './node-runtime.ts';

const NODE_SITE = 'https://nodejs.org';

/** Cookies and tokens are left out of what it tells of the network, also where the user has changed its arguments. */
const WITHOUT_COOKIES = '--redactNetworkHeaders=true';

export const DEVTOOLS_PACKAGE = 'chrome-devtools-mcp';

export type LaunchPlan =
  | {
      ok: true;
      /** Empty when the worker host runs the server. */
      command: string;
      args: string[];
      /** The command line goes through the system's shell. */
      shell: boolean;
      /** A worker of our own runs the script that `args` begins with. */
      host?: true;
    }
  | { ok: false; reason: Sayable };

const refused = (reason: Sayable): LaunchPlan => ({ ok: false, reason });

export async function resolve({ command, args }: McpServerConfig): Promise<LaunchPlan> {
  if (!command.startsWith(BUILTIN_PREFIX)) return { ok: true, command, args, shell: isWindows() };
  const name = command.slice(BUILTIN_PREFIX.length);
  if (name !== 'chrome-devtools')
    return refused(said('Dorvane has no built-in server called "{name}".', { name }));
  const entry = serverEntryPoint(DEVTOOLS_PACKAGE);
  if (!entry) return refused(said('the bundled Chrome DevTools server is missing from this installation.'));
  const browser = browserArgs(chooseBrowser());
  if (!browser) return refused(`${upperFirst(NO_BROWSER_REASON)}.`);

  const script = [entry, ...args, WITHOUT_COOKIES, ...browser];
  if (nodeIsNewEnough(process.versions.node))
    return { ok: true, command: '', args: script, shell: false, host: true };
  const node = await findNode();
  if (node) return { ok: true, command: node.path, args: script, shell: false };
  return refused(
    said(
      "Chrome DevTools needs Node 20.19 or newer on this machine and none was found. Dorvane's own Node is {version}, which that server refuses. Install Node from {site} and turn this back on.",
      { version: process.versions.node, site: NODE_SITE },
    ),
  );
}
