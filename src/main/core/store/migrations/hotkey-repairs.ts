// Applies the repairs of the hotkey model to a settings record, in place.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { DEFAULT_CHORDS, type HotkeyRepair } from '../../../../shared/hotkeys/fields.ts';
import { linuxKeyRepairs, platformDefaultChanges } from '../../../../shared/hotkeys/platform-keys.ts';
import { repairHotkeys } from '../../../../shared/hotkeys/repair.ts';
import { logger } from '../../log/logger.ts';
import { FLAGS } from '../../machine/flags.ts';
import { runningOs } from '../../machine/os.ts';

const log = logger('store');

/** The defaults-on pass reads these lines back from the log, so their form is fixed. */
function describeRepair({ field, from, to, reason }: HotkeyRepair): string {
  return `${field} "${from}" -> "${to || '(unassigned)'}" — ${reason}`;
}

/** Whether anything was repaired. */
export function applyHotkeyRepairs(record: UnknownRecord, context: string): boolean {
  if (!FLAGS.hotkeyGuard) return false;
  const { values, repairs } = repairHotkeys(record, {
    ...DEFAULT_CHORDS,
    ...platformDefaultChanges(runningOs()),
  });
  if (repairs.length === 0) return false;
  Object.assign(record, values);
  for (const repair of repairs) log.info(`${context}: ${describeRepair(repair)}`);
  return true;
}

/** Whether any binding was moved off a chord that belongs to the Linux desktop. */
export function applyLinuxKeyRepairs(record: UnknownRecord): boolean {
  const repairs = linuxKeyRepairs(record, runningOs());
  for (const repair of repairs) {
    record[repair.field] = repair.to;
    log.info(describeRepair(repair));
  }
  return repairs.length > 0;
}
