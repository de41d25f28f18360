// Where the job host keeps things: all of it under the "jobs" folder of the data folder.
import fs from 'node:fs';
import path from 'node:path';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import { sealedJobFiles } from '../folder/sealed-files.ts';
import { createJobStore, type JobStore } from '../folder/store.ts';
import type { BookFile } from '../triggers/eta.ts';

export function bookFile(
  root: string,
  name: string,
  accepts: (value: unknown) => value is UnknownRecord,
  indent?: number,
): BookFile {
  const file = path.join(root, name);
  return {
    load: () => readStoredJson(file, accepts),
    save: (data) => writeStoredJson(file, data, { indent }),
  };
}

/**
 * A job begun in incognito never reaches the disk. One that is already there goes on being saved, because its log
 * is what keeps it from sending twice.
 */
export function jobFolders(root: string): JobStore {
  const store = createJobStore(root, sealedJobFiles());
  const privateJobs = new Set<string>();
  return {
    ...store,
    save(record) {
      const { id } = record.job;
      if (isIncognito() && !fs.existsSync(store.folder(id))) privateJobs.add(id);
      if (!privateJobs.has(id)) store.save(record);
    },
  };
}
