// The index's database: opening and closing it, its settings and transactions, and recovering it when it is damaged.
// It lives in the index worker. What is done with the nodes stands beside it, in functions that take it.
import { existsSync, mkdirSync } from 'node:fs';
import { basename, join } from 'node:path';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asString } from '../../../../shared/basics/records.ts';
import { emptyLinkCache, type LinkCache } from '../links/records.ts';
import { Blinder, tokenizerFingerprint } from '../seal/blinder.ts';
import { keyFingerprint, type IndexKeys } from '../seal/keys.ts';
import { BACKUP_FILE, DB_FILE, moveAside } from './files.ts';
import { salvageFrom } from './salvage.ts';
import { applyPragmas, migrate, SCHEMA_VERSION } from './schema.ts';
import { looksCorrupt, SqlHandle, type SqlStatement } from './sqlite.ts';

const MAX_STATEMENTS = 400;

/** The settings in the table `meta`. */
export type MetaKey =
  | 'key_fp'
  /** "0" while the file is open. */
  | 'clean'
  | 'schema'
  | 'tokenizer_fp'
  /** The last row that an unfinished rebuild of the search rows has done. */
  | 'rebuild_cursor'
  | 'backup_ms';

interface Options {
  dir: string;
  keys: IndexKeys;
  /** Takes a line for the program's log. */
  log?: (line: string) => void;
}

export class GraphService {
  readonly dir: string;
  readonly file: string;
  readonly keys: IndexKeys;
  readonly blinder: Blinder;
  readonly log: (line: string) => void;
  links: LinkCache = emptyLinkCache();
  /** The search rows are not all there, or not as the tokenizer makes them now. */
  needsRebuild = false;
  /** What the last recovery did. */
  recovered: string | null = null;
  #db: SqlHandle | undefined;
  readonly #statements = new Map<string, SqlStatement>();
  #inTx = false;

  constructor({ dir, keys, log = () => {} }: Options) {
    this.dir = dir;
    this.file = join(dir, DB_FILE);
    this.keys = keys;
    this.blinder = new Blinder(keys.token);
    this.log = log;
    mkdirSync(dir, { recursive: true });
    this.open();
  }

  get isOpen(): boolean {
    return this.#db?.isOpen ?? false;
  }

  open(): void {
    try {
      this.#openFile();
    } catch (error) {
      if (!looksCorrupt(error)) throw error;
      this.recover(`the index file was damaged (${errorMessage(error)})`);
    }
  }

  /** Marks the file as whole, so that the next start need not check it. */
  close(): void {
    if (!this.isOpen) return;
    bestEffort(() => {
      this.setMeta('clean', '1');
      this.exec('PRAGMA wal_checkpoint(TRUNCATE)');
    });
    this.#db?.close();
    this.#forget();
  }

  /** Sets the damaged file aside, and fills a new one with what the backup and the damaged file still give. */
  recover(reason: string): void {
    bestEffort(() => this.#db?.close());
    const damaged = existsSync(this.file) ? moveAside(this.dir, 'corrupt') : null;
    this.#openFile();
    const sources = [join(this.dir, BACKUP_FILE), damaged].filter(
      (file) => file !== null && existsSync(file),
    );
    let rows = 0;
    for (const source of sources) if (source) rows += salvageFrom(this, source);
    if (rows > 0) {
      this.needsRebuild = true;
      // The new search table is empty, so there is nothing to clear first.
      this.setMeta('rebuild_cursor', '0');
    }
    this.recovered = `${reason}; ${rows} row(s) recovered`;
    this.log(this.recovered);
  }

  #openFile(): void {
    const db = new SqlHandle(this.file);
    try {
      applyPragmas(db);
      migrate(db);
      this.#use(db);
      if (!this.#isOurs()) {
        db.close();
        const orphan = basename(moveAside(this.dir, 'orphan'));
        this.log(`the index was sealed with another key — kept aside as ${orphan}, starting a new one`);
        this.recovered = 'sealed with another key';
        return this.#openFile();
      }
      if (this.meta('clean') === '0') this.quickCheck();
      this.setMeta('clean', '0');
      this.setMeta('schema', String(SCHEMA_VERSION));
      this.#checkTokenizer();
    } catch (error) {
      db.close();
      throw error;
    }
  }

  #use(db: SqlHandle): void {
    this.#forget();
    this.#db = db;
  }

  #forget(): void {
    this.#db = undefined;
    this.#statements.clear();
    this.links = emptyLinkCache();
  }

  /** A file without a fingerprint is new, and becomes ours. */
  #isOurs(): boolean {
    const fingerprint = keyFingerprint(this.keys);
    const stored = this.meta('key_fp');
    if (stored === null) this.setMeta('key_fp', fingerprint);
    return stored === null || stored === fingerprint;
  }

  #checkTokenizer(): void {
    const fingerprint = tokenizerFingerprint();
    if (this.meta('tokenizer_fp') !== fingerprint) {
      if (this.stmt('SELECT 1 FROM node LIMIT 1').get()) this.needsRebuild = true;
      else this.setMeta('tokenizer_fp', fingerprint);
    }
    if (this.meta('rebuild_cursor') !== null) this.needsRebuild = true;
  }

  /** Throws when SQLite finds a fault in the file. */
  quickCheck(): void {
    const result = asString(this.stmt('PRAGMA quick_check(1)').get()?.quick_check);
    if (result !== 'ok') throw new Error(`SQLITE_CORRUPT quick_check: ${result}`);
  }

  meta(key: MetaKey): string | null {
    const row = this.stmt('SELECT v FROM meta WHERE k = ?').get(key);
    return row ? asString(row.v) : null;
  }

  setMeta(key: MetaKey, value: string | null): void {
    if (value === null) this.stmt('DELETE FROM meta WHERE k = ?').run(key);
    else this.stmt('INSERT OR REPLACE INTO meta (k, v) VALUES (?, ?)').run(key, value);
  }

  /** How far a source has been taken in. */
  getCursor(source: string): string | null {
    const row = this.stmt('SELECT cursor FROM ingest_cursor WHERE source = ?').get(source);
    return row ? asString(row.cursor) : null;
  }

  setCursor(source: string, value: string | null): void {
    if (value === null) this.stmt('DELETE FROM ingest_cursor WHERE source = ?').run(source);
    else
      this.stmt('INSERT OR REPLACE INTO ingest_cursor (source, cursor, updated_ms) VALUES (?, ?, ?)').run(
        source,
        value,
        Date.now(),
      );
  }

  exec(sql: string): void {
    this.#handle().exec(sql);
  }

  stmt(sql: string): SqlStatement {
    const known = this.#statements.get(sql);
    if (known) return known;
    if (this.#statements.size > MAX_STATEMENTS) this.#statements.clear();
    const statement = this.#handle().prepare(sql);
    this.#statements.set(sql, statement);
    return statement;
  }

  /** All of the work or nothing of it. Within another's transaction it becomes part of that. */
  tx<T>(work: () => T): T {
    if (this.#inTx) return work();
    this.exec('BEGIN IMMEDIATE');
    this.#inTx = true;
    try {
      const result = work();
      this.exec('COMMIT');
      return result;
    } catch (error) {
      bestEffort(() => this.exec('ROLLBACK'));
      // They may hold what was rolled back.
      this.links = emptyLinkCache();
      throw error;
    } finally {
      this.#inTx = false;
    }
  }

  #handle(): SqlHandle {
    if (!this.#db) throw new Error('the index file is not open');
    return this.#db;
  }
}
