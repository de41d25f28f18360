// Checks a change of the settings that came from a page. A value of the wrong type would be stored for good, and a
// list or a block given as something else would fall back to its default and lose what the user had put there.
import { asRecord, isRecord, type UnknownRecord } from '../basics/records.ts';
import { isRecordedKey, recordOf } from './records.ts';
import { offers } from './setting.ts';
import type { Settings, SettingsPatch } from './settings.ts';

/** Stand in for the settings that have no default. Only their types count. */
const WITHOUT_DEFAULT = {
  uiLanguage: 'en',
  shareImprovementData: true,
  updateFeed: '',
  agentScreenPermission: 'ask',
  agentOffWithoutHelper: false,
  agentRunBudget: 0,
  agentScheduledBudget: 0,
  realWorld: {},
  defaultMailApp: 'gmail',
  defaultCalendarApp: 'google',
  defaultChatApp: '',
  telegramVoice: false,
  telegramVoiceMode: 'text',
  sidebar: {},
  tour: {},
} satisfies Partial<Record<keyof Settings, unknown>>;

/** The type that a setting's value must share with its default. */
export function typeOf(value: unknown): string {
  if (Array.isArray(value)) return 'list';
  if (value === null || (typeof value === 'number' && !Number.isFinite(value))) return 'nothing';
  return typeof value;
}

function wrongTypedKeys(given: UnknownRecord, samples: UnknownRecord, stored: UnknownRecord): string[] {
  return Object.entries(given).flatMap(([key, value]) => {
    const sample = samples[key];
    // Pages send a block back whole, so an odd value that is stored already must not block its neighbours.
    if (value === undefined || sample == null || value === stored[key]) return [];
    if (typeOf(value) !== typeOf(sample)) return [key];
    if (!isRecord(value)) return [];
    return wrongTypedKeys(value, asRecord(sample), asRecord(stored[key])).map((inner) => `${key}.${inner}`);
  });
}

/** The settings that are given a value that their records do not offer, and that is not stored already. */
function notOffered(given: UnknownRecord, stored: UnknownRecord): string[] {
  return Object.entries(given)
    .filter(([key, value]) => value !== undefined && value !== stored[key])
    .filter(([key, value]) => isRecordedKey(key) && !offers(recordOf(key), value))
    .map(([key]) => key);
}

/**
 * Throws, naming the settings at fault, unless the whole change can be stored. A key that this version does not know
 * passes, as it does through every read and write of the file.
 */
export function readSettingsPatch(given: unknown, defaults: Settings, stored: Settings): SettingsPatch {
  if (!isRecord(given)) throw new TypeError('A change of the settings must be a record.');
  const wrong = wrongTypedKeys(given, { ...WITHOUT_DEFAULT, ...defaults }, { ...stored });
  if (wrong.length > 0) throw new TypeError(`Wrong type of value for: ${wrong.join(', ')}.`);
  const odd = notOffered(given, { ...stored });
  if (odd.length > 0) throw new TypeError(`There is no such choice for: ${odd.join(', ')}.`);
  return given;
}
