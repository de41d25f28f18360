// memory.json: the review items and the imports that they came from.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isRecord,
  oneOf,
  textOrNull,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import {
  isMemoryGroup,
  isMemorySource,
  type ImportRecord,
  type MemoryEvidence,
  type MemoryItem,
} from '../../../../shared/memory/items.ts';
import { isSensitiveCategory } from '../../../../shared/memory/sensitive.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { KeptState } from '../../../core/store/kept-state.ts';

export interface MemoryFile {
  version: 1;
  items: MemoryItem[];
  /** Newest first. */
  imports: ImportRecord[];
  /** The facts of the agent's older list were moved in, or the memory was deleted since. */
  migratedFacts?: boolean;
  /** The confirmed items are among the facts of the memory's sections, and follow them. */
  followsFacts: boolean;
}

export const memoryFilePath = () => dataPath('memory.json');

function readEvidence(row: UnknownRecord): MemoryEvidence {
  return { type: oneOf(row.type, ['told', 'import', 'job', 'meeting'], 'told'), ref: asString(row.ref) };
}

function readItem(row: UnknownRecord): MemoryItem {
  return {
    id: asString(row.id),
    group: isMemoryGroup(row.group) ? row.group : 'you',
    text: asString(row.text),
    source: isMemorySource(row.source) ? row.source : 'user_told',
    status: oneOf(row.status, ['pending', 'confirmed', 'rejected'], 'pending'),
    confidence: asNumber(row.confidence),
    sensitiveCategory: isSensitiveCategory(row.sensitiveCategory) ? row.sensitiveCategory : null,
    createdAt: asString(row.createdAt),
    updatedAt: asString(row.updatedAt),
    confirmedAt: textOrNull(row.confirmedAt),
    evidence: asList(row.evidence).filter(isRecord).map(readEvidence),
    tags: asStrings(row.tags),
    hits: asNumber(row.hits),
  };
}

function readImport(row: UnknownRecord): ImportRecord {
  const texts = Object.entries(asRecord(row.errors)).map(([source, text]) => [source, asString(text)]);
  const methods = Object.entries(asRecord(row.method)).map(([source, method]) => [
    source,
    oneOf(method, ['guided', 'paste', 'file'], 'paste'),
  ]);
  return {
    id: asString(row.id),
    sources: asStrings(row.sources),
    method: Object.fromEntries(methods),
    itemsFound: asNumber(row.itemsFound),
    itemsKept: asNumber(row.itemsKept),
    status: oneOf(row.status, ['running', 'completed', 'failed', 'cancelled'], 'failed'),
    startedAt: textOrNull(row.startedAt),
    finishedAt: textOrNull(row.finishedAt),
    errors: Object.fromEntries(texts),
  };
}

const kept = new KeptState<MemoryFile>(
  'memory.json',
  (stored) => {
    const { imports, migratedFacts, followsFacts, ...file } = asRecord(stored);
    const items = asList(file.items).filter(isRecord).map(readItem);
    return {
      version: 1,
      items,
      imports: asList(imports).filter(isRecord).map(readImport),
      ...(migratedFacts === true && { migratedFacts: true }),
      followsFacts: followsFacts === true || !items.some(({ status }) => status === 'confirmed'),
    };
  },
  { indent: 2 },
);

export function readMemoryFile(): MemoryFile {
  return kept.current;
}

/** Does nothing while incognito is on. A failure to write reaches the caller, and nothing has changed. */
export function writeMemoryFile(file: MemoryFile): void {
  if (!isIncognito()) kept.change(() => file);
}

/** For what has happened elsewhere: it is saved as soon as that is possible. */
export function noteMemoryFile(file: MemoryFile): void {
  if (!isIncognito()) kept.note(() => file);
}

/** The next reading goes to the file again. */
export function forgetMemoryFile(): void {
  kept.forget();
}
