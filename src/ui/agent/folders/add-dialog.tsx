// Adds a web link or a pasted text to a folder.
import { useId, useState } from 'react';
import { isFailedResult } from '../../../shared/basics/failures.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { TextArea, TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { reasonText } from './labels.ts';

interface AddLinkOrTextDialogProps {
  kind: 'link' | 'text';
  folder: string;
  subs: readonly string[];
  /** The sub-folder that is shown now. */
  defaultSub: string;
  onClose: () => void;
  /** Receives what to say about it. */
  onDone: (status: string) => void;
}

export function AddLinkOrTextDialog({
  kind,
  folder,
  subs,
  defaultSub,
  onClose,
  onDone,
}: AddLinkOrTextDialogProps) {
  const t = useTranslate();
  const suggestions = useId();
  const [link, setLink] = useState('');
  const [title, setTitle] = useState('');
  const [text, setText] = useState('');
  const [sub, setSub] = useState(defaultSub);
  const isLink = kind === 'link';
  const canAdd = (isLink ? link : text).trim() !== '';

  const add = useAction(async () => {
    const answer = isLink
      ? await dorvane.knowledge.addLink(folder, link.trim(), sub)
      : await dorvane.knowledge.addText(folder, { title: title.trim(), text, sub });
    if (isFailedResult(answer)) return answer;
    const { id, title: name } = answer.entry;
    onDone(
      answer.duplicate
        ? t('That is already in this folder.')
        : t('Added as {id}: {title}.', { id, title: name }),
    );
    return undefined;
  });
  const footer = (
    <>
      <Button onClick={onClose}>{t('Cancel')}</Button>
      <Button variant="primary" disabled={!canAdd} busy={add.busy} onClick={add.run}>
        {add.busy ? t('Reading…') : t('Add')}
      </Button>
    </>
  );
  return (
    <Modal open title={isLink ? t('Add a link') : t('Paste text')} onClose={onClose} footer={footer}>
      <Stack gap={4}>
        {isLink ? (
          <TextField
            label={t('Link')}
            type="url"
            dir="ltr"
            value={link}
            onChange={setLink}
            autoFocus
            placeholder="https://"
            hint={t(
              'Developer docs, a policy page, a ticket or a shared PDF. It is read now and kept, so it still answers if the page changes.',
            )}
          />
        ) : (
          <>
            <TextField
              label={t('Title')}
              value={title}
              onChange={setTitle}
              autoFocus
              maxLength={120}
              placeholder={t('Ticket 4312 — checkout fails')}
            />
            <TextArea
              label={t('Text')}
              value={text}
              onChange={setText}
              rows={9}
              placeholder={t('Paste a ticket, a spec, an email thread or meeting notes.')}
            />
          </>
        )}
        <TextField
          label={t('Sub-folder (optional)')}
          value={sub}
          onChange={setSub}
          maxLength={80}
          placeholder={t('Contracts')}
          list={suggestions}
        />
        <datalist id={suggestions}>
          {subs.map((name) => (
            <option key={name} value={name} />
          ))}
        </datalist>
        {add.error && <Notice tone="danger">{reasonText(add.error, t)}</Notice>}
      </Stack>
    </Modal>
  );
}
