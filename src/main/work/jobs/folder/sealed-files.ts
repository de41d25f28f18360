// A job's files, sealed at rest. What cannot be sealed lives in memory, and never reaches the disk in the clear.
import fs from 'node:fs';
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import { markDamaged, readWhole } from '../../../core/store/atomic-file.ts';
import { type FileStamp, sameStamp, stampOf } from '../../../core/store/file-stamp.ts';
import {
  canSealFiles,
  looksSealed,
  openSealed,
  replaceSealedFile,
  SEALED_HEAD_BYTES,
} from '../../../core/store/sealed.ts';

export interface JobFiles {
  /** Throws when it could not be written. */
  write(file: string, content: string | Buffer): void;
  /** The empty text for a file that is missing or damaged. Throws while it cannot be read. */
  read(file: string): string;
  /** For what nobody reads for now: the first release sealed nothing. */
  sealIfPlain(file: string): void;
  /** The file holds something that was not understood: the next write sets it aside first. */
  markDamaged(file: string): void;
}

/** For the price of a glance at a file that may be large. */
function isPlain(file: string): boolean {
  return orElse(() => {
    const head = Buffer.alloc(SEALED_HEAD_BYTES);
    const opened = fs.openSync(file, 'r');
    try {
      return fs.readSync(opened, head) > 0 && !looksSealed(head);
    } finally {
      fs.closeSync(opened);
    }
  }, false);
}

export function sealedJobFiles(): JobFiles {
  const unsealedJobs = new Map<string, string | Buffer>();
  const written = new Map<string, { text: string; stamp: FileStamp | undefined }>();

  function seal(file: string, content: string | Buffer): void {
    written.delete(file);
    if (!replaceSealedFile(file, content)) return void unsealedJobs.set(file, content);
    unsealedJobs.delete(file);
    if (typeof content === 'string') written.set(file, { text: content, stamp: stampOf(file) });
  }

  /** Every write waits for the disk, and most saves leave most of a job's files as they were. */
  function write(file: string, content: string | Buffer): void {
    const last = written.get(file);
    const isOnDisk = last?.text === content && sameStamp(last.stamp, stampOf(file));
    if (!isOnDisk) seal(file, content);
  }

  function readFromDisk(file: string): string {
    const bytes = readWhole(file);
    if (!bytes) return '';
    // What a power cut leaves is no text either.
    if (looksSealed(bytes) || bytes.includes(0)) return openSealed(file, bytes)?.toString() ?? '';
    bestEffort(() => seal(file, bytes));
    return bytes.toString();
  }

  return {
    write,
    read: (file) => unsealedJobs.get(file)?.toString() ?? readFromDisk(file),
    sealIfPlain(file) {
      if (canSealFiles() && isPlain(file)) bestEffort(() => readFromDisk(file));
    },
    markDamaged,
  };
}
