// A job's files, sealed at rest. What cannot be sealed lives in memory, and never reaches the disk in the clear.
import fs from 'node:fs';
import path from 'node:path';
import { errorCode, errorMessage } from '../../../../shared/basics/errors.ts';
import { logger } from '../../../core/log/logger.ts';
import { OWNER_ONLY, setAside, writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { type FileStamp, sameStamp, stampOf } from '../../../core/store/file-stamp.ts';
import { looksSealed, sealInPieces, unsealBuffer } from '../../../core/store/sealed.ts';

const log = logger('jobs');

export interface JobFiles {
  write(file: string, content: string | Buffer): void;
  /** The empty text for a file that is missing or cannot be read. */
  read(file: string): string;
  /** The file holds something that was not understood: the next write sets it aside first. */
  markDamaged(file: string): void;
}

export function sealedJobFiles(): JobFiles {
  const unsealedJobs = new Map<string, string | Buffer>();
  const damaged = new Set<string>();
  const written = new Map<string, { text: string; stamp: FileStamp | undefined }>();

  function rescue(file: string): void {
    if (!damaged.has(file)) return;
    setAside(file);
    damaged.delete(file);
    log.warn(`${path.basename(file)} of a job could not be read, and was set aside`);
  }

  function seal(file: string, content: string | Buffer): void {
    unsealedJobs.set(file, content);
    written.delete(file);
    const sealed = sealInPieces(content);
    if (!sealed) return;
    try {
      writeFileAtomic(file, sealed, { mode: OWNER_ONLY, beforeReplace: () => rescue(file) });
      unsealedJobs.delete(file);
      if (typeof content === 'string') written.set(file, { text: content, stamp: stampOf(file) });
    } catch (error) {
      log.warn(`could not write ${path.basename(file)} of a job: ${errorMessage(error)}`);
    }
  }

  /** Every write waits for the disk, and most saves leave most of a job's files as they were. */
  function write(file: string, content: string | Buffer): void {
    const last = written.get(file);
    const isOnDisk = last?.text === content && sameStamp(last.stamp, stampOf(file));
    if (!isOnDisk) seal(file, content);
  }

  function readFromDisk(file: string): string {
    const bytes = fs.readFileSync(file);
    if (!looksSealed(bytes)) {
      seal(file, bytes);
      return bytes.toString();
    }
    const content = unsealBuffer(bytes);
    if (!content) damaged.add(file);
    return content?.toString() ?? '';
  }

  return {
    write,
    read(file) {
      try {
        return unsealedJobs.get(file)?.toString() ?? readFromDisk(file);
      } catch (error) {
        if (errorCode(error) !== 'ENOENT') damaged.add(file);
        return '';
      }
    },
    markDamaged: (file) => void damaged.add(file),
  };
}
