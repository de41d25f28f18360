// Copies what can still be read of a backup or a damaged file into the index.
import { basename } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { asNumber } from '../../../../shared/basics/records.ts';
import { isNodeKind } from '../graph/vocabulary.ts';
import { openJson, type SealingKeys } from '../seal/sealed-row.ts';
import { SqlHandle, type SqlRow, type SqlStatement } from './sqlite.ts';

interface Target {
  keys: SealingKeys;
  log(line: string): void;
  stmt(sql: string): SqlStatement;
  tx<T>(work: () => T): T;
}

/** One stretch that cannot be read costs no more than these. */
const WINDOW_ROWS = 500;

const NODE_COLUMNS = ['id', 'kind', 'day', 'ts_seal', 'parent', 'hash', 'body', 'flags', 'src', 'src_rev'];

const placeholders = (columns: readonly string[]) => columns.map(() => '?').join(', ');

/** The row keeps its row id when there is one with the id already. */
const STORE_NODE = `INSERT INTO node (${NODE_COLUMNS.join(', ')}) VALUES (${placeholders(NODE_COLUMNS)})
  ON CONFLICT (id) DO UPDATE SET
  ${NODE_COLUMNS.slice(1)
    .map((column) => `${column} = excluded.${column}`)
    .join(', ')}`;

/** What to do with a row that is there already: the newest edge cannot be told, the newest cursor is the last one. */
const OTHER_TABLES = [
  { name: 'edge', columns: ['a', 'rel', 'b', 'conf', 'via', 'day', 'own'], conflict: 'IGNORE' },
  { name: 'entity_key', columns: ['k', 'person'], conflict: 'IGNORE' },
  { name: 'ingest_cursor', columns: ['source', 'cursor', 'updated_ms'], conflict: 'REPLACE' },
] as const;

function valuesOf(row: SqlRow, columns: readonly string[]) {
  return columns.map((column) => row[column] ?? null);
}

/** Gives the number of nodes stored. */
function salvageNodes(target: Target, source: SqlHandle): number {
  const highest = asNumber(source.prepare('SELECT max(rowid) AS highest FROM node').get()?.highest);
  const read = source.prepare('SELECT * FROM node WHERE rowid > ? AND rowid <= ?');
  let stored = 0;
  for (let after = 0; after < highest; after += WINDOW_ROWS) {
    const rows = orElse(() => read.all(after, after + WINDOW_ROWS), []);
    const readable = rows.filter(
      ({ kind, body }) => isNodeKind(kind) && openJson(target.keys, body) !== null,
    );
    target.tx(() => {
      for (const row of readable) target.stmt(STORE_NODE).run(...valuesOf(row, NODE_COLUMNS));
    });
    stored += readable.length;
  }
  return stored;
}

/** Never throws. Search rows are not copied, but made anew. */
export function salvageFrom(target: Target, file: string): number {
  const name = basename(file);
  let source: SqlHandle | undefined;
  try {
    source = new SqlHandle(file);
    const nodes = salvageNodes(target, source);
    for (const table of OTHER_TABLES) copyTable(target, source, table, name);
    return nodes;
  } catch (error) {
    target.log(`nothing could be read from ${name}: ${errorMessage(error)}`);
    return 0;
  } finally {
    source?.close();
  }
}

function copyTable(
  target: Target,
  source: SqlHandle,
  { name, columns, conflict }: (typeof OTHER_TABLES)[number],
  from: string,
): void {
  const store = `INSERT OR ${conflict} INTO ${name} (${columns.join(', ')}) VALUES (${placeholders(columns)})`;
  try {
    const rows = source.prepare(`SELECT ${columns.join(', ')} FROM ${name}`).all();
    target.tx(() => {
      for (const row of rows) target.stmt(store).run(...valuesOf(row, columns));
    });
  } catch {
    target.log(`could not salvage ${name} from ${from}`);
  }
}
