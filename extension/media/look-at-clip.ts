// What a page tells of the clip on it: its words, its length, and where its file may lie.
import { type Site, siteOfHost } from '../../src/shared/media/sites.ts';
import { escapeRegExp } from '../../src/shared/text/strings.ts';
import { findVideo } from './find-video.ts';
import { ANY_MEDIA, SITE_PAGES } from './site-pages.ts';

const MAX_CANDIDATES = 40;
const MEDIA_FILE = /\.(?:mp4|m4v|mov|webm|m4a|mp3|ogg|oga|wav|mkv|aac|opus|weba)$/i;

interface Candidate {
  url: string;
  via: 'json' | 'resource';
  kind?: string;
}

const metaContent = (name: string) =>
  document.querySelector<HTMLMetaElement>(`meta[property="${name}"], meta[name="${name}"]`)?.content ?? '';

/** A page that moved on by script still holds the data of the post that it was loaded with. */
function isAsLoaded(): boolean {
  const [navigation] = performance.getEntriesByType('navigation');
  return !navigation || URL.parse(navigation.name)?.pathname === location.pathname;
}

function unquoted(text: string): string {
  try {
    return String(JSON.parse(`"${text}"`));
  } catch {
    return '';
  }
}

/** `name` holds an address, or a list whose first entry has one as its `url`. */
function addressesUnder(name: string, data: string): string[] {
  const value = String.raw`"((?:[^"\\]|\\.)*)"`;
  const inList = String.raw`\[\s*\{[^{}]*?"url"\s*:\s*`;
  const pattern = new RegExp(String.raw`"${escapeRegExp(name)}"\s*:\s*(?:${inList})?${value}`, 'g');
  return Array.from(data.matchAll(pattern), ([, text = '']) => unquoted(text)).filter(Boolean);
}

function embeddedMedia(site: Site | undefined): Candidate[] {
  const names = Object.entries({ ...(site && SITE_PAGES[site]?.media), ...ANY_MEDIA });
  const data = Array.from(document.querySelectorAll('script:not([src])'), (script) => script.textContent);
  return data.flatMap((text) =>
    names.flatMap(([name, kind]) =>
      text.includes(`"${name}"`)
        ? addressesUnder(name, text).map((address) => ({
            url: URL.parse(address, location.href)?.href ?? address,
            via: 'json' as const,
            kind,
          }))
        : [],
    ),
  );
}

function loadedMedia(): Candidate[] {
  // On a page of many videos, a loaded file may be that of any.
  if (document.querySelectorAll('video').length > 1) return [];
  return performance
    .getEntriesByType('resource')
    .filter(({ name }) => MEDIA_FILE.test(URL.parse(name)?.pathname ?? ''))
    .map(({ name }) => ({ url: name, via: 'resource' }));
}

export function lookAtClip() {
  const site = siteOfHost(location.hostname);
  const { caption, login } = (site && SITE_PAGES[site]) ?? {};
  const video = findVideo();
  const fresh = isAsLoaded();
  const duration = video?.duration ?? 0;
  return {
    found: video !== undefined,
    login: video === undefined && (login?.test(location.pathname) ?? false),
    title: (fresh && metaContent('og:title')) || document.title,
    caption: (caption && document.querySelector(caption)?.textContent) || '',
    // A stream without an end has an endless length.
    duration: Number.isFinite(duration) ? duration : 0,
    candidates: [...(fresh ? embeddedMedia(site) : []), ...loadedMedia()].slice(0, MAX_CANDIDATES),
    src: video?.src ?? '',
    currentSrc: video?.currentSrc ?? '',
    ogVideo: fresh ? metaContent('og:video:secure_url') || metaContent('og:video') : '',
  };
}
