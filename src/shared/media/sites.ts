// The hosts of the sites whose videos can be transcribed, for the program and for the browser helper.
import { liesAt } from '../browser/lies-at.ts';

export type Site =
  | 'youtube'
  | 'tiktok'
  | 'instagram'
  | 'facebook'
  | 'x'
  | 'vimeo'
  | 'reddit'
  /** A media file's own address. */
  | 'direct'
  /** Any other page. */
  | 'web';

export const YOUTUBE = { main: 'youtube.com', short: 'youtu.be', embed: 'youtube-nocookie.com' } as const;

interface SiteHosts {
  /** As a sentence names it. */
  name: string;
  /** Where its pages and short links are. */
  pages: readonly string[];
  /** Where a page only plays: an address there is a media file only when its name says so. */
  players: readonly string[];
  /** Where its media files come from. */
  media: readonly string[];
}

/** In the order in which a link is put to them. */
const SITE_HOSTS: ReadonlyMap<Site, SiteHosts> = new Map([
  [
    'youtube',
    { name: 'YouTube', pages: Object.values(YOUTUBE), players: [YOUTUBE.main, YOUTUBE.embed], media: [] },
  ],
  [
    'tiktok',
    {
      name: 'TikTok',
      pages: ['tiktok.com'],
      players: [],
      media: ['tiktokcdn.com', 'tiktokv.com', 'tiktokcdn-us.com'],
    },
  ],
  [
    'instagram',
    {
      name: 'Instagram',
      pages: ['instagram.com', 'instagr.am'],
      players: ['instagram.com'],
      media: ['cdninstagram.com'],
    },
  ],
  [
    'facebook',
    {
      name: 'Facebook',
      pages: ['facebook.com', 'fb.watch', 'fb.com'],
      players: ['facebook.com'],
      media: ['fbcdn.net'],
    },
  ],
  [
    'x',
    {
      name: 'X',
      pages: ['x.com', 'twitter.com'],
      players: ['x.com', 'twitter.com'],
      media: ['video.twimg.com'],
    },
  ],
  ['vimeo', { name: 'Vimeo', pages: ['vimeo.com'], players: ['player.vimeo.com'], media: ['vimeocdn.com'] }],
  ['reddit', { name: 'Reddit', pages: ['reddit.com', 'redd.it'], players: [], media: ['v.redd.it'] }],
]);

/** Serves the media of several of them. */
const SHARED_MEDIA = ['akamaized.net'];
/** TikTok numbers its delivery hosts by region: tiktokcdn-eu.com. */
const TIKTOK_REGION = /(?:^|\.)tiktokcdn-[a-z\d]+\.com$/;

function isWithin(host: string, domains: readonly string[]): boolean {
  return domains.some((domain) => liesAt(host, domain));
}

/** Undefined for a host that is none of theirs. */
export function siteOfHost(host: string): Site | undefined {
  return [...SITE_HOSTS].find(([, { pages }]) => isWithin(host, pages))?.[0];
}

export function isPlayerHost(host: string): boolean {
  return [...SITE_HOSTS.values()].some(({ players }) => isWithin(host, players));
}

export function isMediaHost(host: string): boolean {
  const delivers = [...SITE_HOSTS.values()].some(({ media }) => isWithin(host, media));
  return delivers || isWithin(host, SHARED_MEDIA) || TIKTOK_REGION.test(host);
}

export function siteName(site: string): string {
  if (site === 'direct') return 'a video file';
  return [...SITE_HOSTS].find(([id]) => id === site)?.[1].name ?? 'a web page';
}
