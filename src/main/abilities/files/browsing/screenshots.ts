// Finds what the user most likely means by "the screenshot I just took".
import { readdir } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { measure } from '../operation.ts';
import { homeFolder, knownFolder } from '../../../core/files/known-folders.ts';

const RECENT_MS = 6 * HOUR_MS;
const MAX_PER_FOLDER = 400;
const PICTURE = /\.(?:png|jpe?g|gif|bmp|webp)$/i;
const SCREENSHOT_LIKE = /^(?:screen\s?(?:shot|capture)|snip|capture|image|photo|clip)/i;
const DEDICATED_FOLDER = /^(?:screen ?shots|captures)$/i;
const byNameAndNumber = lazy(() => new Intl.Collator(undefined, { numeric: true }));

export interface ShotCandidate {
  path: string;
  at: number;
  bytes: number;
  /** 2 in a folder for screenshots, 1 for a name like a screenshot's. */
  confidence: number;
}

function screenshotFolders(): string[] {
  const home = homeFolder();
  const oneDrive = process.env.OneDrive || process.env.OneDriveConsumer || join(home, 'OneDrive');
  const folders = [
    ...[home, oneDrive].flatMap((root) => [
      join(root, 'Pictures', 'Screenshots'),
      join(root, 'Pictures', 'Screen Shots'),
    ]),
    join(home, 'Videos', 'Captures'),
    ...['Pictures', 'Desktop', 'Downloads'].map((name) => join(home, name)),
    ...['Desktop', 'Pictures'].map((name) => join(oneDrive, name)),
    ...(['desktop', 'downloads', 'pictures'] as const).map((name) => knownFolder(name)),
  ];
  return [...new Set(folders)];
}

function scoreShot(folder: string, name: string): number {
  if (DEDICATED_FOLDER.test(basename(folder))) return 2;
  return SCREENSHOT_LIKE.test(name) ? 1 : 0;
}

/** Fresh ones first, by confidence; then by time alone. */
function rankShots(candidates: readonly ShotCandidate[]): ShotCandidate[] {
  const now = Date.now();
  const standing = ({ at, confidence }: ShotCandidate) => (now - at <= RECENT_MS ? confidence : -1);
  return candidates.toSorted((first, second) => standing(second) - standing(first) || second.at - first.at);
}

export async function findScreenshots(limit: number): Promise<ShotCandidate[]> {
  const found = new Map<string, ShotCandidate>();
  for (const folder of screenshotFolders()) {
    const names = await readdir(folder).catch(() => []);
    const accepted = names.filter((name) => PICTURE.test(name) && scoreShot(folder, name) > 0);
    // Screenshots are named by date or number, so in a full folder the last names are the newest.
    const latest = accepted.toSorted(byNameAndNumber().compare).slice(-MAX_PER_FOLDER);
    for (const name of latest) {
      const path = join(folder, name);
      const stats = found.has(path.toLowerCase()) ? null : await measure(path);
      if (!stats?.isFile()) continue;
      found.set(path.toLowerCase(), {
        path,
        at: stats.mtimeMs,
        bytes: stats.size,
        confidence: scoreShot(folder, name),
      });
    }
  }
  return rankShots([...found.values()]).slice(0, limit);
}

function describeAge(ms: number): string {
  if (ms < MINUTE_MS) return 'just now';
  const minutes = Math.round(ms / MINUTE_MS);
  if (minutes < 60) return `${counted(minutes, 'minute')} ago`;
  const hours = Math.round(minutes / 60);
  return `${hours < 24 ? counted(hours, 'hour') : counted(Math.round(hours / 24), 'day')} ago`;
}

export function describeShots(candidates: readonly ShotCandidate[]): string {
  if (candidates.length === 0) {
    return String.raw`No screenshots found. Looked in Pictures\Screenshots, OneDrive's copy of it, Videos\Captures, Pictures, Desktop and Downloads. If they are saved somewhere else, say where and use files.list on it.`;
  }
  return candidates
    .map(({ path, at, bytes }) => `${path} — ${describeAge(Date.now() - at)}, ${Math.round(bytes / 1024)} KB`)
    .join('\n');
}
