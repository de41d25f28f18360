// One folder: what is in it, and everything that can be done with it.
import { ClipboardPaste, FolderOpen, FolderSync, Link, Plus, Trash2 } from 'lucide-react';
import { useState, type DragEvent } from 'react';
import { isFailedResult } from '../../../shared/basics/failures.ts';
import type { FolderView } from '../../../shared/folders/folder.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button, IconButton } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { Tabs } from '../../kit/controls/choices.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { usePlatformCapabilities } from '../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { TemplateText } from '../../kit/language/template-text.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Row } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { AddLinkOrTextDialog } from './add-dialog.tsx';
import { FolderEntryRow } from './folder-entry-row.tsx';
import { FolderSearch } from './folder-search.tsx';
import styles from './folders.module.css';
import { filesText, folderKindLabels, reasonText, useDateLabel } from './labels.ts';
import { PartReader, type Reading } from './part-reader.tsx';
import { type FolderWork, useFolderWork } from './use-folder-work.ts';

interface DeleteDialogProps {
  folder: FolderView;
  onClose: () => void;
  onDelete: () => void;
}

function DeleteDialog({ folder, onClose, onDelete }: DeleteDialogProps) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const footer = (
    <>
      <Button onClick={onClose}>{t('Cancel')}</Button>
      <Button variant="danger" onClick={onDelete}>
        {t('Delete folder')}
      </Button>
    </>
  );
  return (
    <Modal open title={t('Delete this folder?')} onClose={onClose} footer={footer}>
      <p>
        {t('{name} and every file in it go to {bin}. You can restore them from there.', {
          name: folder.name,
          bin: t(os === 'win32' ? 'the Recycle Bin' : 'the trash'),
        })}
      </p>
    </Modal>
  );
}

function FolderHead({ folder }: { folder: FolderView }) {
  const t = useTranslate();
  const dateLabel = useDateLabel();
  return (
    <header className={styles.head}>
      <Row>
        <h2>
          <Words text={folder.name} />
        </h2>
        <Badge>{t(folderKindLabels[folder.kind])}</Badge>
      </Row>
      {folder.note && (
        <p>
          <Words text={folder.note} />
        </p>
      )}
      <small>
        {filesText(folder.files, t)} · {t('updated {date}', { date: dateLabel(folder.updated) })}
      </small>
    </header>
  );
}

interface EntriesProps {
  folder: FolderView;
  sub: string;
  onRead: (reading: Reading) => void;
  onStatus: (status: string) => void;
}

function Entries({ folder, sub, onRead, onStatus }: EntriesProps) {
  const t = useTranslate();
  const shown = folder.entries.filter((entry) => !sub || `${entry.sub}/`.startsWith(`${sub}/`));
  if (shown.length === 0)
    return (
      <p className={styles.dropArea}>
        {t(
          'Drop files here, or use Add files. PDFs, Word, Excel and CSV exports, slides, web pages, text and pictures of pages.',
        )}
      </p>
    );
  return (
    <ul className={styles.entries}>
      {shown.map((entry) => (
        <FolderEntryRow
          key={entry.id}
          folder={folder.id}
          entry={entry}
          onRead={() => onRead({ entry, part: 1 })}
          onStatus={onStatus}
        />
      ))}
    </ul>
  );
}

interface ToolbarProps {
  id: string;
  work: FolderWork;
  onAdd: (kind: 'link' | 'text') => void;
  onDelete: () => void;
}

function Toolbar({ id, work, onAdd, onDelete }: ToolbarProps) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const { busy } = work;
  return (
    <Row>
      <Button variant="primary" icon={Plus} disabled={busy} onClick={work.pick}>
        {t('Add files')}
      </Button>
      <Button icon={Link} disabled={busy} onClick={() => onAdd('link')}>
        {t('Add a link')}
      </Button>
      <Button icon={ClipboardPaste} disabled={busy} onClick={() => onAdd('text')}>
        {t('Paste text')}
      </Button>
      <IconButton label={t('Check for changes')} disabled={busy} aria-busy={busy} onClick={work.refresh}>
        <FolderSync size={17} className={busy ? styles.busy : undefined} aria-hidden />
      </IconButton>
      <IconButton
        label={t(os === 'win32' ? 'Open in File Explorer' : 'Open in the file manager')}
        onClick={() => void dorvane.knowledge.open(id)}
      >
        <FolderOpen size={17} aria-hidden />
      </IconButton>
      <IconButton className={styles.danger} label={t('Delete folder')} onClick={onDelete}>
        <Trash2 size={17} aria-hidden />
      </IconButton>
    </Row>
  );
}

