// Upgrades a settings record written by an older release.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { defaultSettingsFor } from '../../../../shared/settings/defaults.ts';
import { SETTINGS_VERSION, type Settings } from '../../../../shared/settings/settings.ts';
import { runningOs } from '../../machine/os.ts';
import * as keys from './key-steps.ts';
import * as steps from './steps.ts';

interface Migration {
  /** Runs for records older than this version. */
  below: number;
  /** Changes the record in place. Blocks are replaced, never changed: the caller's record shares them. */
  run: (record: UnknownRecord, defaults: Settings) => void;
}

/** Not quite in the order of the versions: the language list is built before English is forced on the old pair. */
const MIGRATIONS: readonly Migration[] = [
  { below: 2, run: steps.deliverByPaste },
  { below: 3, run: steps.stopCodeSwitching },
  { below: 15, run: steps.listLanguages },
  { below: 17, run: steps.unpinEnglish },
  { below: 17, run: steps.stopGuessingTerms },
  { below: 4, run: steps.clearRetiredModel },
  { below: 5, run: keys.replaceUnusableChords },
  { below: 6, run: steps.simplifyToEnglish },
  { below: 7, run: keys.addAgentChord },
  { below: 8, run: steps.clearSlowModel },
  { below: 9, run: steps.dropDeepgram },
  { below: 10, run: steps.replaceModelByMode },
  { below: 11, run: steps.addMeetBlock },
  { below: 13, run: keys.repairChords },
  { below: 14, run: keys.addFollowUpChord },
  { below: 16, run: steps.addMeetDetection },
  { below: 18, run: steps.dropProviderKeys },
  { below: 19, run: steps.migrateTo19 },
  { below: 20, run: steps.migrateTo20 },
  { below: 21, run: steps.migrateTo21 },
  { below: 22, run: steps.migrateTo22 },
  { below: 23, run: steps.migrateTo23 },
];

/** An upgraded copy, or the record itself when it is current. */
export function migrateSettings(record: UnknownRecord): { settings: UnknownRecord; changed: boolean } {
  const version = typeof record.settingsVersion === 'number' ? record.settingsVersion : 1;
  if (version >= SETTINGS_VERSION) return { settings: record, changed: false };
  const settings = { ...record };
  const defaults = defaultSettingsFor(runningOs());
  for (const { below, run } of MIGRATIONS) if (version < below) run(settings, defaults);
  settings.settingsVersion = SETTINGS_VERSION;
  return { settings, changed: true };
}
