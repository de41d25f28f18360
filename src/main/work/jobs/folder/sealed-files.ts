// A job's files, sealed at rest. What cannot be sealed lives in memory, and never reaches the disk in the clear.
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { markDamaged, readWhole } from '../../../core/store/atomic-file.ts';
import { type FileStamp, sameStamp, stampOf } from '../../../core/store/file-stamp.ts';
import { looksSealed, openSealed, replaceSealedFile } from '../../../core/store/sealed.ts';

export interface JobFiles {
  /** Throws when it could not be written. */
  write(file: string, content: string | Buffer): void;
  /** The empty text for a file that is missing or damaged. Throws while it cannot be read. */
  read(file: string): string;
  /** The file holds something that was not understood: the next write sets it aside first. */
  markDamaged(file: string): void;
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
    // The first release sealed nothing. What a power cut leaves is no text either.
    if (looksSealed(bytes) || bytes.includes(0)) return openSealed(file, bytes)?.toString() ?? '';
    bestEffort(() => seal(file, bytes));
    return bytes.toString();
  }

  return {
    write,
    read: (file) => unsealedJobs.get(file)?.toString() ?? readFromDisk(file),
    markDamaged,
  };
}
