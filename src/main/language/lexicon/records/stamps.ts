// The ids and times of the dictionary's records.
import { randomHex } from '../../../../shared/basics/ids.ts';

export function recordId(prefix: 'lex' | 'rule' | 'cand'): string {
  return `${prefix}-${Date.now().toString(36)}-${randomHex(6)}`;
}

export function nowIso(): string {
  return new Date().toISOString();
}
