// The folders on the Agent page: a row to choose one from, and the chosen one above the conversation.
import { Folder, FolderOpen, FolderPlus, Plus } from 'lucide-react';
import { useEffect, useEffectEvent } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { IconButton, LinkButton } from '../../kit/controls/button.tsx';
import { Chip } from '../../kit/controls/chips.tsx';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { folderViews, type ChosenFolder } from '../agent-page/slots.ts';
import styles from './folders.module.css';
import { filesText } from './labels.ts';

interface FolderRowProps {
  chosen?: ChosenFolder;
  onChoose: (folder?: ChosenFolder) => void;
}

function FolderRow({ chosen, onChoose }: FolderRowProps) {
  const t = useTranslate();
  const { data: folders } = useBridgeData(() => dorvane.knowledge.list(), {
    reloadOn: dorvane.knowledge.onChanged,
  });

  /** A renamed folder stays chosen, and one that is gone does not. */
  const follow = useEffectEvent(() => {
    if (!folders || !chosen) return;
    const fresh = folders.find(({ id }) => id === chosen.id);
    if (fresh?.name !== chosen.name) onChoose(fresh && { id: fresh.id, name: fresh.name });
  });
  useEffect(() => follow(), [folders]);

  if (!folders?.length) return null;
  return (
    <div role="group" className={styles.folderRow} aria-label={t('Folders')}>
      <Chip selected={!chosen} onClick={() => onChoose()}>
        {t('All tasks')}
      </Chip>
      {folders.map(({ id, name, files }) => (
        <Chip
          key={id}
          selected={id === chosen?.id}
          title={filesText(files, t)}
          onClick={() => onChoose({ id, name })}
        >
          <Folder size={13} aria-hidden />
          <Words text={name} />
        </Chip>
      ))}
      <LinkButton
        size="sm"
        variant="ghost"
        icon={FolderPlus}
        href="#/folders"
        title={t('Make a folder for a client or project')}
      >
        {t('New folder')}
      </LinkButton>
    </div>
  );
}

function FolderChip({ folder: { id, name } }: { folder: ChosenFolder }) {
  const t = useTranslate();
  return (
    <span className={styles.folderChip}>
      <Folder size={14} aria-hidden />
      <Words text={name} />
      <IconButton
        quiet
        label={t('Add files to this folder')}
        onClick={() => void dorvane.knowledge.pickFiles(id)}
      >
        <Plus size={14} aria-hidden />
      </IconButton>
      <IconButton
        quiet
        label={t('Open the folder')}
        onClick={() => void dorvane.knowledge.open(id, '', 'show')}
      >
        <FolderOpen size={14} aria-hidden />
      </IconButton>
    </span>
  );
}

export function showFoldersOnAgentPage(): void {
  if (folderViews.isEmpty) folderViews.fill({ FolderRow, FolderChip });
}
