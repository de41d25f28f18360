// Asking Windows about its browsers. Elsewhere, and whenever a question fails, the answer is "none".
import fs from 'node:fs';
import { cachedCall } from '../../../../shared/basics/cached-call.ts';
import type { BrowserId } from '../../../../shared/browser/browsers.ts';
import {
  browserFromExePath,
  browserFromProgId,
  installedBrowsers,
  progIdFromRegOutput,
} from '../../../../shared/browser/recognise.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { type ProgramResult, runProgram } from '../../../core/process/run-program.ts';
import type { AskingProgram } from '../bridge/connect.ts';

const DEFAULT_CACHE_MS = 60_000;
const REGISTRY_QUERY = { timeoutMs: 3000 };
const CONNECTION_LISTING = { timeoutMs: 5000, maxChars: 4 * 1024 * 1024 };
const PROCESS_QUERY = { timeoutMs: 6000 };
const HTTPS_CHOICE_KEY =
  'HKCU\\Software\\Microsoft\\Windows\\Shell\\Associations\\UrlAssociations\\https\\UserChoice';

function outputOf({ ok, stdout }: ProgramResult): string {
  return ok ? stdout : '';
}

const defaultBrowser = cachedCall(async () => {
  const answer = await runProgram('reg.exe', ['query', HTTPS_CHOICE_KEY, '/v', 'ProgId'], REGISTRY_QUERY);
  return browserFromProgId(progIdFromRegOutput(outputOf(answer)));
}, DEFAULT_CACHE_MS);

export async function detectDefaultBrowser(): Promise<BrowserId | null> {
  return isWindows() ? defaultBrowser.get() : null;
}

export function detectInstalledBrowsers(): BrowserId[] {
  if (!isWindows()) return [];
  const { env } = process;
  const roots = {
    local: env.LOCALAPPDATA,
    programs: env.ProgramFiles,
    programsX86: env['ProgramFiles(x86)'],
  };
  return installedBrowsers(roots, fs.existsSync);
}

/** Reads netstat's lines: protocol, local address, remote address, state, process id. */
function pidForLocalPort(listing: string, localPort: number, remotePort: number): number | null {
  for (const line of listing.split('\n')) {
    const [protocol = '', local = '', remote = '', ...rest] = line.trim().split(/\s+/);
    const isOurs = local.endsWith(`:${localPort}`) && remote.endsWith(`:${remotePort}`);
    const pid = Number(rest.slice(1).at(-1));
    if (isOurs && protocol.toUpperCase() === 'TCP' && Number.isInteger(pid) && pid > 0) return pid;
  }
  return null;
}

/** The program at the other end of a bridge connection. Null when it is not one that this user runs, or nothing can tell. */
export async function programOfPeer(
  peerPort: number | undefined,
  bridgePort: number,
): Promise<AskingProgram | null> {
  if (!isWindows() || !peerPort) return null;
  const listing = await runProgram('netstat', ['-ano', '-p', 'TCP'], CONNECTION_LISTING);
  const pid = pidForLocalPort(outputOf(listing), peerPort, bridgePort);
  if (!pid) return null;
  // Windows tells the paths of the user's own programs; the session tells those that run for somebody else.
  const answer = await runPowerShell(
    `$here = (Get-Process -Id $PID).SessionId
(Get-Process -Id ${pid} -ErrorAction SilentlyContinue | Where-Object SessionId -eq $here).Path`,
    PROCESS_QUERY,
  );
  const path = outputOf(answer).trim();
  return path ? { path, browser: browserFromExePath(path) } : null;
}
