// Which editors Windows says are installed, and which of them run.
import {
  asList,
  asRecord,
  asString,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { platform } from '../../../../platform/current.ts';
import { runPowerShell } from '../../../core/process/powershell.ts';

const ANSWER_MS = 15 * SECOND_MS;
const MOST_OUTPUT = 4 * 1024 * 1024;

export const INVENTORY_SCRIPT = String.raw`
$keys = 'HKLM:\Software\Microsoft\Windows\CurrentVersion\Uninstall\*',
  'HKLM:\Software\WOW6432Node\Microsoft\Windows\CurrentVersion\Uninstall\*',
  'HKCU:\Software\Microsoft\Windows\CurrentVersion\Uninstall\*'
$apps = Get-ItemProperty -Path $keys -ErrorAction SilentlyContinue |
  Where-Object { $_.DisplayName -match 'DaVinci Resolve|CapCut|Premiere|After Effects' } |
  Select-Object -Property @('DisplayName', 'DisplayVersion', 'InstallLocation', 'DisplayIcon')
$procs = Get-Process -ErrorAction SilentlyContinue |
  Where-Object { $_.Name -match '^(Resolve|CapCut|Adobe Premiere Pro|Adobe Premiere|AfterFX)$' } |
  ForEach-Object { $_.Name }
@{ apps = @($apps); procs = @($procs) } | ConvertTo-Json -Compress -Depth 3
`;

export interface UninstallEntry {
  name: string;
  version: string;
  location: string;
}

export interface Inventory {
  apps: UninstallEntry[];
  /** The names of running programs. */
  procs: string[];
}

/** PowerShell writes a list of one as its only item. */
const listOf = (value: unknown): unknown[] =>
  Array.isArray(value) ? asList(value) : value === undefined || value === null ? [] : [value];

function readEntry({ DisplayName, DisplayVersion, InstallLocation }: UnknownRecord): UninstallEntry {
  // Some installers write the folder in quotes.
  const location = asString(InstallLocation).trim().replace(/^"|"$/g, '');
  return { name: asString(DisplayName), version: asString(DisplayVersion), location };
}

/** Empty elsewhere than on Windows, and when there is no answer that can be read. */
export async function readInventory(): Promise<Inventory> {
  if (platform().app.os !== 'win32') return { apps: [], procs: [] };
  const { stdout } = await runPowerShell(INVENTORY_SCRIPT, { timeoutMs: ANSWER_MS, maxChars: MOST_OUTPUT });
  const { apps, procs } = asRecord(parseJson(stdout.trim()));
  return {
    apps: listOf(apps).map((entry) => readEntry(asRecord(entry))),
    procs: listOf(procs).map((name) => asString(name)),
  };
}
