// Fetches the user's Google profile picture for the pages, which may load nothing from outside themselves.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { outsideUrl } from '../net/addresses.ts';

const log = logger('account');

const PICTURE_SIZE = 96;
const MAX_BYTES = 256 * 1024;
const RETRY_AFTER_MS = 10 * MINUTE_MS;
const TIMEOUT_MS = 8000;
const PICTURE_TYPES = ['image/png', 'image/jpeg', 'image/webp', 'image/gif'];
const GOOGLE_PICTURE_URL = /^https:\/\/lh\d+\.googleusercontent\.com\//;
const SIZE_SUFFIX = /=s\d+(?:-c)?$/;

let fetched: { url: string; dataUrl: string } | undefined;
let failed: { url: string; at: number } | undefined;

function isGooglePictureUrl(value: unknown): value is string {
  return typeof value === 'string' && GOOGLE_PICTURE_URL.test(value);
}

/** Asks for a square crop. */
function sizedPictureUrl(url: string): string {
  return `${url.replace(SIZE_SUFFIX, '')}=s${PICTURE_SIZE}-c`;
}

async function download(url: string): Promise<string> {
  const response = await fetch(outsideUrl(sizedPictureUrl(url)), { signal: AbortSignal.timeout(TIMEOUT_MS) });
  const contentType = response.headers.get('content-type') ?? '';
  const mediaType = contentType.replace(/;.*/, '').trim().toLowerCase();
  if (!response.ok || !PICTURE_TYPES.includes(mediaType)) {
    throw new Error(`HTTP ${response.status} ${contentType}`);
  }
  const bytes = Buffer.from(await response.arrayBuffer());
  if (bytes.length === 0 || bytes.length > MAX_BYTES) throw new Error(`${bytes.length} bytes`);
  return `data:${mediaType};base64,${bytes.toString('base64')}`;
}

export async function avatarDataUrl(url: unknown): Promise<string | null> {
  if (!isGooglePictureUrl(url)) return null;
  if (fetched?.url === url) return fetched.dataUrl;
  if (failed?.url === url && Date.now() - failed.at < RETRY_AFTER_MS) return null;
  try {
    fetched = { url, dataUrl: await download(url) };
    failed = undefined;
    return fetched.dataUrl;
  } catch (error) {
    log.warn('the profile picture could not be fetched:', errorMessage(error).slice(0, 120));
    failed = { url, at: Date.now() };
    return null;
  }
}
