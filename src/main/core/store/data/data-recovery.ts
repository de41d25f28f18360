// Loads the data file, falling back on its backup. Nothing here throws.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { AppData } from '../../../../shared/data/app-data.ts';
import { logger } from '../../log/logger.ts';
import { firstRunData, isDataRecord, normalForm } from './data-form.ts';
import { copyOf } from '../second-copy.ts';
import { readJsonFile, trySetAside, writeStoredJson } from '../stored-json.ts';

const log = logger('store');

export interface LoadedData {
  data: AppData;
  /** False when the file does not hold `data` yet. */
  matchesFile: boolean;
  /** `data` only stands in for a file that cannot be read now, and must never replace it. */
  standsIn?: boolean;
}

function putInPlace(file: string, data: AppData, failure: string, indent?: number): LoadedData {
  try {
    writeStoredJson(file, data, { indent, hasNoCopy: true });
    return { data, matchesFile: true };
  } catch (error) {
    log.error(failure, error);
    return { data, matchesFile: false };
  }
}

/** A first start; or something has taken the file away. */
function replaceMissing(file: string): LoadedData {
  const failure = 'could not restore the data file from its backup:';
  const backup = readJsonFile(copyOf(file), isDataRecord);
  if (backup.state === 'ok') {
    log.warn('the data file was missing — restored it from the backup beside it');
    return putInPlace(file, normalForm(backup.value), failure);
  }
  if ('problem' in backup) log.error(failure, backup.problem);
  // The backup is the only copy, and may be readable in a moment.
  if (backup.state === 'unreadable') return { data: firstRunData(), matchesFile: false, standsIn: true };
  trySetAside(copyOf(file));
  return putInPlace(file, firstRunData(), 'could not create the data file:', 2);
}

function readBackup(file: string): { content: UnknownRecord; readable: boolean } {
  const backup = readJsonFile(copyOf(file), isDataRecord);
  if (backup.state === 'ok') {
    const { transcripts, lexicon } = normalForm(backup.value);
    log.warn(
      `recovered ${transcripts.length} transcript(s) and ${lexicon.length} lexicon entr(ies) from the backup`,
    );
    return { content: backup.value, readable: true };
  }
  log.error(`the backup could not be read either: ${'problem' in backup ? backup.problem : 'there is none'}`);
  log.error('starting with an empty data file — no history could be read from disk');
  if (backup.state === 'damaged') trySetAside(copyOf(file));
  return { content: {}, readable: backup.state !== 'unreadable' };
}

/** `lastKnown` is what the file held when it was last read or written in this run. */
export function loadData(file: string, lastKnown?: AppData): LoadedData {
  const reading = readJsonFile(file, isDataRecord);
  if (reading.state === 'ok') return { data: normalForm(reading.value), matchesFile: true };
  if (reading.state === 'missing') return replaceMissing(file);

  log.error(`the data file could not be read: ${reading.problem}`);
  // An unreadable file may be sound and only locked, so something stands in for it and nothing is written.
  if (reading.state === 'unreadable')
    return {
      data: lastKnown ?? normalForm(readBackup(file).content),
      matchesFile: false,
      standsIn: true,
    };
  const { content, readable } = readBackup(file);
  if (!readable) return { data: normalForm(content), matchesFile: false, standsIn: true };
  return putInPlace(file, normalForm(content), 'could not restore the backup over the damaged file:');
}
