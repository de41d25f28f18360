// Changing an item. Its saved values are never shown again, so a field left empty keeps what is stored.
import { useState } from 'react';
import type { CredentialMetadata } from '../../../shared/credentials/records.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Checkbox } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Modal } from '../../kit/layout/modal.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { walletFieldLabels } from './labels.ts';
import { WalletField } from './wallet-field.tsx';

const GONE = phrase('This wallet item no longer exists. Refresh and try again.');
const NOT_UPDATED = phrase(
  'Could not update this wallet item. Check the wallet folder permissions and try again.',
);

interface EditFormProps {
  item: CredentialMetadata;
  onClose: () => void;
  onSaved: () => void;
}

export function WalletEditForm({ item, onClose, onSaved }: EditFormProps) {
  const t = useTranslate();
  const [name, setName] = useState(item.label);
  const [website, setWebsite] = useState(item.allowedOrigins[0] ?? '');
  const [replacements, setReplacements] = useState<Record<string, string>>({});
  const [requiresUserAuth, setRequiresUserAuth] = useState(item.requiresUserAuth);

  const save = useAction(async () => {
    const fields = Object.fromEntries(Object.entries(replacements).filter(([, value]) => value));
    const changes = { label: name.trim(), origin: website.trim(), fields, requiresUserAuth };
    const answer = await dorvane.credentials.update(item.id, changes);
    if (!answer) throw new Error(GONE);
    if ('ok' in answer) throw new Error(answer.error || NOT_UPDATED);
    onSaved();
  });

  const footer = (
    <>
      <Button disabled={save.busy} onClick={onClose}>
        {t('Cancel')}
      </Button>
      <Button
        variant="primary"
        disabled={!name.trim() || !website.trim()}
        busy={save.busy}
        onClick={save.run}
      >
        {save.busy ? t('Saving…') : t('Save changes')}
      </Button>
    </>
  );
  return (
    <Modal
      open
      className="wide"
      title={t('Edit {name}', { name: item.label })}
      footer={footer}
      onClose={onClose}
    >
      <Stack gap={4}>
        <Muted>
          {t('Saved values stay hidden. Leave a field blank to keep it, or enter a replacement.')}
        </Muted>
        <WalletField label={t('Name')} value={name} onChange={setName} />
        <WalletField label={t('Website')} value={website} onChange={setWebsite} />
        {item.providesFields.map((field) => (
          <WalletField
            key={field}
            secret
            label={t(walletFieldLabels[field] ?? field)}
            value={replacements[field] ?? ''}
            onChange={(value) => setReplacements({ ...replacements, [field]: value })}
          />
        ))}
        <Checkbox checked={requiresUserAuth} onChange={setRequiresUserAuth}>
          {t('Ask me before every use')}
        </Checkbox>
        {save.error && <Notice tone="danger">{t(save.error)}</Notice>}
      </Stack>
    </Modal>
  );
}
