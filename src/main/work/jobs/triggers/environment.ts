// What the trigger hub sees of the world: the clock, files, folders and pages.
import fs from 'node:fs';
import { dirname, join } from 'node:path';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { isReceiving } from '../../../abilities/files/arriving/downloads.ts';
import { gmailReplies } from '../../../abilities/services/google/mail-replies.ts';
import { refuse } from '../../../core/files/guard.ts';
import { dateHolds } from '../../../core/store/sure-date.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';

interface MailReplies {
  /** For the log. */
  name: string;
  isConnected(): boolean;
  hasReply(thread: string, since: number, from?: string): Promise<{ replied: boolean; detail: string }>;
}

export interface TriggerEnvironment {
  now(): number;
  /** False while `now` may be far from the truth. */
  dateHolds?(): boolean;
  exists(path: string): boolean;
  stat(path: string): Pick<fs.Stats, 'size' | 'mtimeMs' | 'ino' | 'birthtimeMs'> | null;
  /** Whether `path` is a folder into which something is being downloaded. */
  isReceiving?(path: string): boolean;
  /** The files that came into the folder `path` after that time, newest first. */
  arrivedIn?(path: string, since: number): string[];
  /** Why that path is not the agent's to look at. */
  refusal?(path: string): string | null;
  /** Watches `path` if it is a folder, else the folder that holds it. Null when it cannot be watched. */
  watchFolder?(path: string, onChange: () => void): Unsubscribe | null;
  /** Null on any failure. */
  fetchPage?(url: string): Promise<string | null>;
  mail?: MailReplies;
}

const PAGE_TIMEOUT_MS = 20 * SECOND_MS;
const MAX_PAGE_CHARS = 5_000_000;

/** Empty for a missing file. */
export function fileStamp(env: TriggerEnvironment, path: string): string {
  if (!env.exists(path)) return '';
  const stats = env.stat(path);
  return stats ? `${stats.size}:${Math.round(stats.mtimeMs)}` : 'present';
}

/** When the file of a stamp was last written. */
export function stampedAt(stamp: string): number {
  return Number(stamp.split(':')[1]) || 0;
}

/** Stays the same while a file is written to, and changes when another takes its place. */
export function fileIdentity(env: TriggerEnvironment, path: string): string {
  const stats = env.stat(path);
  return stats ? `${stats.ino}:${stats.birthtimeMs}` : 'present';
}

/** A trigger's path comes from a model, so it passes the file guard. Null when it does not, or `look` fails. */
function vetted<T>(path: string, look: (resolved: string) => T): T | null {
  try {
    const resolved = resolvePath(path);
    return refuse(resolved) ? null : look(resolved);
  } catch {
    return null;
  }
}

export function isFolder(path: string): boolean {
  return vetted(path, (resolved) => fs.statSync(resolved).isDirectory()) === true;
}

/** By when each was put there, as a file that is moved keeps the time of its content. */
function arrivedIn(path: string, since: number): string[] {
  const listed = vetted(path, (folder) =>
    fs
      .readdirSync(folder, { withFileTypes: true })
      .filter((entry) => entry.isFile() && !entry.name.startsWith('.'))
      .map(({ name }) => ({ path: join(folder, name), at: fs.statSync(join(folder, name)).ctimeMs })),
  );
  return (listed ?? [])
    .filter(({ at }) => at > since)
    .sort((one, other) => other.at - one.at)
    .map((file) => file.path);
}

function watchFolder(path: string, onChange: () => void): Unsubscribe | null {
  return vetted(path, (resolved) => {
    const watcher = fs.watch(
      isFolder(resolved) ? resolved : dirname(resolved),
      { persistent: false },
      onChange,
    );
    // The tick still checks the file.
    watcher.on('error', () => watcher.close());
    return () => watcher.close();
  });
}

async function fetchPage(url: string): Promise<string | null> {
  try {
    const { ok, body } = await fetch(url, { signal: AbortSignal.timeout(PAGE_TIMEOUT_MS) });
    if (!ok) return (await body?.cancel()) ?? null;
    let html = '';
    for await (const piece of body?.pipeThrough(new TextDecoderStream()) ?? []) {
      html += piece;
      if (html.length >= MAX_PAGE_CHARS) break;
    }
    return html.slice(0, MAX_PAGE_CHARS);
  } catch {
    return null;
  }
}

export const realEnvironment: TriggerEnvironment = {
  now: () => Date.now(),
  dateHolds,
  exists: (path) => vetted(path, fs.existsSync) === true,
  stat: (path) => vetted(path, (resolved) => fs.statSync(resolved)),
  arrivedIn: (path, since) => (isFolder(path) ? arrivedIn(path, since) : []),
  isReceiving: (path) => isFolder(path) && vetted(path, isReceiving) === true,
  refusal: (path) => refuse(resolvePath(path)),
  watchFolder,
  fetchPage,
  mail: gmailReplies,
};
