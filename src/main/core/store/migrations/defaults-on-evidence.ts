// What the agent's change journal and the log say about why a setting is off.
import { asRecord, parseJson } from '../../../../shared/basics/records.ts';
import { dataPath } from '../data-folder.ts';
import { textOf } from '../file-facts.ts';

export interface DefaultsOnEvidence {
  journal: string;
  log: string;
}

const BINDING = String.raw`\b(\w*Hotkey\w*)`;
const CLEARED_LINES = [
  new RegExp(String.raw`\[store\][^\n]*?${BINDING} "[^"\n]*" -> "\(unassigned\)"`, 'g'),
  new RegExp(String.raw`\[store\] cleared ${BINDING} `, 'g'),
];

export function readDefaultsOnEvidence(): DefaultsOnEvidence {
  return {
    journal: textOf(dataPath('dorvane-changes.jsonl')),
    log: `${textOf(dataPath('dorvane.log.1'))}\n${textOf(dataPath('dorvane.log'))}`,
  };
}

/** The journal ids whose last successful change turned them off. */
export function journalTurnedOff(journal: string): Set<string> {
  const turnedOff = new Set<string>();
  for (const line of journal.split('\n')) {
    const { setting, to, ok } = asRecord(parseJson(line));
    if (typeof setting !== 'string' || ok === false) continue;
    if (to === false || to === '') turnedOff.add(setting);
    else turnedOff.delete(setting);
  }
  return turnedOff;
}

/** The bindings that the store itself, and not the user, left unassigned. */
export function logClearedHotkeys(log: string): Set<string> {
  return new Set(
    CLEARED_LINES.flatMap((pattern) => Array.from(log.matchAll(pattern), ([, field = '']) => field)),
  );
}
