// Shows an item part by part.
import { ChevronLeft, ChevronRight } from 'lucide-react';
import { useEffect, useState } from 'react';
import { isFailedResult } from '../../../shared/basics/failures.ts';
import type { FolderEntryView, FolderPartText } from '../../../shared/folders/folder.ts';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import { type Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './folders.module.css';
import { partLabel, reasonText } from './labels.ts';

export interface Reading {
  entry: Pick<FolderEntryView, 'id' | 'title'>;
  /** Counted from 1. */
  part: number;
}

interface PartReaderProps {
  folder: string;
  reading: Reading;
  onClose: () => void;
  onPart: (part: number) => void;
}

export function PartReader({ folder, reading, onClose, onPart }: PartReaderProps) {
  const t = useTranslate();
  const [shown, setShown] = useState<FolderPartText>();
  const [error, setError] = useState<Sayable>();
  const { entry, part } = reading;

  useEffect(() => {
    let isWanted = true;
    const take = (answer: Awaited<ReturnType<typeof dorvane.knowledge.read>>) => {
      if (!isWanted) return;
      const failure = isFailedResult(answer) ? answer.message : undefined;
      setError(failure);
      if (!isFailedResult(answer)) setShown(answer);
    };
    void dorvane.knowledge
      .read(folder, entry.id, part)
      .catch((thrown: unknown) => ({ ok: false as const, message: ipcErrorText(thrown, '') }))
      .then(take);
    return () => void (isWanted = false);
  }, [folder, entry.id, part]);

  return (
    <Modal
      open
      className={styles.reader}
      title={
        <>
          <Words text={entry.id} /> · <Words text={entry.title} />
        </>
      }
      onClose={onClose}
    >
      {shown && (
        <div className={styles.readerBar}>
          <IconButton
            label={t('Previous part')}
            disabled={shown.part <= 1}
            onClick={() => onPart(shown.part - 1)}
          >
            <ChevronLeft size={17} aria-hidden />
          </IconButton>
          <span>
            {partLabel(shown.label, t)} · {t('{n} of {total}', { n: shown.part, total: shown.parts })}
          </span>
          <IconButton
            label={t('Next part')}
            disabled={shown.part >= shown.parts}
            onClick={() => onPart(shown.part + 1)}
          >
            <ChevronRight size={17} aria-hidden />
          </IconButton>
          <Button size="sm" onClick={() => void dorvane.knowledge.open(folder, entry.id, 'md')}>
            {t('Open the file')}
          </Button>
        </div>
      )}
      {error !== undefined && <Notice tone="danger">{reasonText(error, t)}</Notice>}
      {shown && <Words as="div" className={styles.partText} text={shown.text} />}
      {shown?.cut && <p>{t('This part is long; the rest is in the file.')}</p>}
    </Modal>
  );
}
