// Decides one change of a preference, and words it for the user. Nothing is written here.
import { isDeepStrictEqual } from 'node:util';
import { pageInfo } from '../../../../shared/settings/pages.ts';
import { SETTINGS_PANES } from '../../../../shared/settings/panes.ts';
import type { Settings, SettingsPatch } from '../../../../shared/settings/settings.ts';
import { lowerFirst } from '../../../../shared/text/strings.ts';
import { findSetting } from '../catalogue/catalogue.ts';
import type { SettingEntry } from '../catalogue/entry.ts';
import type { SettingValue } from '../../../../shared/settings/setting.ts';

export interface SettingChange {
  setting: SettingEntry;
  before: SettingValue;
  after: SettingValue;
  /** Empty when nothing changes. */
  patch: SettingsPatch;
  changes: boolean;
  /** The confirmation. */
  sentence: string;
}

function placeOf({ pane }: SettingEntry): string {
  const title = SETTINGS_PANES.find(({ key }) => key === pane)?.title;
  return title ? `Settings → ${title}` : (pageInfo(pane)?.label ?? pane);
}

export function planChange(
  settings: Settings,
  name: unknown,
  value: unknown,
): { ok: true; change: SettingChange } | { ok: false; error: string } {
  const found = findSetting(name);
  if (!found.ok) return found;
  const { setting } = found;
  const parsed = setting.parse(value, settings);
  if (!parsed.ok) return parsed;

  const { label, note, show } = setting;
  const before = setting.read(settings);
  const after = parsed.value;
  if (isDeepStrictEqual(before, after)) {
    const sentence = `${label} is already ${show(after)} (${placeOf(setting)}). Nothing changed.`;
    return { ok: true, change: { setting, before, after, patch: {}, changes: false, sentence } };
  }

  const sentence = [
    `Changed ${lowerFirst(label)} to ${show(after)} (it was ${show(before)}).`,
    note,
    'Say "undo" to switch back.',
  ]
    .filter(Boolean)
    .join(' ');
  const patch = setting.patch(after, settings);
  return { ok: true, change: { setting, before, after, patch, changes: true, sentence } };
}
