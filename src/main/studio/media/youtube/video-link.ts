// Recognising a YouTube video in whatever the user or the model passes.
import { toText } from '../../../../shared/basics/records.ts';
import { YOUTUBE } from '../../../../shared/media/sites.ts';

const VIDEO_ID = /^[\w-]{11}$/;
const ID_IN_PATH = /^\/(?:shorts|live|embed|v|e)\/([\w-]{11})(?:\/|$)/;
const HAS_SCHEME = /^[a-z]+:\/\//i;

const idOr = (text: string | null | undefined) => (text && VIDEO_ID.test(text) ? text : '');

/** Empty for anything but a video's id or address. */
export function parseVideoId(value: unknown): string {
  const text = toText(value ?? '').trim();
  if (VIDEO_ID.test(text)) return text;
  const url = URL.parse(HAS_SCHEME.test(text) ? text : `https://${text}`);
  const host = url?.hostname.toLowerCase().replace(/^(?:www|m|music)\./, '');
  if (!url || !host) return '';
  if (host === YOUTUBE.short) return idOr(url.pathname.split('/')[1]);
  if (host !== YOUTUBE.main && host !== YOUTUBE.embed) return '';
  return url.pathname === '/watch'
    ? idOr(url.searchParams.get('v'))
    : (ID_IN_PATH.exec(url.pathname)?.[1] ?? '');
}

/** Whether the address is of the page on which a video plays with its captions. */
export function isWatchPage(address: string): boolean {
  const url = URL.parse(address);
  const isMain = url?.hostname.toLowerCase().replace(/^(?:www|m)\./, '') === YOUTUBE.main;
  return isMain && url.pathname === '/watch' && idOr(url.searchParams.get('v')) !== '';
}

export function watchAddress(videoId: string): string {
  return `https://www.${YOUTUBE.main}/watch?v=${videoId}`;
}
