// Copies the facts of the agent's older list, in agent.json, into the review items. Runs at every start until done.
import fs from 'node:fs';
import { randomUUID } from 'node:crypto';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import type { MemoryItem } from '../../../../shared/memory/items.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath, oldDataPath } from '../../../core/store/data-folder.ts';
import { readJsonFile } from '../../../core/store/stored-json.ts';
import { guessGroup } from '../items/drafts.ts';
import { readMemoryFile, writeMemoryFile } from '../items/memory-file.ts';
import { classify } from '../text/classify.ts';
import { oneLine } from '../text/measures.ts';
import { decideMigration, type LoadState } from './migration-policy.ts';

const log = logger('memory');

const MIN_CHARS = 3;
const CONFIDENCE = 0.9;

/** An old file, and how its reading went. */
export function loadOldFile(file: string): { state: LoadState; content: UnknownRecord } {
  const reading = readJsonFile(file, (value): value is unknown => value !== undefined);
  if (reading.state === 'ok') return { state: 'read', content: asRecord(reading.value) };
  if (reading.state === 'missing') return { state: 'absent', content: {} };
  const what = reading.state === 'damaged' ? 'did not parse' : 'could not be read';
  log.warn(`${file.split(/[\\/]/).at(-1)} ${what}: ${reading.problem}`);
  return { state: 'unreadable', content: {} };
}

export const legacyElsewhere = () => fs.existsSync(oldDataPath('agent.json'));

/** Null for what must not be moved. */
function factToItem(fact: UnknownRecord, now: string): MemoryItem | null {
  const text = oneLine(asString(fact.text));
  const { drop, sensitive } = classify(oneLine(asString(fact.text), Infinity));
  if (fact.forgotten === true || text.length < MIN_CHARS || drop) return null;
  const createdAt = asString(fact.createdAt) || now;
  return {
    id: randomUUID(),
    group: guessGroup(text),
    text,
    source: 'user_told',
    status: sensitive ? 'pending' : 'confirmed',
    confidence: CONFIDENCE,
    sensitiveCategory: sensitive,
    createdAt,
    updatedAt: asString(fact.updatedAt) || now,
    confirmedAt: sensitive ? null : createdAt,
    evidence: [{ type: 'told', ref: asString(fact.id) }],
    tags: asStrings(fact.tags),
    hits: asNumber(fact.hits),
  };
}

export function migrateLegacyFacts(): void {
  const file = readMemoryFile();
  if (file.migratedFacts) return;
  const { state, content } = loadOldFile(dataPath('agent.json'));
  const facts = asList(content.memory).filter((fact) => isRecord(fact) && typeof fact.text === 'string');
  const now = new Date().toISOString();
  const items = facts.map((fact) => factToItem(asRecord(fact), now)).filter((item) => item !== null);
  const { recordDone, because } = decideMigration(state, legacyElsewhere());
  // In one write, so that no crash can have the facts moved twice.
  if (recordDone || items.length > 0)
    writeMemoryFile({
      ...file,
      items: [...file.items, ...items],
      followsFacts: file.followsFacts && items.length === 0,
      ...(recordDone && { migratedFacts: true }),
    });
  const skipped = facts.length - items.length;
  log.info(
    `fact migration: ${because}; moved ${items.length}, skipped ${skipped}${recordDone ? '' : ' — NOT marked done'}`,
  );
}
