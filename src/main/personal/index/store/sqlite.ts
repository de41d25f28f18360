// Node's own SQLite, which only the index worker loads.
import type { DatabaseSync, SQLInputValue, SQLOutputValue, StatementSync } from 'node:sqlite';
import { errorCode, errorMessage } from '../../../../shared/basics/errors.ts';
import { lazy } from '../../../../shared/basics/lazy.ts';

export type SqlRow = Record<string, SQLOutputValue>;

const loadSqlite = lazy(() => {
  // Declared as always there, which it is not in an older runtime.
  const sqlite: typeof import('node:sqlite') | undefined = process.getBuiltinModule('node:sqlite');
  if (!sqlite) throw new Error('this runtime has no SQLite');
  return sqlite;
});

/**
 * Node binds a number as a real one. The search table then ignores a bound on its row ids, and a text column stores
 * "2000.0".
 */
function bound(value: SQLInputValue): SQLInputValue {
  return typeof value === 'number' && Number.isInteger(value) ? BigInt(value) : value;
}

class SqlStatement {
  readonly #statement: StatementSync;

  constructor(statement: StatementSync) {
    this.#statement = statement;
  }

  /** Gives the row id of the last row that was inserted. */
  run(...values: SQLInputValue[]): number {
    return Number(this.#statement.run(...values.map(bound)).lastInsertRowid);
  }

  get(...values: SQLInputValue[]): SqlRow | undefined {
    return this.#statement.get(...values.map(bound));
  }

  all(...values: SQLInputValue[]): SqlRow[] {
    return this.#statement.all(...values.map(bound));
  }
}

/** One connection to one file. */
export class SqlHandle {
  readonly #database: DatabaseSync;

  constructor(file: string) {
    this.#database = new (loadSqlite().DatabaseSync)(file);
  }

  get isOpen(): boolean {
    return this.#database.isOpen;
  }

  /** Statements without results. */
  exec(sql: string): void {
    this.#database.exec(sql);
  }

  prepare(sql: string): SqlStatement {
    return new SqlStatement(this.#database.prepare(sql));
  }

  close(): void {
    if (this.isOpen) this.#database.close();
  }
}

export type { SqlStatement };

/** Throws, with the reason, when this SQLite lacks what the schema uses. */
export function requireSearchTables(): void {
  const probe = new SqlHandle(':memory:');
  try {
    probe.exec(`CREATE VIRTUAL TABLE t USING fts5(tok, content='', contentless_delete=1, detail=full);
      INSERT INTO t(rowid, tok) VALUES (1, 'aa bb');
      DELETE FROM t WHERE rowid = 1`);
  } finally {
    probe.close();
  }
}

const DAMAGE = /SQLITE_CORRUPT|SQLITE_NOTADB|malformed|not a database|database disk image/i;

/** Whether the file itself is damaged, and not merely locked, full or out of reach. */
export function looksCorrupt(error: unknown): boolean {
  return DAMAGE.test(`${errorCode(error)} ${errorMessage(error)}`);
}
