// The personal index in this process, for tests and benchmarks of what its worker does.
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { GraphService } from '../../../src/main/personal/index/store/graph-service.ts';
import { indexKeys } from './index-keys.ts';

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
