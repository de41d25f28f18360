// One file for each Wrap, encrypted by the operating system.
import { readFileSync } from 'node:fs';
import { platform } from '../../../../platform/current.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorCode, errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, isRecord } from '../../../../shared/basics/records.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { logger } from '../../../core/log/logger.ts';
import { OWNER_ONLY, writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { wrapPath } from './paths.ts';

const log = logger('meet');

interface WrapContainer {
  enc: 'dpapi' | 'plain';
  /** The Wrap as JSON: in Base64 once it is encrypted. */
  body: string;
}

function contain(wrap: Wrap): WrapContainer {
  const text = JSON.stringify(wrap);
  const { encryption } = platform();
  if (orElse(() => encryption.isAvailable(), false))
    return { enc: 'dpapi', body: encryption.encrypt(text).toString('base64') };
  log.warn('the OS keystore is unavailable — this Wrap is stored unencrypted');
  return { enc: 'plain', body: text };
}

/** False when it could not be written; the file is then as it was. */
export function writeWrap(wrap: Wrap): boolean {
  try {
    writeFileAtomic(wrapPath(wrap.meetingId), JSON.stringify(contain(wrap)), { mode: OWNER_ONLY });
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

export function loadWrap(meetingId: string): Wrap | null {
  try {
    const { enc, body } = asRecord(JSON.parse(readFileSync(wrapPath(meetingId), 'utf8')));
    const stored = asString(body);
    const text = enc === 'dpapi' ? platform().encryption.decrypt(Buffer.from(stored, 'base64')) : stored;
    const wrap: unknown = JSON.parse(text);
    if (isWrap(wrap)) return wrap;
    throw new Error('it holds no Wrap');
  } catch (error) {
    // The parser's own message quotes the file.
    const problem = error instanceof SyntaxError ? 'it is not valid JSON' : errorMessage(error);
    if (errorCode(error) !== 'ENOENT') log.error(`could not read the Wrap for ${meetingId}: ${problem}`);
    return null;
  }
}

/** When the Wrap was last written, in ms; 0 without one. */
export function wrapStamp(meetingId: string): number {
  return Math.floor(statOrNull(wrapPath(meetingId))?.mtimeMs ?? 0);
}
