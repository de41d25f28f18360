// The installed apps, read from the Windows helper and kept for a day.
import { asTrimmed, isRecord, oneOf, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { query } from '../../../core/win32/helper.ts';
import { readList, readTexts } from '../../../core/win32/replies.ts';
import { launchableApps, normalise, type AppEntry } from './names.ts';

const TTL_MS = DAY_MS;

/** What a shortcut does not say about itself, by the normal form of its name. */
const KNOWN_PROTOCOLS = new Map([
  ['spotify', 'spotify'],
  ['vlc media player', 'vlc'],
  ['zoom', 'zoommtg'],
  ['slack', 'slack'],
  ['discord', 'discord'],
  ['steam', 'steam'],
  ['obsidian', 'obsidian'],
  ['notion', 'notion'],
  ['microsoft teams', 'msteams'],
  ['teams', 'msteams'],
]);
const KNOWN_PROCESSES = new Map([
  ['spotify', 'Spotify'],
  ['visual studio code', 'Code'],
  ['vs code', 'Code'],
  ['code', 'Code'],
  ['google chrome', 'chrome'],
  ['chrome', 'chrome'],
  ['firefox', 'firefox'],
  ['microsoft edge', 'msedge'],
  ['notepad', 'notepad'],
  ['vlc media player', 'vlc'],
]);

let index: { entries: AppEntry[]; readAt: number } | undefined;
let reading: Promise<AppEntry[]> | undefined;

function toEntry(row: UnknownRecord): AppEntry {
  const field = (value: unknown) => asTrimmed(value) || undefined;
  const name = field(row.name) ?? '';
  return {
    name,
    target: field(row.target),
    protocol: field(row.protocol) ?? KNOWN_PROTOCOLS.get(normalise(name)),
    process: field(row.process) ?? KNOWN_PROCESSES.get(normalise(name)),
    packageName: field(row.package),
    source: oneOf(row.source, ['store', 'app-paths'], 'start-menu'),
  };
}

async function fetchIndex(): Promise<AppEntry[]> {
  let rows = readList((await query('appsfull'))?.apps).filter(isRecord);
  if (rows.length === 0) rows = readTexts((await query('apps'))?.apps).map((name) => ({ name }));
  return launchableApps(rows.map(toEntry));
}

export function cachedApps(): AppEntry[] {
  return index?.entries.filter(({ source }) => source !== 'app-paths') ?? [];
}

/** The programs in the registry's App Paths list: a last resort, since many are no apps to a person. */
export function registeredPrograms(): AppEntry[] {
  return index?.entries.filter(({ source }) => source === 'app-paths') ?? [];
}

/** Callers share one read. One that yields nothing changes nothing, so the next call reads again. */
export async function refreshApps(force = false): Promise<AppEntry[]> {
  const cached = cachedApps();
  if (!force && index && cached.length > 0 && Date.now() - index.readAt < TTL_MS) return cached;
  reading ??= fetchIndex()
    .then((entries) => {
      if (entries.length > 0) index = { entries, readAt: Date.now() };
      return cachedApps();
    })
    .finally(() => (reading = undefined));
  return reading;
}

export function forgetApps(): void {
  index = undefined;
}

export async function warmApps(): Promise<void> {
  if (!isWindows()) return;
  const { length } = await refreshApps();
  logger('apps').info(
    length > 0 ? `index ready — ${length} apps` : 'index empty — falling back to helper-side name resolution',
  );
}
