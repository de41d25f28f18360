// The migration steps that concern keyboard shortcuts. `migrate.ts` says when each runs.
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { hotkeyProblem, normaliseHotkey } from '../../../../shared/hotkeys/chord.ts';
import type { HotkeyField } from '../../../../shared/hotkeys/fields.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { logger } from '../../log/logger.ts';
import { applyHotkeyRepairs } from './hotkey-repairs.ts';

const log = logger('store');

function sameChord(first: unknown, second: unknown): boolean {
  return normaliseHotkey(first) !== '' && normaliseHotkey(first) === normaliseHotkey(second);
}

/** Takes `field` off the chord of `owner`. Returns the text that it held, or nothing when it was elsewhere. */
function giveWay(
  record: UnknownRecord,
  defaults: Settings,
  field: HotkeyField,
  owner: HotkeyField,
): string | undefined {
  const old = asString(record[field]);
  if (!sameChord(old, record[owner])) return undefined;
  record[field] = sameChord(defaults[field], old) ? '' : defaults[field];
  return old;
}

export function replaceUnusableChords(record: UnknownRecord, defaults: Settings): void {
  for (const field of ['hotkey', 'handsFreeHotkey', 'commandHotkey'] as const) {
    const old = asString(record[field]);
    const problem = hotkeyProblem(old);
    if (!problem) continue;
    record[field] = defaults[field];
    log.info(`migrated ${field} "${old}" -> "${defaults[field]}" (${fillPlaceholders(problem)})`);
  }
  for (const field of ['handsFreeHotkey', 'commandHotkey'] as const) {
    const old = giveWay(record, defaults, field, 'hotkey');
    if (old) log.info(`cleared ${field} "${old}" (it collided with the dictation hotkey)`);
  }
}

export function addAgentChord(record: UnknownRecord, defaults: Settings): void {
  if (!record.agentHotkey) {
    record.agentHotkey = defaults.agentHotkey;
    log.info(`migrated agentHotkey -> "${defaults.agentHotkey}" (Agent Mode had no shortcut)`);
  }
  if (sameChord(record.agentHotkey, record.hotkey)) {
    record.agentHotkey = '';
    log.info('cleared agentHotkey (it collided with the dictation hotkey)');
    return;
  }
  for (const field of ['commandHotkey', 'handsFreeHotkey'] as const) {
    const old = giveWay(record, defaults, field, 'agentHotkey');
    if (old) log.info(`moved ${field} off "${old}" (Agent Mode owns that chord)`);
  }
}

export function repairChords(record: UnknownRecord): void {
  applyHotkeyRepairs(record, 'repaired a shortcut that could never fire');
}

export function addFollowUpChord(record: UnknownRecord, defaults: Settings): void {
  if (record.followUpHotkey === undefined) {
    record.followUpHotkey = defaults.followUpHotkey;
    log.info(`added followUpHotkey "${defaults.followUpHotkey}" (say something else to a finished run)`);
  }
  if (record.agentKeyMode === undefined) {
    record.agentKeyMode = defaults.agentKeyMode;
    log.info('added agentKeyMode "hold" (hold the agent key to talk, let go to send)');
  }
  record.agentDesktop ??= defaults.agentDesktop;
  record.agentNotify ??= defaults.agentNotify;
  applyHotkeyRepairs(record, 'the follow-up shortcut collided with an existing one');
}
