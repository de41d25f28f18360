// The work on one folder, and the status line that tells of it.
import { useState } from 'react';
import { type FailedResult, isFailedResult } from '../../../shared/basics/failures.ts';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import type { AddPathsResult, RefreshCounts } from '../../../shared/folders/folder.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { DID_NOT_WORK } from '../../kit/data/use-action.ts';
import type { Translate } from '../../kit/language/phrase.ts';
import { reasonText } from './labels.ts';

const SHOWN_FAILURES = 3;

/** What came of files that were picked or dropped. Empty when the dialog was cancelled. */
function additionText({ added, duplicates, failed }: AddPathsResult, t: Translate): string {
  const sentences = [];
  if (added > 0) sentences.push(added === 1 ? t('1 file added.') : t('{n} files added.', { n: added }));
  if (duplicates > 0)
    sentences.push(
      duplicates === 1 ? t('1 was already here.') : t('{n} were already here.', { n: duplicates }),
    );
  for (const { name, why } of failed.slice(0, SHOWN_FAILURES))
    sentences.push(t('{name} could not be read: {why}', { name, why: t(why) }));
  return sentences.join(' ');
}

function refreshText({ added, reread, removed }: RefreshCounts, t: Translate): string {
  return added + reread + removed > 0
    ? t(
        '{added} new, {reread} read again, {removed} gone. Everything else was unchanged and was not read again.',
        { added, reread, removed },
      )
    : t('Nothing changed. No file needed reading again.');
}

export function useFolderWork(id: string, sub: string, onGone: () => void) {
  const t = useTranslate();
  const [status, setStatus] = useState('');
  const [running, setRunning] = useState(0);

  /** `work` gives what to say when it is done. */
  async function doing(beginning: string, work: () => Promise<string>): Promise<void> {
    setRunning((count) => count + 1);
    setStatus(beginning);
    setStatus(await work().catch((error: unknown) => reasonText(ipcErrorText(error, DID_NOT_WORK), t)));
    setRunning((count) => count - 1);
  }

  const add = (read: () => Promise<AddPathsResult | FailedResult>) =>
    void doing(t('Reading…'), async () => {
      const answer = await read();
      return isFailedResult(answer) ? reasonText(answer.message, t) : additionText(answer, t);
    });
  return {
    status,
    setStatus,
    busy: running > 0,
    pick: () => add(() => dorvane.knowledge.pickFiles(id, sub)),
    drop: (files: File[]) => add(() => dorvane.knowledge.addDropped(id, files, sub)),
    refresh: () =>
      void doing(t('Checking the files…'), async () => {
        const counts = await dorvane.knowledge.refresh(id);
        return isFailedResult(counts) ? reasonText(counts.message, t) : refreshText(counts, t);
      }),
    remove: () =>
      void doing('', async () => {
        const answer = await dorvane.knowledge.remove(id);
        if (isFailedResult(answer)) return reasonText(answer.message, t);
        onGone();
        return '';
      }),
  };
}

export type FolderWork = ReturnType<typeof useFolderWork>;
