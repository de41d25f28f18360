// Keys for an index that nobody's install key made.
import { createHash } from 'node:crypto';
import { KEY_LABELS, reviveKeys, type IndexKeys } from '../../../src/main/personal/index/seal/keys.ts';

export function indexKeys(seed = 'test'): IndexKeys {
  const keys = Object.keys(KEY_LABELS).map((role) => [
    role,
    createHash('sha256').update(`${seed} ${role}`).digest(),
  ]);
  return reviveKeys(Object.fromEntries(keys))!;
}
