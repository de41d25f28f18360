// What Shazam's site shows: its listen button, what it says of itself, and the song it has found. It acts on no other
// site. What it does not recognise it leaves out, for the program to tell that the site has changed.
import { liesAt } from '../../src/shared/browser/lies-at.ts';
import { BUTTON, isShown, squeeze } from './elements/dom.ts';
import { textOf } from './elements/drawn-text.ts';
import { isDisabled, nameOf } from './elements/naming.ts';

const SITE = 'shazam.com';
/** By its accessible name, which outlives the site's class names. */
const LISTEN_NAME =
  /^(?:(?:tap|click|press) to shazam|shazam(?: button)?|listen|start listening|اضغط لاستخدام shazam)$/i;
const LISTENING_NAME = /listening|shazaming|recogni[sz]ing|searching/i;
const NOTICES = '[role=alert], [role=status], [aria-live]:not([aria-live=off]), [role=dialog], dialog[open]';
const MAX_NOTICES = 10;
const MAX_NOTICE_CHARS = 300;
const SPOTIFY_LINK = 'a[href^="spotify:track:"], a[href*="open.spotify.com/"]';

export function isShazam(): boolean {
  return liesAt(location.hostname, SITE);
}

function listenButtons(): HTMLElement[] {
  return Array.from(document.querySelectorAll<HTMLElement>(BUTTON)).filter((button) => {
    const name = nameOf(button);
    return isShown(button) && (LISTEN_NAME.test(name) || LISTENING_NAME.test(name));
  });
}

/** False when there is none to press. */
export function shazamListen(): boolean {
  const button = isShazam()
    ? listenButtons().find((one) => LISTEN_NAME.test(nameOf(one)) && !isDisabled(one))
    : undefined;
  button?.click();
  return button !== undefined;
}

const contentOf = (selector: string) => document.querySelector<HTMLMetaElement>(selector)?.content;

function notices(): string[] {
  return Array.from(document.querySelectorAll(NOTICES))
    .filter(isShown)
    .map((notice) => textOf(notice).slice(0, MAX_NOTICE_CHARS))
    .filter(Boolean)
    .slice(0, MAX_NOTICES);
}

/** The light reading leaves out what only a song's own page tells. */
export function shazamReading(light: boolean) {
  if (!isShazam()) return null;
  const seen = {
    url: location.href,
    title: squeeze(document.title),
    notices: notices(),
    button: listenButtons().map(nameOf),
  };
  if (light) return seen;
  const structured = document.querySelectorAll('script[type="application/ld+json"]');
  return {
    ...seen,
    ogTitle: contentOf('meta[property="og:title"]'),
    ogDescription: contentOf('meta[property="og:description"]'),
    ld: Array.from(structured, ({ textContent }) => textContent),
    spotify: document.querySelector<HTMLAnchorElement>(SPOTIFY_LINK)?.href,
  };
}
