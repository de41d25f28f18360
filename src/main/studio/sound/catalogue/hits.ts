// What the free catalogue knows of a sound, and how its maker is named.
import {
  asList,
  asRecord,
  asTrimmed,
  isFiniteNumber,
  isRecord,
  toText,
} from '../../../../shared/basics/records.ts';
import type { SoundCredit } from '../library/entry.ts';

export interface CatalogHit {
  id: string;
  title: string;
  creator: string;
  license: string;
  licenseUrl: string | null;
  sourceUrl: string | null;
  audioUrl: string;
  filetype: string | null;
  durationSec: number | null;
  provider: string;
  tags: string[];
  genres: string[];
}

const PUBLIC_DOMAIN = ['pdm', 'publicdomain', 'public domain'];

export function webAddress(value: unknown): string | null {
  const url = URL.parse(asTrimmed(value));
  return url && /^https?:$/.test(url.protocol) ? url.href : null;
}

export function licenseName(license: string, version = ''): string {
  const code = license.trim().toLowerCase();
  const numbered = (name: string) => `${name} ${version}`.trim();
  if (!code) return 'Unknown licence';
  if (PUBLIC_DOMAIN.includes(code)) return 'Public domain';
  if (code === 'cc0') return `CC0 ${version || '1.0'}`;
  if (code === 'sampling+') return numbered('Sampling+');
  if (code === 'nc-sampling+') return numbered('NC-Sampling+');
  return numbered(`CC ${code.toUpperCase()}`);
}

function names(value: unknown): string[] {
  const texts = asList(value).map((item) => asTrimmed(isRecord(item) ? item.name : item).toLowerCase());
  return [...new Set(texts.filter(Boolean))];
}

/** Null when there is no file to play. */
export function parseHit(raw: unknown): CatalogHit | null {
  const given = asRecord(raw);
  const id = asTrimmed(given.id);
  const audioUrl = webAddress(given.url);
  if (!id || !audioUrl) return null;
  const { duration } = given;
  return {
    id,
    title: asTrimmed(given.title) || 'Untitled',
    creator: asTrimmed(given.creator) || 'Unknown',
    license: licenseName(asTrimmed(given.license), toText(given.license_version).trim()),
    licenseUrl: webAddress(given.license_url),
    sourceUrl: webAddress(given.foreign_landing_url),
    audioUrl,
    filetype: asTrimmed(given.filetype).toLowerCase() || null,
    durationSec: isFiniteNumber(duration) && duration > 0 ? Math.round(duration) / 1000 : null,
    provider: asTrimmed(given.source) || asTrimmed(given.provider) || 'openverse',
    tags: names(given.tags),
    genres: names(given.genres),
  };
}

export function creditFor(hit: Partial<CatalogHit>): SoundCredit {
  const title = hit.title || 'Untitled';
  const creator = hit.creator || 'Unknown';
  const license = hit.license || 'Unknown licence';
  const { licenseUrl = null, sourceUrl = null } = hit;
  return {
    title,
    creator,
    license,
    licenseUrl,
    sourceUrl,
    line: `“${title}” by ${creator} (${license})${sourceUrl ? ` — ${sourceUrl}` : ''}`,
    needsCredit: !/^(?:cc0.*|public domain)$/i.test(license),
  };
}
