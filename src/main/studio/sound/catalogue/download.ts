// Brings a sound of the free catalogue onto this computer, with a file beside it that names its maker.
import { mkdir, readdir, rm, utimes, writeFile } from 'node:fs/promises';
import path from 'node:path';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { SYSTEM_TROUBLES } from '../../../../shared/basics/plain-trouble.ts';
import { type InTurn, oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { MINUTE_MS } from '../../../../shared/basics/time.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { outsideUrl } from '../../../core/net/addresses.ts';
import { renameInTime } from '../../../core/store/atomic-file.ts';
import { creditFileOf, enforceCacheCap, isCreditFile } from './cache.ts';
import { type CatalogHit, creditFor, webAddress } from './hits.ts';
import { MAX_SOUND_BYTES, saveBody, TooLarge } from './save-body.ts';
import { STOPPED, UNREACHABLE } from './search.ts';

const DOWNLOAD_MS = MINUTE_MS;
const MAX_CACHE_BYTES = 200 * 1024 * 1024;
const PARTIAL = '.part';

const AUDIO_EXTENSIONS = wordSet('mp3 wav ogg oga opus flac m4a aac aif aiff webm mp4');
const BY_TYPE: readonly (readonly [type: RegExp, extension: string])[] = [
  [/mpeg/, 'mp3'],
  [/wav/, 'wav'],
  [/ogg/, 'ogg'],
  [/flac/, 'flac'],
  [/mp4|aac/, 'm4a'],
];
const SOUND_TYPES = /^(?:audio\/.*|application\/ogg|video\/(?:ogg|webm|mp4))$/;
const ANY_BYTES = /^(?:application|binary)\/octet-stream$/;

export type Download = { ok: true; path: string } | { ok: false; error: string };

export interface DownloadOptions {
  dir: string;
  maxBytes?: number;
  maxCacheBytes?: number;
  signal?: AbortSignal;
  /** Sounds that the cache must keep. */
  inUse?: () => Promise<readonly string[]>;
  /** Is told which sounds had to make room. */
  onRemoved?: (files: readonly string[]) => Promise<unknown>;
}

/** An expected failure, as a sentence for the user. */
class Refusal extends Error {}

function safeName(text: string, longest: number): string {
  const safe = text.replace(/[^\w.-]+/g, '_').replace(/^[._]+/, '');
  return safe.slice(0, longest) || 'x';
}

const cacheBase = ({ provider, id }: CatalogHit) =>
  `${safeName(provider.toLowerCase(), 24)}-${safeName(id, 80)}`;

function extensionFor({ filetype, audioUrl }: CatalogHit, type: string): string {
  const named = (filetype ?? '').replace(/[^a-z0-9]/g, '');
  const [, written = ''] = /\.([a-z0-9]{2,5})$/i.exec(URL.parse(audioUrl)?.pathname ?? '') ?? [];
  const known = [named, written.toLowerCase()].find((extension) => AUDIO_EXTENSIONS.has(extension));
  return known ?? BY_TYPE.find(([pattern]) => pattern.test(type))?.[1] ?? 'mp3';
}

function writeCredit(hit: CatalogHit, file: string, flag: 'w' | 'wx'): Promise<void> {
  return writeFile(creditFileOf(file), JSON.stringify(creditFor(hit), null, 2), { flag });
}

async function cachedFile(hit: CatalogHit, dir: string): Promise<string | null> {
  const start = `${cacheBase(hit)}.`;
  const names = await readdir(dir);
  const name = names.find((each) => each.startsWith(start) && !isCreditFile(each) && !each.endsWith(PARTIAL));
  if (!name) return null;
  const file = path.join(dir, name);
  const now = new Date();
  await utimes(file, now, now).catch(() => {});
  await writeCredit(hit, file, 'wx').catch(() => {});
  return file;
}

async function fetchSound(hit: CatalogHit, options: DownloadOptions): Promise<string> {
  const { dir, maxBytes = MAX_SOUND_BYTES } = options;
  const signal = eitherSignal(AbortSignal.timeout(DOWNLOAD_MS), options.signal);
  const response = await fetch(outsideUrl(hit.audioUrl), { signal });
  const type = (response.headers.get('content-type') ?? '').split(';', 1)[0]?.trim().toLowerCase() ?? '';
  const extension = extensionFor(hit, type);
  const isSound = SOUND_TYPES.test(type) || (ANY_BYTES.test(type) && AUDIO_EXTENSIONS.has(extension));
  if (!response.ok || !response.body || !isSound) {
    await response.body?.cancel();
    throw new Refusal(
      response.ok && response.body ? "That link isn't an audio file." : "The sound couldn't be downloaded.",
    );
  }
  const file = path.join(dir, `${cacheBase(hit)}.${extension}`);
  const partial = file + PARTIAL;
  try {
    const bytes = await saveBody(response, partial, { maxBytes, signal });
    if (bytes === 0) throw new Refusal('The sound came back empty.');
    await renameInTime(partial, file);
  } finally {
    await rm(partial, { force: true });
  }
  await writeCredit(hit, file, 'w');
  return file;
}

async function download(hit: CatalogHit, options: DownloadOptions): Promise<string> {
  const { dir, maxCacheBytes = MAX_CACHE_BYTES, inUse, onRemoved } = options;
  const known = await cachedFile(hit, dir);
  if (known) return known;
  const file = await fetchSound(hit, options);
  const spared = new Set([file, ...((await inUse?.()) ?? [])]);
  const removed = await enforceCacheCap(dir, maxCacheBytes, spared);
  if (removed.length > 0) await onRemoved?.(removed);
  return file;
}

function failureOf(error: unknown, signal?: AbortSignal): string {
  if (error instanceof Refusal) return error.message;
  if (error instanceof TooLarge) return 'That file is too big to download.';
  if (signal?.aborted) return STOPPED;
  return errorCode(error) === 'ENOSPC' ? SYSTEM_TROUBLES.full : UNREACHABLE;
}

/** Two downloads of one sound would write the same file, and two trims count the same room. */
const inTurn: InTurn = oneAtATime();

/** Never rejects. A sound that is there already is not fetched again. */
export async function downloadHit(hit: CatalogHit, options: DownloadOptions): Promise<Download> {
  if (!webAddress(hit.audioUrl)) return { ok: false, error: 'This sound has no file to download.' };
  try {
    await mkdir(options.dir, { recursive: true });
  } catch {
    return { ok: false, error: "Couldn't make the sound folder." };
  }
  try {
    return { ok: true, path: await inTurn(() => download(hit, options)) };
  } catch (error) {
    return { ok: false, error: failureOf(error, options.signal) };
  }
}
