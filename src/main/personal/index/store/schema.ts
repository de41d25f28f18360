// The tables of the index. What they hold in the clear says nothing of what the user said: see docs/personal/index.md.
import { asNumber } from '../../../../shared/basics/records.ts';
import type { SqlHandle } from './sqlite.ts';

export const SCHEMA_VERSION = 1;

const PRAGMAS = `
  PRAGMA journal_mode = WAL;
  PRAGMA synchronous = NORMAL;
  PRAGMA foreign_keys = OFF;
  PRAGMA temp_store = MEMORY;
  PRAGMA cache_size = -32000;
  PRAGMA busy_timeout = 5000;
  PRAGMA wal_autocheckpoint = 2000`;

const TABLES = `
  CREATE TABLE IF NOT EXISTS node (
    rowid INTEGER PRIMARY KEY, -- the same in fts and vec
    id TEXT NOT NULL UNIQUE,
    kind TEXT NOT NULL,
    day INTEGER NOT NULL,
    ts_seal BLOB,
    parent TEXT,
    hash BLOB NOT NULL,
    body BLOB NOT NULL,
    flags INTEGER NOT NULL DEFAULT 0,
    src TEXT NOT NULL,
    src_rev TEXT
  );
  CREATE INDEX IF NOT EXISTS node_kind_day ON node (kind, day);
  CREATE INDEX IF NOT EXISTS node_parent ON node (parent) WHERE parent IS NOT NULL;
  CREATE INDEX IF NOT EXISTS node_src ON node (src, kind);

  CREATE TABLE IF NOT EXISTS edge (
    a TEXT NOT NULL,
    rel TEXT NOT NULL,
    b TEXT NOT NULL,
    conf REAL NOT NULL DEFAULT 1,
    via TEXT NOT NULL,
    day INTEGER NOT NULL,
    own TEXT NOT NULL,
    PRIMARY KEY (a, rel, b)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS edge_b ON edge (b, rel);
  CREATE INDEX IF NOT EXISTS edge_own ON edge (own);

  CREATE TABLE IF NOT EXISTS entity_key (
    k BLOB NOT NULL,
    person TEXT NOT NULL,
    PRIMARY KEY (k, person)
  ) WITHOUT ROWID;
  CREATE INDEX IF NOT EXISTS entity_person ON entity_key (person);

  -- Blinded words alone: the texts are not kept here.
  CREATE VIRTUAL TABLE IF NOT EXISTS fts USING fts5(
    tok, content='', contentless_delete=1, tokenize='unicode61 remove_diacritics 0', detail=full
  );
  -- Reserved for a measure of meaning. A node's row goes with the node.
  CREATE TABLE IF NOT EXISTS vec (rowid INTEGER PRIMARY KEY, v BLOB NOT NULL);

  CREATE TABLE IF NOT EXISTS ingest_cursor (source TEXT PRIMARY KEY, cursor TEXT, updated_ms INTEGER);
  CREATE TABLE IF NOT EXISTS meta (k TEXT PRIMARY KEY, v TEXT)`;

export function applyPragmas(handle: SqlHandle): void {
  handle.exec(PRAGMAS);
}

/** Gives the version that the file had. One of a later version is used as it is. */
export function migrate(handle: SqlHandle): number {
  const version = asNumber(handle.prepare('PRAGMA user_version').get()?.user_version);
  if (version >= SCHEMA_VERSION) return version;
  handle.exec('BEGIN');
  try {
    handle.exec(`${TABLES}; PRAGMA user_version = ${SCHEMA_VERSION}; COMMIT`);
  } catch (error) {
    handle.exec('ROLLBACK');
    throw error;
  }
  return version;
}
