// The personal index in this process, for tests and benchmarks of what its worker does.
import { createHash } from 'node:crypto';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { KEY_LABELS, reviveKeys, type IndexKeys } from '../../../src/main/personal/index/seal/keys.ts';
import { GraphService } from '../../../src/main/personal/index/store/graph-service.ts';

export function indexKeys(seed = 'test'): IndexKeys {
  const keys = Object.keys(KEY_LABELS).map((role) => [
    role,
    createHash('sha256').update(`${seed} ${role}`).digest(),
  ]);
  return reviveKeys(Object.fromEntries(keys))!;
}

/** A folder that the test leaves nothing of. */
export function indexFolder(): string {
  const dir = mkdtempSync(join(tmpdir(), 'dorvane-index-'));
  onTestFinished(() => rmSync(dir, { recursive: true, force: true }));
  return dir;
}

export function openIndex(
  dir = indexFolder(),
  keys = indexKeys(),
  log?: (line: string) => void,
): GraphService {
  const service = new GraphService({ dir, keys, ...(log && { log }) });
  onTestFinished(() => service.close());
  return service;
}
