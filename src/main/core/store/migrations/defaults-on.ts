// The one-time pass that turns on, for an existing user, whatever is off without the user having chosen so.
import { asRecord, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { normaliseHotkey } from '../../../../shared/hotkeys/chord.ts';
import { ALL_HOTKEY_FIELDS, type HotkeyField } from '../../../../shared/hotkeys/fields.ts';
import { DEFAULTS_ON_FLAG, type Settings } from '../../../../shared/settings/settings.ts';
import { journalTurnedOff, logClearedHotkeys, type DefaultsOnEvidence } from './defaults-on-evidence.ts';
import { SWITCHES, type Switch } from './switches.ts';

export interface DefaultsOnAction {
  id: string;
  action: 'on' | 'kept-off';
  reason: string;
}

function idOf(entry: Switch): string {
  if (entry.kind === 'nested') return `${entry.block}.${entry.key}`;
  return entry.kind === 'inverse' ? `${entry.key} (off means on)` : entry.key;
}

function isOn(entry: Switch, record: UnknownRecord, defaults: Settings): boolean {
  if (entry.kind === 'nested') {
    const block: UnknownRecord = { ...defaults[entry.block], ...asRecord(record[entry.block]) };
    return block[entry.key] === true;
  }
  const value = entry.key in record ? record[entry.key] : defaults[entry.key];
  if (entry.kind === 'binding') return asTrimmed(value) !== '';
  return entry.kind === 'inverse' ? value !== true : value === true;
}

function turnOn(entry: Switch, record: UnknownRecord, defaults: Settings): void {
  if (entry.kind === 'nested')
    record[entry.block] = { ...defaults[entry.block], ...asRecord(record[entry.block]), [entry.key]: true };
  else if (entry.kind === 'binding') record[entry.key] = defaults[entry.key];
  else record[entry.key] = entry.kind === 'switch';
}

/** Why a binding cannot have its default chord back, if it cannot. */
function chordObstacle(field: HotkeyField, record: UnknownRecord, defaults: Settings): string | undefined {
  const chord = normaliseHotkey(defaults[field]);
  if (!chord) return 'no default chord';
  const view = { ...defaults, ...record };
  const holder = ALL_HOTKEY_FIELDS.find((other) => other !== field && normaliseHotkey(view[other]) === chord);
  return holder && `its keys are now ${holder}'s`;
}

/** Changes `record` in place and marks it, so that the pass never runs on it again. */
export function migrateEverythingOn(
  record: UnknownRecord,
  defaults: Settings,
  evidence: DefaultsOnEvidence,
  os = 'win32',
): DefaultsOnAction[] {
  if ('defaultsOn' in record) return [];
  const turnedOff = journalTurnedOff(evidence.journal);
  const cleared = logClearedHotkeys(evidence.log);
  const wasRepaired = (entry: Switch) => entry.kind === 'binding' && cleared.has(entry.key);

  const reasonToKeepOff = (entry: Switch): string | undefined => {
    if (entry.journalId && turnedOff.has(entry.journalId))
      return "turned off on request (the agent's change journal)";
    if (!entry.shippedOff && !wasRepaired(entry)) return 'it shipped on, so it was switched off by hand';
    return entry.kind === 'binding' ? chordObstacle(entry.key, record, defaults) : undefined;
  };

  const actions: DefaultsOnAction[] = [];
  for (const entry of SWITCHES) {
    if ((entry.key === 'agentHotkeyAlt' && os === 'linux') || isOn(entry, record, defaults)) continue;
    const keptOff = reasonToKeepOff(entry);
    if (!keptOff) turnOn(entry, record, defaults);
    const turnedOn = wasRepaired(entry) ? 'a repair had cleared it (log)' : 'it shipped off; never chosen';
    actions.push({ id: idOf(entry), action: keptOff ? 'kept-off' : 'on', reason: keptOff ?? turnedOn });
  }
  record.defaultsOn = DEFAULTS_ON_FLAG;
  return actions;
}

/** The log line, with its tag. */
export function describeDefaultsOn(actions: readonly DefaultsOnAction[]): string {
  const turnedOn = actions.filter(({ action }) => action === 'on').map(({ id }) => id);
  const keptOff = actions
    .filter(({ action }) => action === 'kept-off')
    .map(({ id, reason }) => `${id} (${reason})`);
  const line = `[store] everything on (${DEFAULTS_ON_FLAG}): turned on ${turnedOn.join(', ') || 'nothing'}`;
  return keptOff.length > 0 ? `${line}; left off ${keptOff.join(', ')}` : line;
}
