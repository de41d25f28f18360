// Whether the background browser can run on this computer, and what starts its server.
import { serverEntryPoint } from '../../mcp/launch/entry-point.ts';
import { browserArgs, chooseBrowser, NO_BROWSER_REASON } from '../../mcp/launch/browsers.ts';
import { DEVTOOLS_PACKAGE } from '../../mcp/launch/launch-plan.ts';
import { findNode, nodeIsNewEnough } from '../../mcp/launch/node-runtime.ts';

export type Availability =
  | {
      ok: true;
      reason: '';
      /** The path of an installed Node.js; null when a worker of ours runs the server. */
      node: string | null;
      /** The server's script. */
      entry: string;
    }
  | { ok: false; reason: string };

const unavailable = (reason: string): Availability => ({ ok: false, reason });

/** Worked out once for each run of the program. */
let known: Availability | null = null;
let search: Promise<Availability> | null = null;

/** Null when only an installed Node.js could run the server, which has to be looked for. */
function withoutSearching(): Availability | null {
  const entry = serverEntryPoint(DEVTOOLS_PACKAGE);
  if (!entry) return unavailable('the bundled Chrome DevTools server is missing from this installation');
  if (!browserArgs(chooseBrowser())) return unavailable(NO_BROWSER_REASON);
  return nodeIsNewEnough(process.versions.node) ? { ok: true, reason: '', node: null, entry } : null;
}

async function withInstalledNode(): Promise<Availability> {
  const entry = serverEntryPoint(DEVTOOLS_PACKAGE);
  const node = await findNode();
  known =
    entry && node
      ? { ok: true, reason: '', node: node.path, entry }
      : unavailable(
          'the background browser needs a newer Node than this build carries, and none is installed on this machine',
        );
  return known;
}

export async function backgroundAvailability(): Promise<Availability> {
  known ??= withoutSearching();
  return known ?? (search ??= withInstalledNode());
}

/** For the list of tools, which cannot wait: false while a Node.js is still being looked for. */
export function canRunNow(): boolean {
  void backgroundAvailability();
  return known?.ok === true;
}

export function forgetAvailability(): void {
  known = null;
  search = null;
}
