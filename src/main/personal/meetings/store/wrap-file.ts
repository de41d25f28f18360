// One file for each Wrap, encrypted by the operating system.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isRecord } from '../../../../shared/basics/records.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { logger } from '../../../core/log/logger.ts';
import { markSound, markUnreadable, OWNER_ONLY, UnreadableNow } from '../../../core/store/atomic-file.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { readKept, writeKept } from '../../../core/store/kept-file.ts';
import { forgetLateWrite } from '../../../core/store/until-written.ts';
import { contain, contentOf } from './container.ts';
import { wrapPath } from './paths.ts';

const log = logger('meet');

/** False when it could not be written; the file is then as it was. */
export function writeWrap(wrap: Wrap): boolean {
  try {
    const { content, isEncrypted } = contain(JSON.stringify(wrap));
    if (!isEncrypted) log.warn('the OS keystore is unavailable — this Wrap is stored unencrypted');
    // Whoever changes a Wrap holds all of it, also where the last reading of its file failed.
    markSound(wrapPath(wrap.meetingId));
    // Incognito, which deletes what was stored of a meeting, can end before the meeting does.
    forgetLateWrite(wrapPath(wrap.meetingId));
    writeKept(wrapPath(wrap.meetingId), content, { mode: OWNER_ONLY });
    return true;
  } catch (error) {
    log.error(`could not save the Wrap for ${wrap.meetingId}:`, error);
    return false;
  }
}

/** Our own files are the only ones here, so what they hold is a Wrap once it names its meeting and has a transcript. */
function isWrap(value: unknown): value is Wrap {
  return isRecord(value) && typeof value.meetingId === 'string' && Array.isArray(value.segments);
}

/** Null when it is missing or damaged. Throws, in words for the user, while it cannot be read. */
export function loadWrap(meetingId: string): Wrap | null {
  const file = wrapPath(meetingId);
  const open = (stored: Buffer): Wrap | undefined => {
    try {
      const wrap: unknown = JSON.parse(contentOf(stored.toString()));
      if (isWrap(wrap)) return wrap;
      throw new Error('it holds no Wrap');
    } catch (error) {
      if (error instanceof UnreadableNow) throw markUnreadable(file, error);
      // The parser's own message quotes the file.
      const problem = error instanceof SyntaxError ? 'it is not valid JSON' : errorMessage(error);
      log.error(`could not read the Wrap for ${meetingId}: ${problem}`);
      return undefined;
    }
  };
  return readKept(file, open) ?? null;
}

/** When the Wrap was last written, in ms; 0 without one. */
export function wrapStamp(meetingId: string): number {
  return Math.floor(statOrNull(wrapPath(meetingId))?.mtimeMs ?? 0);
}
