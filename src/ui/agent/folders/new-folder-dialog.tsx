// Makes a folder for a client or a project.
import { useState } from 'react';
import { isFailedResult } from '../../../shared/basics/failures.ts';
import { folderKinds, type FolderKind, type FolderSummary } from '../../../shared/folders/folder.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { isEnter } from '../../kit/controls/enter-key.ts';
import { TextArea, TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './folders.module.css';
import { folderKindLabels, reasonText } from './labels.ts';

interface KindChoiceProps {
  value: FolderKind;
  onChange: (kind: FolderKind) => void;
}

function KindChoice({ value, onChange }: KindChoiceProps) {
  const t = useTranslate();
  return (
    <fieldset className={styles.kinds}>
      <legend>{t('What it is for')}</legend>
      {folderKinds.map((kind) => (
        <label key={kind}>
          <input type="radio" name="folder-kind" checked={kind === value} onChange={() => onChange(kind)} />
          {t(folderKindLabels[kind])}
        </label>
      ))}
    </fieldset>
  );
}

interface NewFolderDialogProps {
  onClose: () => void;
  onCreated: (folder: FolderSummary) => void;
}

export function NewFolderDialog({ onClose, onCreated }: NewFolderDialogProps) {
  const t = useTranslate();
  const [name, setName] = useState('');
  const [kind, setKind] = useState<FolderKind>('client');
  const [note, setNote] = useState('');
  const canCreate = name.trim() !== '';
  const create = useAction(async () => {
    const folder = await dorvane.knowledge.create({ name: name.trim(), kind, note: note.trim() });
    if (!isFailedResult(folder)) onCreated(folder);
    return folder;
  });
  const submit = () => {
    if (canCreate && !create.busy) create.run();
  };
  const footer = (
    <>
      <Button onClick={onClose}>{t('Cancel')}</Button>
      <Button variant="primary" disabled={!canCreate} busy={create.busy} onClick={submit}>
        {t('Create folder')}
      </Button>
    </>
  );
  return (
    <Modal open title={t('New folder')} onClose={onClose} footer={footer}>
      <Stack gap={4}>
        <TextField
          label={t('Name')}
          value={name}
          onChange={setName}
          autoFocus
          maxLength={80}
          placeholder={t('Acme Ltd')}
          onKeyDown={(event) => {
            if (isEnter(event)) submit();
          }}
        />
        <KindChoice value={kind} onChange={setKind} />
        <TextArea
          label={t('A line about it (optional)')}
          value={note}
          onChange={setNote}
          rows={2}
          maxLength={300}
          placeholder={t('Retail client since 2022. Contact: Dana in procurement.')}
        />
        {create.error && <Notice tone="danger">{reasonText(create.error, t)}</Notice>}
      </Stack>
    </Modal>
  );
}
