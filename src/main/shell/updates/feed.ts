// Where newer releases are found: a JSON answer on the product's website, or a folder of installers for development.
import fs from 'node:fs';
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { asNumber, asRecord, asString, asTrimmed } from '../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { isWebLink } from '../../../shared/text/web-link.ts';
import type { UpdateOffer } from '../../../shared/updates/update-state.ts';
import { logger } from '../../core/log/logger.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { feedUrlFor, releasePlatform } from '../../core/machine/release-channel.ts';
import { isStorePackage } from '../../core/machine/store-package.ts';
import { siteOrigin } from '../../core/net/addresses.ts';
import { getSettings } from '../../core/store/settings.ts';
import { fileNamesIn } from '../../core/store/upkeep.ts';
import { installerVersion, isNewer, isVersion } from './versions.ts';

const log = logger('update');

const FEED_PATH = '/updates/latest.json';
const FEED_TIMEOUT_MS = 10 * SECOND_MS;
const SHA512_IN_BASE64 = /^[A-Za-z0-9+/]{86}==$/;

export const SECURE_ADDRESS = /^https:\/\//i;

export function userAgent(): string {
  return `Dorvane/${platform().app.version}`;
}

/** A setting can be changed by a page, so an installed copy takes its feed from one only when told to. */
function developmentFeedAllowed(): boolean {
  return !platform().app.isPackaged || process.env.DORVANE_DEV_FEED === '1';
}

function feedSetting(): string {
  return developmentFeedAllowed() ? asString(getSettings().updateFeed).trim() : '';
}

export function feedFolder(): string | null {
  const named = process.env.TALLOWIN_UPDATE_FEED?.trim();
  if (named) return named;
  const setting = feedSetting();
  if (setting && !isWebLink(setting)) return setting;
  const { isPackaged, paths } = platform().app;
  return isPackaged ? null : path.join(paths.root, 'release');
}

function feedAddress(): string {
  const setting = feedSetting();
  return process.env.TALLOWIN_UPDATE_URL?.trim() || (isWebLink(setting) ? setting : siteOrigin() + FEED_PATH);
}

/** The source of updates, as the update page shows it. */
export function updateFeedFolder(): string {
  if (isStorePackage()) return 'Microsoft Store';
  const folder = feedFolder();
  return folder && fs.existsSync(folder) ? folder : feedAddress();
}

function offerOfFile(file: string, version: string): UpdateOffer | null {
  try {
    const { size, mtime } = fs.statSync(file);
    return { version, file, size, releasedAt: mtime.toISOString(), notes: '' };
  } catch {
    return null;
  }
}

export function findLocalUpdate(): UpdateOffer | null {
  const folder = feedFolder();
  if (!folder) return null;
  let best: UpdateOffer | null = null;
  for (const name of fileNamesIn(folder)) {
    const version = installerVersion(name);
    if (!version || !isNewer(version, best?.version ?? platform().app.version)) continue;
    best = offerOfFile(path.join(folder, name), version) ?? best;
  }
  return best;
}

export function checksumOf(published: unknown): string | undefined {
  const checksum = asTrimmed(published);
  return SHA512_IN_BASE64.test(checksum) ? checksum : undefined;
}

function ignore(offer: string): null {
  log.warn(`the feed offered ${offer}; ignoring it`);
  return null;
}

function offerOfFeed(answer: unknown): UpdateOffer | null {
  const feed = asRecord(answer);
  const [version, url, sha512] = [asTrimmed(feed.version), asString(feed.url), checksumOf(feed.sha512)];
  if (feed.available !== true || !version || !url) return null;
  if (!isVersion(version)) return ignore('something that is not a version');
  if (!SECURE_ADDRESS.test(url)) return ignore(`${version} over a non-https URL`);
  if (!isNewer(version, platform().app.version)) return null;
  // It could never be installed, and as an offer it would lock the program until it was.
  if (!sha512 && capabilityOn('silent-update')) return ignore(`${version} without a usable checksum`);
  return {
    version,
    file: '',
    url,
    size: Math.max(0, asNumber(Number(feed.size))),
    releasedAt: asString(feed.releasedAt) || new Date().toISOString(),
    notes: asString(feed.notes),
    ...(sha512 && { sha512 }),
  };
}

/** Null when the feed did not answer, which is not the same as an answer that offers nothing. */
export async function fetchRemoteUpdate(): Promise<{ offer: UpdateOffer | null } | null> {
  if (!releasePlatform()) return null;
  try {
    const response = await fetch(feedUrlFor(feedAddress()), {
      headers: { accept: 'application/json', 'user-agent': userAgent() },
      signal: AbortSignal.timeout(FEED_TIMEOUT_MS),
    });
    const answer: unknown = await response.json();
    return response.ok ? { offer: offerOfFeed(answer) } : null;
  } catch {
    return null;
  }
}
