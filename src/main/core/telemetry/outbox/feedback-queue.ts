// Feedback reports, one file each. The user wrote them, so a refusal is not the end: they are tried for 30 days.
import path from 'node:path';
import { asNumber, asRecord, asString, parseJson } from '../../../../shared/basics/records.ts';
import { DAY_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../log/logger.ts';
import { isLockedError } from '../../store/atomic-file.ts';
import { dateIsSure } from '../../store/sure-date.ts';
import { eventLine } from '../event-line.ts';
import { postLines, verdictFor, type Verdict } from './connection.ts';
import { listFiles, outboxPath, readQueued, remove, timedName, writeQueued } from './files.ts';

const log = logger('feedback');

const FEEDBACK_RETRY_MS = 30 * MINUTE_MS;
const FEEDBACK_KEEP_DAYS = 30;
const SUFFIX = '.json';
/** Client errors that say "not now" rather than "not this". */
const PASSING_TROUBLE = [408, 409, 429];

const refusedAt = new Map<string, number>();

const queuedFiles = () => listFiles(outboxPath('feedback'), SUFFIX);

/** Throws when it could not be written. */
export function queueFeedbackLine(line: string): void {
  writeQueued(outboxPath('feedback', timedName(SUFFIX)), JSON.stringify({ line, queuedAt: Date.now() }));
}

/** Asks neither for consent nor about incognito: the user chose to send this, and it waits until uploads are allowed. */
export function queueFeedback(payload: object): boolean {
  try {
    const line = eventLine('feedback.sent', payload);
    if (line) queueFeedbackLine(line);
    return line !== null;
  } catch (error) {
    log.warn('could not queue the report:', error);
    return false;
  }
}

/** Null when there is nothing to send this time. */
function readReport(file: string): { line: string; ageDays: number } | null {
  let text = '';
  try {
    text = readQueued(file)?.toString('utf8') ?? '';
  } catch (error) {
    if (isLockedError(error)) return null;
  }
  const stored = asRecord(parseJson(text));
  const line = asString(stored.line);
  if (line) return { line, ageDays: (Date.now() - asNumber(stored.queuedAt, Date.now())) / DAY_MS };
  log.warn(`a queued report could not be read — removing ${path.basename(file)}`);
  remove(file);
  return null;
}

function forget(file: string): void {
  remove(file);
  refusedAt.delete(file);
}

export async function drainFeedback(): Promise<Verdict> {
  for (const file of queuedFiles()) {
    const report = readReport(file);
    if (!report) continue;
    const isOverdue = report.ageDays > FEEDBACK_KEEP_DAYS && dateIsSure();
    if (!isOverdue && Date.now() - (refusedAt.get(file) ?? 0) < FEEDBACK_RETRY_MS) continue;

    const { status, error } = await postLines(path.basename(file, SUFFIX), [report.line]);
    const verdict = verdictFor(status);
    if (verdict === 'stop') return verdict;
    if (verdict === 'sent') {
      forget(file);
      log.info('a queued report was delivered');
    } else if (status < 400 || status >= 500 || PASSING_TROUBLE.includes(status)) {
      return 'hold';
    } else if (isOverdue) {
      forget(file);
      log.error(
        `dropping a report queued ${Math.floor(report.ageDays)} days ago — the server refused it every time (${status} ${error})`,
      );
    } else {
      refusedAt.set(file, Date.now());
      log.warn(`the server refused a report (${status} ${error}) — kept, and tried again in 30 minutes`);
    }
  }
  return 'sent';
}
