// Which sites a permission covers. The three matchers clean their patterns differently, and stay apart.
import { liesAt } from '../../../shared/browser/lies-at.ts';
import { isSecurePage } from '../../../shared/browser/secure-page.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';

/** Anybody can have a name under these, so a login for one name must never reach the next. */
export const OPEN_TO_ANYBODY = wordSet(`
  ne.jp or.jp gr.jp me.uk ltd.uk plc.uk or.kr re.kr in.th or.th web.id my.id or.id nom.br art.br
  github.io gitlab.io vercel.app netlify.app pages.dev workers.dev deno.dev web.app firebaseapp.com appspot.com
  herokuapp.com onrender.com fly.dev azurewebsites.net amplifyapp.com cloudfront.net glitch.me replit.app replit.dev
  repl.co surge.sh lovable.app bubbleapps.io webflow.io framer.app framer.website notion.site wixsite.com blogspot.com
  myshopify.com ngrok.io ngrok.app ngrok-free.app trycloudflare.com duckdns.org ddns.net hopto.org`);

const PUBLIC_SUFFIXES = OPEN_TO_ANYBODY.union(
  wordSet(`
    com net org edu gov mil int info biz io co ai app dev me tv us uk ca de fr es it nl se no dk fi pl ru jp cn in br
    au nz ch at be cz gr hu ie pt ro sk tr ua za mx ar cl co.uk org.uk ac.uk gov.uk com.au net.au org.au co.jp co.nz
    com.br com.cn co.za com.mx co.in com.tr com.sg com.hk com.tw co.kr com.ar com.pl`),
);

const SCHEME = /^https?:\/\//;
const LEADING_WILDCARD = /^\*\./;
const TRAILING_WILDCARD = /\*$/;

/** The host of a full address; empty for anything else. */
export function hostOfUrl(url: string): string {
  return URL.parse(url)?.hostname.toLowerCase() ?? '';
}

/** The host of a full address or of a bare one. */
export function hostOfOrigin(origin: string): string {
  return hostOfUrl(origin) || (origin.toLowerCase().replace(SCHEME, '').split('/')[0] ?? '');
}

/** The host that an entry may be stored for, or empty when the value would cover a whole suffix or is no host. */
export function normalizeOrigin(value: string): string {
  const text = value.trim().toLowerCase();
  const host = hostOfUrl(text.includes('://') ? text : `https://${text}`).replace(/^www\./, '');
  return host.includes('*') || PUBLIC_SUFFIXES.has(host) ? '' : host;
}

/** Decides whether a use is permitted. */
export function matchOriginPattern(host: string, pattern: string): boolean {
  const site = pattern
    .replace(SCHEME, '')
    .replace(TRAILING_WILDCARD, '')
    .replace(LEADING_WILDCARD, '')
    .toLowerCase();
  return site.includes('.') && !PUBLIC_SUFFIXES.has(site) && liesAt(host, site);
}

function withoutWildcards(pattern: string): string {
  return pattern.replace(SCHEME, '').replace(LEADING_WILDCARD, '').replace(TRAILING_WILDCARD, '');
}

/** Finds the entries to offer for a page. */
export function matchesOrigin(url: string, pattern: string): boolean {
  return liesAt(hostOfUrl(url), withoutWildcards(pattern).toLowerCase());
}

/** The last look at a page's real address before a secret is typed into it. */
export function pageMatchesOrigin(url: string, pattern: string): boolean {
  const site = withoutWildcards(pattern.trim().toLowerCase());
  return isSecurePage(url) && site.includes('.') && !site.includes('*') && liesAt(hostOfUrl(url), site);
}
