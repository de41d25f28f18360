// Where the job host keeps things: all of it under the "jobs" folder of the data folder.
import fs from 'node:fs';
import path from 'node:path';
import { asRecord } from '../../../../shared/basics/records.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { type KeptForm, KeptState } from '../../../core/store/kept-state.ts';
import { sealedJobFiles } from '../folder/sealed-files.ts';
import { createJobStore, type JobStore } from '../folder/store.ts';
import type { BookFile } from '../triggers/eta.ts';

/** A file for all jobs. */
export function bookFile(file: string, form: Pick<KeptForm<object>, 'accepts' | 'indent'> = {}): BookFile {
  const kept = new KeptState<object>(path.relative(dataPath(), file), asRecord, form);
  return { load: () => kept.current, save: (data) => kept.note(() => data) };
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
