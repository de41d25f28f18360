// Asking the system about browsers: which there are, and which one is connecting. Whenever a question fails, the answer
// is "none"; Linux is not asked for the default browser.
import fs from 'node:fs';
import { readdir, readFile, readlink } from 'node:fs/promises';
import { cachedCall } from '../../../../shared/basics/cached-call.ts';
import { BROWSER_IDS, type BrowserId } from '../../../../shared/browser/browsers.ts';
import { LINUX_PROGRAMS } from '../../../../shared/browser/install-places.ts';
import {
  browserFromExePath,
  browserFromProgId,
  installedBrowsers,
  progIdFromRegOutput,
} from '../../../../shared/browser/recognise.ts';
import { isLinux, isWindows } from '../../../core/machine/os.ts';
import { findProgram } from '../../../core/process/find-program.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';
import { type ProgramResult, runProgram } from '../../../core/process/run-program.ts';
import type { AskingProgram } from '../bridge/connect.ts';

const DEFAULT_CACHE_MS = 60_000;
const REGISTRY_QUERY = { timeoutMs: 3000 };
const CONNECTION_LISTING = { timeoutMs: 5000, maxChars: 4 * 1024 * 1024 };
const PROCESS_QUERY = { timeoutMs: 6000 };
const PROGRAM_SEARCH_MS = 3000;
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

async function browsersOnLinux(): Promise<BrowserId[]> {
  const isThere = async (browser: BrowserId) => {
    const found = LINUX_PROGRAMS[browser].map((name) => findProgram(name, PROGRAM_SEARCH_MS));
    return (await Promise.all(found)).some(Boolean);
  };
  const there = await Promise.all(BROWSER_IDS.map(isThere));
  return BROWSER_IDS.filter((_, index) => there[index]);
}

export async function detectInstalledBrowsers(): Promise<BrowserId[]> {
  if (isLinux()) return browsersOnLinux();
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

async function programOnWindows(peerPort: number, bridgePort: number): Promise<string> {
  const listing = await runProgram('netstat', ['-ano', '-p', 'TCP'], CONNECTION_LISTING);
  const pid = pidForLocalPort(outputOf(listing), peerPort, bridgePort);
  if (!pid) return '';
  // Windows tells the paths of the user's own programs; the session tells those that run for somebody else.
  const answer = await runPowerShell(
    `$here = (Get-Process -Id $PID).SessionId
(Get-Process -Id ${pid} -ErrorAction SilentlyContinue | Where-Object SessionId -eq $here).Path`,
    PROCESS_QUERY,
  );
  return outputOf(answer).trim();
}

/** Each line of the kernel's table: number, local address, remote address, state, queues, timer, retries, user, timeout, inode. */
async function socketOnLinux(peerPort: number, bridgePort: number): Promise<string | null> {
  const ending = (port: number) => `:${port.toString(16).toUpperCase().padStart(4, '0')}`;
  const tables = ['/proc/net/tcp', '/proc/net/tcp6'].map((file) => readFile(file, 'utf8').catch(() => ''));
  for (const line of (await Promise.all(tables)).join('\n').split('\n')) {
    const [, local = '', remote = '', , , , , user, , inode] = line.trim().split(/\s+/);
    const isPeers = local.endsWith(ending(peerPort)) && remote.endsWith(ending(bridgePort));
    if (isPeers && Number(user) === process.getuid?.()) return `socket:[${inode}]`;
  }
  return null;
}

async function programOnLinux(peerPort: number, bridgePort: number): Promise<string> {
  const socket = await socketOnLinux(peerPort, bridgePort);
  const processes = socket ? (await readdir('/proc')).filter((name) => /^\d+$/.test(name)) : [];
  for (const pid of processes) {
    // Other users' processes do not tell, and some end meanwhile.
    const open = await readdir(`/proc/${pid}/fd`).catch(() => []);
    const targets = open.map((file) => readlink(`/proc/${pid}/fd/${file}`).catch(() => ''));
    if (!(await Promise.all(targets)).includes(socket ?? '')) continue;
    const path = await readlink(`/proc/${pid}/exe`).catch(() => '');
    return path.replace(/ \(deleted\)$/, '');
  }
  return '';
}

/** The program at the other end of a bridge connection. Null when it is not one that this user runs, or nothing can tell. */
export async function programOfPeer(
  peerPort: number | undefined,
  bridgePort: number,
): Promise<AskingProgram | null> {
  if (!peerPort || !(isWindows() || isLinux())) return null;
  const path = await (isWindows() ? programOnWindows : programOnLinux)(peerPort, bridgePort);
  return path ? { path, browser: browserFromExePath(path) } : null;
}
