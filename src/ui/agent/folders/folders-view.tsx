// The document folders: their list beside the chosen one.
import { Folder, FolderPlus } from 'lucide-react';
import { useState } from 'react';
import type { FolderSummary } from '../../../shared/folders/folder.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { OneLine } from '../../kit/language/one-line.tsx';
import { PageHeader } from '../../kit/layout/page.tsx';
import { EmptyState, Notice } from '../../kit/status/states.tsx';
import { FolderDetail } from './folder-detail.tsx';
import styles from './folders.module.css';
import { filesText, folderKindLabels } from './labels.ts';
import { NewFolderDialog } from './new-folder-dialog.tsx';

const NOT_OPENED = phrase('Folders could not be opened. Restart Dorvane and try again.');

function FoldersEmpty({ onCreate }: { onCreate: () => void }) {
  const t = useTranslate();
  return (
    <EmptyState
      icon={Folder}
      title={t('Start with one client or project')}
      description={t(
        "Add its contracts, PDFs, spreadsheets and exports, links to its docs, and pasted tickets. Then ask the agent about it: every answer comes with the file and page it came from, and when the files don't say, it tells you so.",
      )}
      action={
        <Button icon={FolderPlus} onClick={onCreate}>
          {t('New folder')}
        </Button>
      }
    />
  );
}

interface FolderListProps {
  folders: readonly FolderSummary[];
  chosen: FolderSummary | undefined;
  onChoose: (id: string) => void;
}

function FolderList({ folders, chosen, onChoose }: FolderListProps) {
  const t = useTranslate();
  return (
    <nav className={styles.list} aria-label={t('Folders')}>
      {folders.map((folder) => (
        <button
          key={folder.id}
          type="button"
          aria-current={folder === chosen || undefined}
          onClick={() => onChoose(folder.id)}
        >
          <Folder size={17} aria-hidden />
          <OneLine as="b" text={folder.name} />
          <small>{`${t(folderKindLabels[folder.kind])} · ${filesText(folder.files, t)}`}</small>
        </button>
      ))}
    </nav>
  );
}

export function FoldersView() {
  const t = useTranslate();
  // The folders are ordinary ones, which the user may rename or move elsewhere.
  const list = useBridgeData(() => dorvane.knowledge.list(), {
    reloadOn: dorvane.knowledge.onChanged,
    onFocus: true,
  });
  const [chosenId, setChosenId] = useState<string>();
  const [isCreating, setCreating] = useState(false);
  const folders = list.data ?? (list.error === undefined ? undefined : []);
  const chosen = folders?.find(({ id }) => id === chosenId) ?? folders?.[0];
  // The list is sorted by change: the folder that is shown must stay when another one overtakes it.
  if (chosen && chosen.id !== chosenId) setChosenId(chosen.id);

  function choose(id: string): void {
    setChosenId(id);
    setCreating(false);
  }

  return (
    <div className={styles.view}>
      <PageHeader
        title="Folders"
        lede="A folder for each client or project. Dorvane reads every file you put in, keeps the original beside it, and answers only from what is there."
        actions={
          <Button variant="primary" icon={FolderPlus} onClick={() => setCreating(true)}>
            {t('New folder')}
          </Button>
        }
      />
      {list.error !== undefined && <Notice tone="danger">{t(list.error || NOT_OPENED)}</Notice>}
      {folders?.length === 0 && <FoldersEmpty onCreate={() => setCreating(true)} />}
      {folders && chosen && (
        <div className={styles.columns}>
          <FolderList folders={folders} chosen={chosen} onChoose={choose} />
          <FolderDetail key={chosen.id} id={chosen.id} onGone={list.reload} />
        </div>
      )}
      {isCreating && (
        <NewFolderDialog
          onClose={() => setCreating(false)}
          onCreated={(folder) => {
            list.set([folder, ...(folders ?? []).filter(({ id }) => id !== folder.id)]);
            choose(folder.id);
          }}
        />
      )}
    </div>
  );
}
