// A line for every decision about a secret: which entry, where and when, but never a value or a full address.
import { readFileSync } from 'node:fs';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { isRecord, parseJson } from '../../../../shared/basics/records.ts';
import type { AuditEvent } from '../../../../shared/credentials/records.ts';
import { OWNER_ONLY, writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';

const MAX_EVENTS = 500;

const auditFile = () => dataPath('credentials-audit.jsonl');

function readLines(): string[] {
  try {
    return readFileSync(auditFile(), 'utf8').split('\n').filter(Boolean);
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return [];
    throw error;
  }
}

function isEvent(value: unknown): value is AuditEvent {
  return isRecord(value) && typeof value.credentialId === 'string';
}

export function recordAuditEvent(event: AuditEvent): void {
  try {
    const lines = [...readLines(), JSON.stringify(event)].slice(-MAX_EVENTS);
    writeFileAtomic(auditFile(), `${lines.join('\n')}\n`, { mode: OWNER_ONLY });
  } catch {
    // A log that cannot be kept must not decide whether the user can sign in.
  }
}

/** Newest first; of all entries for an empty id. Throws for a log that cannot be read, which is not an empty one. */
export function listAuditEvents(credentialId: string, limit = 50): AuditEvent[] {
  return readLines()
    .map(parseJson)
    .filter(isEvent)
    .filter((event) => !credentialId || event.credentialId === credentialId)
    .reverse()
    .slice(0, limit);
}
