// Brings an offered installer into the data folder ahead of time, and lets it in only when it is the published one.
import { createHash } from 'node:crypto';
import fs from 'node:fs';
import path from 'node:path';
import { pipeline } from 'node:stream/promises';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { said } from '../../../shared/language/said.ts';
import { wholeMegabytes } from '../../../shared/text/file-size.ts';
import type { UpdateOffer } from '../../../shared/updates/update-state.ts';
import { logger } from '../../core/log/logger.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { selfUpdates } from '../../core/machine/store-package.ts';
import { outsideUrl } from '../../core/net/addresses.ts';
import { renameInTime } from '../../core/store/atomic-file.ts';
import { sizeOf } from '../../core/store/file-facts.ts';
import { checksumOf, userAgent } from './feed.ts';
import { isStaged, recordStaged, stagedPath, sweepStaged } from './installers.ts';
import { publish } from './state.ts';

const log = logger('update');

const COPY_CHUNK_BYTES = 1024 * 1024;
const PROGRESS_EVERY_MS = 120;
/** The checks leave a download alone, so one that has stalled must end by itself. */
const STALLED_AFTER_MS = 2 * MINUTE_MS;

let staging: Promise<boolean> | undefined;

/** The installer will be run unseen, so a download must prove itself. A file from the feed folder has no checksum. */
function checksumVerdict(offer: UpdateOffer, digest: string): { ok: boolean; reason: string } {
  const published = checksumOf(offer.sha512);
  if (!published) return { ok: !offer.url, reason: 'no checksum published' };
  if (published === digest) return { ok: true, reason: 'checksum matches' };
  return { ok: false, reason: 'the download does not match the published checksum' };
}

async function openInstaller(offer: UpdateOffer, signal: AbortSignal): Promise<AsyncIterable<Uint8Array>> {
  if (!offer.url) return fs.createReadStream(offer.file, { highWaterMark: COPY_CHUNK_BYTES, signal });
  const response = await fetch(outsideUrl(offer.url), { headers: { 'user-agent': userAgent() }, signal });
  if (response.ok && response.body) return response.body;
  await response.body?.cancel();
  throw new Error(`the download answered ${response.status}`);
}

async function transfer(offer: UpdateOffer, target: string): Promise<{ bytes: number; digest: string }> {
  const stalled = new AbortController();
  const stallTimer = setTimeout(() => stalled.abort(new Error('the download stalled')), STALLED_AFTER_MS);
  const hash = createHash('sha512');
  let bytes = 0;
  let publishedAt = Date.now();

  async function* measured(): AsyncIterable<Uint8Array> {
    for await (const chunk of await openInstaller(offer, stalled.signal)) {
      stallTimer.refresh();
      hash.update(chunk);
      bytes += chunk.length;
      // It is the wrong file already, and one without end would fill the disk.
      if (offer.size > 0 && bytes > offer.size) return;
      yield chunk;
      if (Date.now() - publishedAt < PROGRESS_EVERY_MS) continue;
      publishedAt = Date.now();
      publish({ received: bytes });
    }
  }

  // Opened first, so that the file exists by the time that a failure has it removed.
  const file = await fs.promises.open(target, 'w');
  try {
    await pipeline(measured(), file.createWriteStream({ flush: true }));
  } finally {
    clearTimeout(stallTimer);
    await file.close();
  }
  publish({ received: bytes });
  return { bytes, digest: hash.digest('base64') };
}

async function fetchChecked(offer: UpdateOffer): Promise<number> {
  const installer = stagedPath(offer.version);
  const partial = `${installer}.part`;
  await fs.promises.mkdir(path.dirname(installer), { recursive: true });
  try {
    const { bytes, digest } = await transfer(offer, partial);
    if (offer.size > 0 && bytes !== offer.size)
      throw new Error(`the copy is ${bytes} bytes but the installer is ${offer.size}`);
    const verdict = checksumVerdict(offer, digest);
    if (!verdict.ok) throw new Error(verdict.reason);
    await renameInTime(partial, installer);
    return bytes;
  } finally {
    await fs.promises.rm(partial, { force: true });
  }
}

function becomeReady(offer: UpdateOffer, size: number): true {
  sweepStaged(offer.version);
  recordStaged(offer, size);
  publish({ stage: 'ready', version: offer.version, received: size, total: size, error: null });
  return true;
}

async function stageAfresh(offer: UpdateOffer): Promise<boolean> {
  publish({ stage: 'downloading', version: offer.version, received: 0, total: offer.size, error: null });
  try {
    const size = await fetchChecked(offer);
    log.info(`${offer.version} staged (${wholeMegabytes(size)} MB)`);
    return becomeReady(offer, size);
  } catch (error) {
    log.error('could not stage the installer:', error);
    const failure = offer.url
      ? said('The update could not be downloaded. It will try again on its own.')
      : said('The update could not be copied. It will try again on its own.');
    publish({ stage: 'failed', error: failure });
    return false;
  }
}

/** True when the installer is staged. Never rejects; a call during a staging shares that one's result. */
export async function stageUpdate(offer: UpdateOffer): Promise<boolean> {
  if (!selfUpdates() || !capabilityOn('silent-update')) return false;
  if (staging) return staging;
  if (isStaged(offer)) return becomeReady(offer, sizeOf(stagedPath(offer.version)));
  staging = stageAfresh(offer).finally(() => (staging = undefined));
  return staging;
}
