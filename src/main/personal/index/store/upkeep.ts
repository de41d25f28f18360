// Keeping the index whole: rebuilding its search rows, checking it, copying it, and emptying it.
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asNumber, asString } from '../../../../shared/basics/records.ts';
import { removePatiently, renamePatiently } from '../../../core/store/atomic-file.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { indexTextFor } from '../graph/index-text.ts';
import { tokenizerFingerprint } from '../seal/blinder.ts';
import { BACKUP_FILE, PARTS } from './files.ts';
import type { GraphService } from './graph-service.ts';
import { view } from './rows.ts';

export interface GraphStats {
  /** How many nodes there are of each kind. */
  rows: Record<string, number>;
  lastBackupMs: number | null;
  /** False while the search rows are being rebuilt. */
  rebuilt: boolean;
  recovered: string | null;
}

export interface IntegrityResult {
  ok: boolean;
  detail: string;
}

export interface BackupResult {
  ok: true;
  bytes: number;
}

export function stats(service: GraphService): GraphStats {
  const kinds = service.stmt('SELECT kind, count(*) AS nodes FROM node GROUP BY kind').all();
  const lastBackup = service.meta('backup_ms');
  return {
    rows: Object.fromEntries(kinds.map(({ kind, nodes }) => [asString(kind), asNumber(nodes)])),
    lastBackupMs: lastBackup === null ? null : Number(lastBackup),
    rebuilt: !service.needsRebuild,
    recovered: service.recovered,
  };
}

/** A question that comes meanwhile waits for a whole step. */
const REBUILD_ROWS = 1000;

/** Rebuilds the next stretch of the search rows. True once there is nothing left to rebuild. */
export function rebuildStep(service: GraphService, limit = REBUILD_ROWS): boolean {
  if (!service.needsRebuild) return true;
  if (service.meta('rebuild_cursor') === null)
    service.tx(() => {
      service.exec(`INSERT INTO fts (fts) VALUES ('delete-all')`);
      service.setMeta('rebuild_cursor', '0');
    });
  const cursor = service.meta('rebuild_cursor') ?? '';
  const after = /^\d+$/.test(cursor) ? Number(cursor) : 0;
  const rows = service.stmt('SELECT * FROM node WHERE rowid > ? ORDER BY rowid LIMIT ?').all(after, limit);
  const last = rows.at(-1);
  service.tx(() => {
    for (const row of rows) {
      const node = view(service, row);
      if (!node) continue;
      const tokens = service.blinder.indexText(indexTextFor(node.kind, node.body));
      const rowid = asNumber(row.rowid);
      service.stmt('DELETE FROM fts WHERE rowid = ?').run(rowid);
      if (tokens) service.stmt('INSERT INTO fts (rowid, tok) VALUES (?, ?)').run(rowid, tokens);
    }
    if (last) service.setMeta('rebuild_cursor', String(last.rowid));
  });
  if (rows.length === limit) return false;
  service.tx(() => {
    service.setMeta('rebuild_cursor', null);
    service.setMeta('tokenizer_fp', tokenizerFingerprint());
  });
  service.needsRebuild = false;
  service.log('the search index was rebuilt');
  return true;
}

/** From the first row, and with an emptied search table. */
export function requestRebuild(service: GraphService): void {
  service.needsRebuild = true;
  service.setMeta('rebuild_cursor', null);
}

/** Recovers a damaged file, and has faulty search rows rebuilt. */
export function checkIntegrity(service: GraphService): IntegrityResult {
  try {
    service.quickCheck();
  } catch (error) {
    service.recover(`the file failed its check (${errorMessage(error)})`);
    return { ok: false, detail: service.recovered ?? 'recovered' };
  }
  try {
    service.exec(`INSERT INTO fts (fts) VALUES ('integrity-check')`);
  } catch (error) {
    requestRebuild(service);
    return { ok: false, detail: `index rebuilt (${errorMessage(error)})` };
  }
  return { ok: true, detail: 'ok' };
}

/** What a recovery reads. It makes the search rows anew, and they and the indexes are half of the database. */
const COPY = `
  BEGIN;
  CREATE TABLE copy.node (
    rowid INTEGER PRIMARY KEY, id, kind, day, ts_seal, parent, hash, body, flags, src, src_rev
  );
  INSERT INTO copy.node
    SELECT rowid, id, kind, day, ts_seal, parent, hash, body, flags, src, src_rev FROM main.node;
  CREATE TABLE copy.edge AS SELECT * FROM main.edge;
  CREATE TABLE copy.entity_key AS SELECT * FROM main.entity_key;
  CREATE TABLE copy.ingest_cursor AS SELECT * FROM main.ingest_cursor;
  COMMIT`;

/** A crash leaves the previous backup as it was. */
export function backup(service: GraphService): BackupResult {
  const file = join(service.dir, BACKUP_FILE);
  const temporary = `${file}.tmp`;
  rmSync(temporary, { force: true });
  service.stmt('ATTACH DATABASE ? AS copy').run(temporary);
  try {
    service.exec(COPY);
  } catch (error) {
    bestEffort(() => service.exec('ROLLBACK'));
    throw error;
  } finally {
    service.exec('DETACH DATABASE copy');
  }
  renamePatiently(temporary, file);
  service.setMeta('backup_ms', String(Date.now()));
  return { ok: true, bytes: sizeOf(file) };
}

/** Leaves an empty index, and no backup. What was set aside stays. */
export function deleteAll(service: GraphService): void {
  service.close();
  try {
    for (const file of [...PARTS.map((part) => service.file + part), join(service.dir, BACKUP_FILE)])
      removePatiently(file);
    service.needsRebuild = false;
  } finally {
    service.open();
  }
}
