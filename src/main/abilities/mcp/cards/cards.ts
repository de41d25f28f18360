// The connector cards: made when a server is explored, kept in a folder, and served from memory.
import fs from 'node:fs';
import path from 'node:path';
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import { asCount, asNumber, asRecord, asString, isRecord } from '../../../../shared/basics/records.ts';
import { DAY_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { removePatiently } from '../../../core/store/atomic-file.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { buildCard, type ConnectorCard, fingerprintOf } from './card-text.ts';
import { readDocs } from './docs.ts';
import type { ServerOffer } from './server-offer.ts';

const log = logger('mcp');

const CURRENT_FOR_MS = 7 * DAY_MS;

let kept: { folder: string; cards: Map<string, ConnectorCard> } | undefined;
const underWay = new Map<string, Promise<ConnectorCard>>();
/** Servers that are gone. An exploration that outlives its server leaves no card. */
const dropped = new Set<string>();

const cardFolder = () => dataPath('mcp-cards');

function cardFile(slug: string): string {
  return path.join(cardFolder(), `${slug.replace(/[^\w-]/g, '_').slice(0, 80) || 'server'}.json`);
}

function cleanCard(stored: unknown): ConnectorCard[] {
  const card = asRecord(stored);
  const counts = asRecord(card.counts);
  const slug = asString(card.slug);
  const text = asString(card.text);
  const fingerprint = asString(card.fingerprint);
  if (!slug || !text || !fingerprint) return [];
  return [
    {
      slug,
      text,
      fingerprint,
      name: asString(card.name),
      exploredAt: asNumber(card.exploredAt),
      docsFrom: asString(card.docsFrom) || null,
      counts: {
        tools: asCount(counts.tools),
        resources: asCount(counts.resources),
        prompts: asCount(counts.prompts),
      },
    },
  ];
}

function cards(): Map<string, ConnectorCard> {
  const folder = cardFolder();
  if (kept?.folder !== folder) {
    const names = orElse(() => fs.readdirSync(folder), []).filter((name) => name.endsWith('.json'));
    const read = names.flatMap((name) =>
      cleanCard(orElse(() => readStoredJson(path.join(folder, name), isRecord), null)),
    );
    kept = { folder, cards: new Map(read.map((card) => [card.slug, card])) };
  }
  return kept.cards;
}

/** Whatever its age: an old card is better than none. */
export function cardFor(slug: string): ConnectorCard | undefined {
  return cards().get(slug);
}

export function dropCard(slug: string): void {
  dropped.add(slug);
  if (cards().delete(slug)) bestEffort(() => removePatiently(cardFile(slug)));
}

function cardIsCurrent(card: ConnectorCard | undefined, offer: ServerOffer, now: number): boolean {
  return card?.fingerprint === fingerprintOf(offer) && now - card.exploredAt < CURRENT_FOR_MS;
}

export interface ExploreOptions {
  /** Makes it anew even when it is current. */
  force?: boolean;
  /** Of a remote server. */
  serverUrl?: string;
  now?: number;
}

export function exploreServer(offer: ServerOffer, options: ExploreOptions = {}): Promise<ConnectorCard> {
  const { slug } = offer;
  const { force = false, now = Date.now() } = options;
  const card = cardFor(slug);
  if (!force && card && cardIsCurrent(card, offer, now)) return Promise.resolve(card);
  const running = underWay.get(slug);
  if (!force && running) return running;
  dropped.delete(slug);
  const exploration = explore(offer, now, options.serverUrl).finally(() => {
    if (underWay.get(slug) === exploration) underWay.delete(slug);
  });
  underWay.set(slug, exploration);
  return exploration;
}

async function explore(offer: ServerOffer, now: number, serverUrl?: string): Promise<ConnectorCard> {
  const card = buildCard(offer, await readDocs(offer.site, serverUrl), now);
  const { slug, counts, docsFrom } = card;
  if (dropped.has(slug)) return card;
  cards().set(slug, card);
  try {
    writeStoredJson(cardFile(slug), card);
  } catch (error) {
    log.warn(`could not keep the card for ${slug}:`, error);
  }
  const docs = docsFrom ? `, docs from ${docsFrom}` : '';
  log.info(
    `explored ${slug}: ${counts.tools} tools, ${counts.resources} resources, ${counts.prompts} prompts${docs}`,
  );
  return card;
}
