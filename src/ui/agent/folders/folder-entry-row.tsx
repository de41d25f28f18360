// One item of a folder: what it is, where it came from, and what can be done with it.
import { ExternalLink, FileText, RefreshCw, Sparkles, Trash2, X } from 'lucide-react';
import { useState } from 'react';
import { isFailedResult } from '../../../shared/basics/failures.ts';
import type { FolderEntryView } from '../../../shared/folders/folder.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import type { Translate } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import styles from './folders.module.css';
import { reasonText, sourceLabel, useDateLabel } from './labels.ts';

function partsText({ error, parts }: FolderEntryView, t: Translate): string {
  if (error) return t('not read');
  return parts === 1 ? t('1 part') : t('{n} parts', { n: parts });
}

function scannedText(scanned: number, t: Translate): string {
  if (scanned === 0) return '';
  return scanned === 1 ? t('1 page read from a scan') : t('{n} pages read from a scan', { n: scanned });
}

interface FolderEntryRowProps {
  folder: string;
  entry: FolderEntryView;
  onRead: () => void;
  onStatus: (status: string) => void;
}

function RemoveButton({ folder, entry }: Pick<FolderEntryRowProps, 'folder' | 'entry'>) {
  const t = useTranslate();
  const [isAsking, setAsking] = useState(false);
  if (!isAsking)
    return (
      <IconButton quiet label={t('Remove from folder')} onClick={() => setAsking(true)}>
        <Trash2 size={15} aria-hidden />
      </IconButton>
    );
  return (
    <>
      <Button
        size="sm"
        variant="danger"
        autoFocus
        onClick={() => void dorvane.knowledge.removeEntry(folder, entry.id)}
      >
        {t('Remove')}
      </Button>
      <IconButton quiet label={t('Cancel')} onClick={() => setAsking(false)}>
        <X size={15} aria-hidden />
      </IconButton>
    </>
  );
}

export function FolderEntryRow({ folder, entry, onRead, onStatus }: FolderEntryRowProps) {
  const t = useTranslate();
  const dateLabel = useDateLabel();
  const { id, title, kind, origin, error, sub, added } = entry;
  const isOwn = origin === 'agent';
  const facts = [
    t(kind),
    partsText(entry, t),
    scannedText(entry.scanned, t),
    sub,
    sourceLabel(entry, t),
    dateLabel(added),
  ].filter(Boolean);

  async function readAgain(): Promise<void> {
    onStatus(t('Reading the link again…'));
    const answer = await dorvane.knowledge.refreshLink(folder, id);
    if (isFailedResult(answer)) onStatus(reasonText(answer.message, t));
    else
      onStatus(
        answer.outcome === 'same'
          ? t('The page has not changed.')
          : t('The page changed and was read again.'),
      );
  }

  return (
    <li className={styles.entry} data-failed={error ? true : undefined}>
      <button type="button" disabled={error !== undefined} onClick={onRead}>
        <span className={styles.entryId}>{id}</span>
        <span className={styles.entryTexts}>
          <b title={isOwn ? t('written by Dorvane') : undefined}>
            {isOwn ? <Sparkles size={14} aria-hidden /> : <FileText size={14} aria-hidden />}
            <Words text={title} />
          </b>
          <span>
            {error ? t('Could not be read: {why}', { why: t(error) }) : <Words text={entry.summary} />}
          </span>
          <small>
            {facts.map((fact, index) => (
              <span key={index}>
                {index > 0 && ' · '}
                <Words text={fact} />
              </span>
            ))}
          </small>
        </span>
      </button>
      <div className={styles.entryActions}>
        {origin === 'link' && (
          <IconButton quiet label={t('Read the link again')} onClick={() => void readAgain()}>
            <RefreshCw size={15} aria-hidden />
          </IconButton>
        )}
        {entry.hasOriginal && (
          <IconButton
            quiet
            label={t('Open the original')}
            onClick={() => void dorvane.knowledge.open(folder, id, 'original')}
          >
            <ExternalLink size={15} aria-hidden />
          </IconButton>
        )}
        <RemoveButton folder={folder} entry={entry} />
      </div>
    </li>
  );
}
