// Links to clips, and which of the addresses on a clip's page are whole media files that can be fetched.
import { asList, asRecord, asString, asTrimmed, isOneOf, toText } from '../../../../shared/basics/records.ts';
import { isMediaHost, isPlayerHost, type Site, siteOfHost } from '../../../../shared/media/sites.ts';

export interface ClipLink {
  /** Absolute, as a browser writes it. */
  url: string;
  site: Site;
}

type MediaKind =
  | 'audio'
  /** A picture without sound. */
  | 'video'
  /** Both together. */
  | 'muxed';

export interface MediaCandidate {
  url: string;
  /** How the address was found. */
  via: string;
  kind: MediaKind;
}

const MEDIA_FILE = /\.(?:mp4|m4v|mov|webm|m4a|mp3|ogg|oga|wav|mkv)$/i;
const AUDIO_FILE = /\.(?:m4a|mp3|aac|opus|oga|ogg|wav|weba)$/i;
const STREAM_FILE = /\.(?:m3u8|mpd|ts|m4s)$/i;
const STREAM_IN_ADDRESS = /\.(?:m3u8|mpd)(?:\?|$)/i;
const PAGE_FILE = /\.(?:html?|php|aspx?)$/i;
/** A request for a piece of a file. */
const PIECE_KEYS = ['bytestart', 'byteend', 'range'];

const HAS_SCHEME = /^[a-z][a-z\d+.-]*:/i;
const STARTS_WITH_HOST = /^[\w-]+(?:\.[\w-]+)+(?:[/?]|$)/;

/** Best first. Whatever else a page names comes last. */
const VIA_ORDER = new Map([
  ['json', 0],
  ['src', 1],
  ['currentSrc', 1],
  ['og', 2],
  ['resource', 3],
]);
const OTHER_VIA = 4;

const isWeb = (url: URL | null): url is URL => url?.protocol === 'https:' || url?.protocol === 'http:';

/** Undefined for what is no web address. */
export function classifyLink(value: unknown): ClipLink | undefined {
  const text = toText(value ?? '')
    .trim()
    .replace(/^</, '')
    .replace(/>$/, '');
  if (!text || (!HAS_SCHEME.test(text) && !STARTS_WITH_HOST.test(text))) return undefined;
  const url = URL.parse(HAS_SCHEME.test(text) ? text : `https://${text}`);
  if (!isWeb(url)) return undefined;
  const host = url.hostname.toLowerCase().replace(/^(?:www|m|mobile|web)\./, '');
  return { url: url.href, site: siteOfHost(host) ?? (MEDIA_FILE.test(url.pathname) ? 'direct' : 'web') };
}

/** False for a page, a stream and a piece of a file. */
export function isWholeFile(address: string, via = ''): boolean {
  const url = URL.parse(address);
  if (!isWeb(url) || STREAM_FILE.test(url.pathname) || STREAM_IN_ADDRESS.test(address)) return false;
  if (PIECE_KEYS.some((key) => url.searchParams.has(key))) return false;
  if (MEDIA_FILE.test(url.pathname)) return true;
  const host = url.hostname.toLowerCase();
  if (isPlayerHost(host)) return false;
  return isMediaHost(host) || (via === 'json' && !PAGE_FILE.test(url.pathname));
}

function mediaKind(address: string, declared: unknown = ''): MediaKind {
  if (isOneOf(declared, ['video', 'audio'])) return declared;
  return AUDIO_FILE.test(URL.parse(address)?.pathname ?? '') ? 'audio' : 'muxed';
}

/** The files with sound that a page revealed, the smallest and surest first. */
export function mediaCandidates(probe: unknown): MediaCandidate[] {
  const { candidates, src, currentSrc, ogVideo } = asRecord(probe);
  const named = [
    ...asList(candidates).map(asRecord),
    { url: src, via: 'src' },
    { url: currentSrc, via: 'currentSrc' },
    { url: ogVideo, via: 'og' },
  ];
  const kept = new Map<string, MediaCandidate>();
  for (const entry of named) {
    const url = asTrimmed(entry.url);
    const via = asString(entry.via);
    const kind = mediaKind(url, 'kind' in entry ? entry.kind : '');
    if (kind !== 'video' && !kept.has(url) && isWholeFile(url, via)) kept.set(url, { url, via, kind });
  }
  const rank = ({ kind, via }: MediaCandidate) =>
    (kind === 'audio' ? 0 : 10) + (VIA_ORDER.get(via) ?? OTHER_VIA);
  return [...kept.values()].toSorted((one, other) => rank(one) - rank(other));
}

/** The numbers of the chunks that cover a range. All lengths are in seconds but the range's. */
export function chunksFor(
  duration: number,
  chunkSeconds: number,
  { fromMs, toMs }: { fromMs: number; toMs?: number },
): number[] {
  const last = Math.max(1, Math.ceil(duration / chunkSeconds)) - 1;
  const chunkOf = (ms: number) => ms / 1000 / chunkSeconds;
  const from = Math.min(last, Math.max(0, Math.floor(chunkOf(fromMs))));
  const to = toMs === undefined ? last : Math.min(last, Math.max(from, Math.ceil(chunkOf(toMs)) - 1));
  return Array.from({ length: to - from + 1 }, (_, at) => from + at);
}
