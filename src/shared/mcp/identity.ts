// Who a remote tool server is, as far as its address tells: its name, its site and its brand mark.
import { asList, asRecord, asString } from '../basics/records.ts';
import { registrableDomain } from '../browser/lies-at.ts';
import { type Said, said } from '../language/said.ts';
import { splitWords, upperFirst } from '../text/strings.ts';
import { KNOWN_HOSTS, MCP_DIRECTORY } from './directory.ts';
import { secureEndpoint } from './loopback.ts';

const UNKNOWN = 'MCP server';
const MAX_SLUG_LENGTH = 32;

export type CheckedUrl = { ok: true; url: string } | { ok: false; reason: Said };

/** Whether an address that the user typed can be a server's, and its normal form. */
export function checkServerUrl(text: string): CheckedUrl {
  const refused = (reason: Said): CheckedUrl => ({ ok: false, reason });
  const typed = text.trim();
  if (!typed) return refused(said("Paste the server's address."));
  const url = URL.parse(/^[a-z][a-z\d+.-]*:\/\//i.test(typed) ? typed : `https://${typed}`);
  if (!url) return refused(said('That is not a web address.'));
  if (!secureEndpoint(url.href)) return refused(said('The address must start with https://.'));
  if (url.username || url.password) return refused(said('Put a key in the key field, not in the address.'));
  url.hash = '';
  return { ok: true, url: url.href };
}

function reducedAddress(address: string): string {
  const url = URL.parse(address);
  return url ? `${url.protocol}//${url.host}${url.pathname.replace(/\/+$/, '')}` : address;
}

export function sameServer(one: string, other: string): boolean {
  return reducedAddress(one) === reducedAddress(other);
}

export interface ServerIdentity {
  name: string;
  site: string | null;
  mark: string | null;
  directoryId: string | null;
}

export function guessIdentity(address: string): ServerIdentity {
  const listed = MCP_DIRECTORY.find(({ url }) => sameServer(url, address));
  if (listed)
    return { name: listed.name, site: listed.site, mark: listed.mark ?? null, directoryId: listed.id };
  const host = URL.parse(address)?.hostname;
  if (!host) return { name: UNKNOWN, site: null, mark: null, directoryId: null };
  // A number belongs to no domain, and what looks like one would be a stranger's.
  if (/^\[|^\d+(?:\.\d+){3}$/.test(host)) return { name: host, site: null, mark: null, directoryId: null };
  const domain = registrableDomain(host);
  const known = KNOWN_HOSTS.get(domain);
  if (known) return { name: known.name, site: known.site, mark: known.mark ?? null, directoryId: null };
  const name = upperFirst(domain.split('.')[0] ?? '') || UNKNOWN;
  return { name, site: `https://${domain}`, mark: null, directoryId: null };
}

/** Lower case, with "_" for every run of other characters than letters and digits. */
function slugOf(text: string): string {
  return text
    .toLowerCase()
    .replace(/[^a-z\d]+/g, '_')
    .replace(/^_|_$/g, '');
}

export function connectorSlug(name: string): string {
  return slugOf(name).slice(0, MAX_SLUG_LENGTH);
}

/** The short name under which a server's tools, status and card are found. */
export function slugFor({ name, id }: { name: string; id: string }): string {
  return slugOf(name) || slugOf(id);
}

const ICON_TYPES = [
  'image/png',
  'image/svg+xml',
  'image/x-icon',
  'image/vnd.microsoft.icon',
  'image/webp',
  'image/jpeg',
];
const WANTED_SIZE = 64;
const USUAL_SIZE = 48;

function isUsableIcon(icon: unknown): boolean {
  const { src, mimeType } = asRecord(icon);
  const address = asString(src);
  const dataType = /^data:([^;,]+)/i.exec(address)?.[1]?.toLowerCase() ?? '';
  const isFetchable = /^https:\/\//i.test(address) || ICON_TYPES.includes(dataType);
  return isFetchable && (!mimeType || ICON_TYPES.includes(asString(mimeType).toLowerCase()));
}

const distance = (size: number) => Math.abs(size - WANTED_SIZE);

function iconSize(icon: unknown): number {
  const { sizes } = asRecord(icon);
  const entries = (Array.isArray(sizes) ? sizes : splitWords(asString(sizes))).map((size) => asString(size));
  if (entries.some((entry) => entry.toLowerCase() === 'any')) return WANTED_SIZE;
  const widths = entries.map((entry) => Number.parseInt(entry, 10)).filter((width) => width > 0);
  return widths.toSorted((one, other) => distance(one) - distance(other))[0] ?? USUAL_SIZE;
}

/** The best of the icons that a server names for itself: not made for dark pages, and about 64 pixels wide. */
export function pickServerIcon(icons: unknown): string | null {
  const isDark = (icon: unknown) => Number(asRecord(icon).theme === 'dark');
  const [best] = asList(icons)
    .filter(isUsableIcon)
    .toSorted(
      (one, other) => isDark(one) - isDark(other) || distance(iconSize(one)) - distance(iconSize(other)),
    );
  return best ? asString(asRecord(best).src) : null;
}
