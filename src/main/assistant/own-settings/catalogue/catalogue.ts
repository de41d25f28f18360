// The preferences that the agent may read and change, and how one is found by what it was called.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import type { Setting } from '../../../../shared/settings/setting.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { AGENT_SETTINGS } from './agent-settings.ts';
import { APP_SETTINGS } from './app-settings.ts';
import { entriesOf, ON_OR_OFF } from './builders.ts';
import { DICTATION_SETTINGS } from './dictation-settings.ts';
import { refuse, type SettingEntry } from './entry.ts';
import { KEY_SETTINGS } from './key-settings.ts';
import { named, sameName, words } from './names.ts';
import { inListingOrder } from './order.ts';

/** In the order of every listing. */
export const SETTINGS: readonly SettingEntry[] = inListingOrder([
  ...KEY_SETTINGS,
  ...DICTATION_SETTINGS,
  ...AGENT_SETTINGS,
  ...APP_SETTINGS,
  ...entriesOf(SETTING_RECORDS),
]);

const byId = lazy(() => new Map(SETTINGS.map((entry) => [entry.id.toLowerCase(), entry])));

export function settingById(id: string): SettingEntry | undefined {
  return byId().get(id.toLowerCase());
}

/** Subjects that only the user changes. */
const LOCKED = [
  {
    words: named(String.raw`updates?|update (?:gate|feed|check)|auto[\s-]?update`),
    why: 'Updates are not something the agent turns off or redirects. Dorvane keeps itself up to date; Settings → Updates shows where it is.',
  },
  {
    words: named('stop (?:key|shortcut|hotkey)|abort|escape key'),
    why: 'The Stop key is the one brake on the agent, so the agent never changes it.',
  },
  {
    words: named(
      '(?:launch|start)(?:es|s)? (?:dorvane )?(?:at|on|with|when) (?:log(?: )?in|start(?: )?up|windows|the computer)',
    ),
    why: 'An installed Dorvane always starts at login. The agent cannot change that.',
  },
  {
    words: named('api keys?|own keys|providers?|ai models?|which model'),
    why: 'The models and their keys are only chosen by hand, in Settings → Agent.',
  },
  {
    words: named('budget|spend(?:ing)? limit|mcp|privacy mode'),
    why: 'That one is only changed by hand, in Settings.',
  },
];

const ofRecords: readonly Setting[] = Object.values(SETTING_RECORDS);
const labels = lazy(() => new Set([...SETTINGS, ...ofRecords].map(({ label }) => words(label))));

/**
 * Whether a text is the name of a setting and nothing else, so that to turn it on or off can only mean that. Such are the
 * labels, and what switches are called in more than one word: "notifications" may be those of Windows.
 */
export function isSettingsName(text: string): boolean {
  const called = words(text).replace(/^(?:the|my|your|dorvanes) /, '');
  const isSwitch = ({ accepts }: SettingEntry) => accepts === ON_OR_OFF;
  return (
    labels().has(called) ||
    (called.includes(' ') && SETTINGS.some((entry) => isSwitch(entry) && entry.isCalled(called)))
  );
}

export function settingsNamedIn(text: string): SettingEntry[] {
  const normalised = words(text);
  return SETTINGS.filter((entry) => entry.words(normalised));
}

export function findSetting(
  name: unknown,
): { ok: true; setting: SettingEntry } | { ok: false; error: string } {
  const called = words(name);
  if (!called) return refuse('Say which setting.');
  const exact = settingById(called) ?? SETTINGS.find(({ label }) => sameName(label, called));
  if (exact) return { ok: true, setting: exact };
  const locked = LOCKED.find((subject) => subject.words(called));
  if (locked) return refuse(locked.why);

  const byHand = ofRecords.find(({ label }) => sameName(label, called));
  if (byHand) return refuse(`"${byHand.label}" is only changed by hand, in Settings.`);

  const [setting, ...others] = settingsNamedIn(called);
  if (!setting) {
    return refuse(
      `Dorvane has no setting called "${toText(name)}". dorvane.settings {"action":"read"} lists them.`,
    );
  }
  if (others.length === 0) return { ok: true, setting };
  const candidates = [setting, ...others].map(({ id, label }) => `${id} (${label})`).join(' or ');
  return refuse(`"${toText(name)}" could be ${candidates}. Name one.`);
}

function shownValue({ read, show }: SettingEntry, settings: Settings): string {
  return orElse(() => show(read(settings)), '?');
}

/** A line for each entry: its id, value, allowed values and label. */
export function describeSettings(settings: Settings, entries = SETTINGS): string {
  return entries
    .map((entry) => {
      const { id, accepts, label, meanings } = entry;
      return `${id} = ${shownValue(entry, settings)} [${accepts}] — ${label}${meanings ? ` (${meanings})` : ''}`;
    })
    .join('\n');
}
