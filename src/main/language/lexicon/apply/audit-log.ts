// The log lines that show what the dictionary did to a dictation, before and after the recogniser.
import type { TranscriptFix } from '../../../../shared/data/transcript.ts';
import { logger } from '../../../core/log/logger.ts';

const log = logger('dictionary');

const EXPLAIN = {
  'dictionary-off': 'personal dictionary is off in Settings',
  'biasing-off': 'dictionary is on but recogniser biasing is off',
  sent: 'sent in the request prompt',
  empty: 'no entry qualified — terms must be added by you, imported, or confirmed from an edit',
} as const;

export interface KeytermAudit {
  state: keyof typeof EXPLAIN;
  keyterms: readonly string[];
  entries: number;
}

export function logKeyterms({ state, keyterms, entries }: KeytermAudit): void {
  log.info(`before ASR: ${keyterms.length} keyterm(s) of ${entries} entries — ${EXPLAIN[state]}`);
}

export function logReplacements(stage: string, fixes: readonly TranscriptFix[]): void {
  const reasons = fixes.map(({ reason }) => reason).join(', ');
  log.info(
    `after ASR (${stage}): ${reasons ? `${fixes.length} replacement(s): ${reasons}` : '0 replacements'}`,
  );
}