const carriesFiles = (event: DragEvent) => event.dataTransfer.types.includes('Files');

/** Built anew for each folder. `onGone` is called when the folder was deleted here. */
export function FolderDetail({ id, onGone }: { id: string; onGone: () => void }) {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const loaded = useBridgeData(() => dorvane.knowledge.get(id), {
    reloadOn: (reload) =>
      dorvane.knowledge.onChanged((changed) => {
        if (changed === id) reload();
      }),
  });
  const [chosenSub, setSub] = useState('');
  const [adding, setAdding] = useState<'link' | 'text'>();
  const [reading, setReading] = useState<Reading>();
  const [isDeleting, setDeleting] = useState(false);
  const [isDropTarget, setDropTarget] = useState(false);
  const folder = loaded.data;
  const subs = folder && !isFailedResult(folder) ? folder.subs : [];
  const sub = subs.some((name) => `${name}/`.startsWith(`${chosenSub}/`)) ? chosenSub : '';
  const work = useFolderWork(id, sub, onGone);

  if (isFailedResult(folder)) return <Notice tone="danger">{reasonText(folder.message, t)}</Notice>;
  if (!folder && loaded.error !== undefined)
    return <Notice tone="danger">{reasonText(loaded.error, t)}</Notice>;
  if (!folder) return <div aria-busy />;

  function open(entryId: string, part: number): void {
    const entry = folder && 'entries' in folder && folder.entries.find((item) => item.id === entryId);
    if (entry) setReading({ entry, part });
  }

  return (
    <section
      className={styles.detail}
      data-drop={isDropTarget || undefined}
      onDragOver={(event) => {
        if (!carriesFiles(event)) return;
        event.preventDefault();
        setDropTarget(true);
      }}
      onDragLeave={(event) => {
        const { currentTarget, relatedTarget } = event;
        if (!(relatedTarget instanceof Node && currentTarget.contains(relatedTarget))) setDropTarget(false);
      }}
      onDrop={(event) => {
        setDropTarget(false);
        if (event.dataTransfer.files.length === 0) return;
        event.preventDefault();
        work.drop([...event.dataTransfer.files]);
      }}
    >
      <FolderHead folder={folder} />
      <Toolbar id={id} work={work} onAdd={setAdding} onDelete={() => setDeleting(true)} />
      <p role="status" className={styles.status} dir="auto">
        {work.status}
      </p>
      <FolderSearch folder={id} disabled={folder.entries.length === 0} onOpen={open} />
      {subs.length > 0 && (
        <Tabs
          label={t('Sub-folders')}
          value={sub}
          options={[
            { value: '', label: t('All files') },
            ...subs.map((name) => ({ value: name, label: name })),
          ]}
          onChange={setSub}
        />
      )}
      <Entries folder={folder} sub={sub} onRead={setReading} onStatus={work.setStatus} />
      <small className={styles.where}>
        <TemplateText
          text={t(
            os === 'win32'
              ? 'Kept as Markdown on this computer, in {path}. Add files there in File Explorer too, then check for changes.'
              : 'Kept as Markdown on this computer, in {path}. Add files there in the file manager too, then check for changes.',
          )}
          slots={{ path: <code dir="ltr">{folder.path}</code> }}
        />
      </small>
      {adding && (
        <AddLinkOrTextDialog
          key={adding}
          kind={adding}
          folder={id}
          subs={subs}
          defaultSub={sub}
          onClose={() => setAdding(undefined)}
          onDone={(status) => {
            setAdding(undefined);
            work.setStatus(status);
          }}
        />
      )}
      {reading && (
        <PartReader
          folder={id}
          reading={reading}
          onClose={() => setReading(undefined)}
          onPart={(part) => setReading({ ...reading, part })}
        />
      )}
      {isDeleting && (
        <DeleteDialog
          folder={folder}
          onClose={() => setDeleting(false)}
          onDelete={() => {
            setDeleting(false);
            work.remove();
          }}
        />
      )}
    </section>
  );
}
