// A Google Doc that the run edited must still hold the person's text. The model gets one chance to put it back;
// after that the run does so itself, from the copy that it kept.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { logger } from '../../../core/log/logger.ts';
import { contentLost, contentLostNote, readDocText, restoreDocText } from '../../safety/editing/doc-text.ts';
import { allowance, type RunSession } from '../session.ts';

const log = logger('agent');

const RESTORE_NOTES = {
  english: {
    restored:
      "The document's original text was lost while I worked on it, so I put it back at the top from the copy I kept.",
    failed:
      "The document's original text was lost and I could not put it back. Open File → Version history → See version history and restore the version from before this edit.",
  },
  arabic: {
    restored: 'النص الأصلي للمستند كان اتمسح أثناء الشغل، فرجّعته من النسخة اللي احتفظت بيها في أول المستند.',
    failed:
      'النص الأصلي للمستند اتمسح ومقدرتش أرجّعه. افتح File ← Version history ← See version history ورجّع النسخة اللي قبل التعديل.',
  },
};

const SENT_BACK = 'contentLost';

async function* lostDocuments({ stepMemory, task }: RunSession) {
  for (const [docId, entry] of stepMemory.editGuard.docs) {
    const copy = entry.snapshot;
    const now = copy ? await readDocText(docId, task.signal) : null;
    if (!copy || now === null) continue;
    const check = contentLost(copy, now);
    if (check.lost) yield { docId, entry, copy, check };
  }
}

export async function lostDocumentText(run: RunSession): Promise<string | null> {
  if (run.used.has(SENT_BACK)) return null;
  const { value: lost } = await lostDocuments(run).next();
  if (!lost || !allowance(run, SENT_BACK)) return null;
  log.info(`done refused — CONTENT_LOST: ${lost.check.kept}/${lost.check.before} distinct words left`);
  return contentLostNote(lost.check);
}

/** Gives a paragraph for the answer about each document that had to be restored. */
export async function restoreLostDocuments(run: RunSession, answer: string): Promise<string[]> {
  if (!run.used.has(SENT_BACK)) return [];
  const words = hasArabic(answer) ? RESTORE_NOTES.arabic : RESTORE_NOTES.english;
  const notes: string[] = [];
  for await (const { docId, entry, copy } of lostDocuments(run)) {
    notes.push((await restoreDocText(docId, copy, run.task.signal)) ? words.restored : words.failed);
    delete entry.snapshot;
  }
  return notes;
}
