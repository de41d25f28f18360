// Uploads the closed batches. One bad line never costs the lines beside it.
import path from 'node:path';
import { asRecord, parseJson } from '../../../../shared/basics/records.ts';
import { logger } from '../../log/logger.ts';
import { stripLine } from '../event-line.ts';
import { BATCH_SUFFIX, closedBatches } from './batches.ts';
import { isSettled, logDiscard, postLines, verdictFor, type Verdict } from './connection.ts';
import { queueFeedbackLine } from './feedback-queue.ts';
import { orDropUnreadable, readLines, remove, writeLines } from './files.ts';

const log = logger('events');

const MAX_PASSES = 4;
const SOME_LINES_REFUSED = 422;

const isFeedbackLine = (line: string) => asRecord(parseJson(line)).type === 'feedback.sent';

/** The lines to send. Older versions put feedback into batches, and kept fields that count as content now. */
function upgradeBatch(file: string, onFeedbackMoved: () => void): string[] {
  const stored = orDropUnreadable(file, readLines);
  if (!stored) return [];
  for (const line of stored.filter(isFeedbackLine)) {
    queueFeedbackLine(line);
    onFeedbackMoved();
  }
  const lines = stored.filter((line) => !isFeedbackLine(line)).map(stripLine);
  if (lines.length === 0 || stored.some((line, index) => line !== lines[index])) writeLines(file, lines);
  return lines;
}

function splitBatch(file: string, lines: string[], rejected: number[]): void {
  const base = file.slice(0, -BATCH_SUFFIX.length);
  const kept = lines.filter((_, index) => !rejected.includes(index));
  const refused = lines.length - kept.length;
  if (refused > 0) {
    writeLines(`${base}-k${BATCH_SUFFIX}`, kept);
    log.error(
      `the backend refused ${refused} event(s) in a batch — dropping only those, sending the other ${kept.length} again`,
    );
    return;
  }
  log.warn(
    `the backend refused a batch of ${lines.length} without saying which event — sending each one alone`,
  );
  for (const [index, line] of lines.entries())
    writeLines(`${base}-s${String(index).padStart(3, '0')}${BATCH_SUFFIX}`, [line]);
}

async function sendBatch(file: string, lines: string[]): Promise<Verdict | 'split'> {
  const minutesEast = String(-new Date().getTimezoneOffset());
  const answer = await postLines(path.basename(file, BATCH_SUFFIX), lines, { 'x-dorvane-tz': minutesEast });
  const verdict = verdictFor(answer.status);
  if (!isSettled(verdict)) return verdict;

  const splits = answer.status === SOME_LINES_REFUSED && lines.length > 1;
  if (splits) splitBatch(file, lines, answer.rejected);
  else if (verdict === 'discard') logDiscard(answer);
  remove(file);
  return splits ? 'split' : verdict;
}

export async function drainBatches(onFeedbackMoved: () => void): Promise<Verdict> {
  let hasSplit = true;
  for (let pass = 0; hasSplit && pass < MAX_PASSES; pass++) {
    hasSplit = false;
    for (const file of closedBatches()) {
      const lines = upgradeBatch(file, onFeedbackMoved);
      if (lines.length === 0) continue;
      const result = await sendBatch(file, lines);
      if (result === 'split') hasSplit = true;
      else if (!isSettled(result)) return result;
    }
  }
  return 'sent';
}
