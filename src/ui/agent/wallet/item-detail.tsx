// One item: how it is protected, what it may be used for, and what it was used for.
import { Check, ShieldAlert } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate, useUiLanguage } from '../../kit/language/language-provider.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Row, Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { ActivityLog } from './activity-log.tsx';
import { maskedValueOf, shortDateTime } from './labels.ts';
import { useProtectionTexts } from './protection-texts.ts';
import { CardFace, type ItemProps } from './wallet-card.tsx';
import styles from './wallet.module.css';

function Block({ title, children }: { title: string; children: ReactNode }) {
  return (
    <Stack gap={2}>
      <h3 className={styles.blockTitle}>{title}</h3>
      {children}
    </Stack>
  );
}

function WalletCheckRow({ label, ok = true }: { label: string; ok?: boolean }) {
  return (
    <li className={ok ? styles.check : styles.warning}>
      {ok ? <Check size={16} aria-hidden /> : <ShieldAlert size={16} aria-hidden />}
      {label}
    </li>
  );
}

function WalletDetailLine({ name, value }: { name: string; value: ReactNode }) {
  return (
    <div>
      <dt>{name}</dt>
      <dd>{value}</dd>
    </div>
  );
}

function Security({ sealed }: { sealed: boolean }) {
  const t = useTranslate();
  const protection = useProtectionTexts();
  return (
    <Block title={t('Security')}>
      <ul className={styles.lines}>
        <WalletCheckRow label={t('Stored on this computer')} />
        <WalletCheckRow label={t(sealed ? protection.sealed : protection.unsealed)} ok={sealed} />
        <WalletCheckRow label={t('Never sent to the AI, the server, or any log')} />
      </ul>
    </Block>
  );
}

function AuthorizedUse({ item, kind }: ItemProps) {
  const t = useTranslate();
  const sites = item.allowedOrigins;
  const yesOrNo = (answer: boolean) => (answer ? t('Yes') : t('No'));
  return (
    <Block title={t('Authorized use')}>
      <dl className={styles.lines}>
        <WalletDetailLine name={t('What it is for')} value={t(kind.useLabel)} />
        <WalletDetailLine name={t('Sites')} value={sites.length || t('None')} />
        <WalletDetailLine name={t('Ask every time')} value={yesOrNo(item.requiresUserAuth)} />
        <WalletDetailLine name={t('Default')} value={yesOrNo(item.isDefault)} />
      </dl>
      {sites.length > 0 && (
        <>
          <Row>
            {sites.map((site) => (
              <Badge key={site}>{site}</Badge>
            ))}
          </Row>
          <Muted>
            {t(
              'Dorvane cannot use this anywhere else. A site cannot ask for it, and the agent cannot read it to pass it on.',
            )}
          </Muted>
        </>
      )}
    </Block>
  );
}

function DeleteConfirmation(props: { id: string; label: string; onKeep: () => void; onDeleted: () => void }) {
  const t = useTranslate();
  const remove = useAction(() => dorvane.credentials.delete(props.id).then(props.onDeleted));
  const footer = (
    <>
      <Button onClick={props.onKeep}>{t('Keep it')}</Button>
      <Button variant="danger" busy={remove.busy} onClick={remove.run}>
        {t('Delete')}
      </Button>
    </>
  );
  const title = t('Remove {name}?', { name: props.label });
  return (
    <Modal open className="narrow" showClose={false} title={title} footer={footer} onClose={props.onKeep}>
      <Stack>
        <Notice tone="warning">
          {t('The stored values are erased from this computer, and cannot be brought back.')}
        </Notice>
        {remove.error && <Notice tone="danger">{t(remove.error)}</Notice>}
      </Stack>
    </Modal>
  );
}

interface DetailProps extends ItemProps {
  sealed: boolean;
  onClose: () => void;
  onEdit: () => void;
  onChanged: () => void;
}

export function WalletItemDetail({ item, kind, sealed, onClose, onEdit, onChanged }: DetailProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const [deleting, setDeleting] = useState(false);
  const makeDefault = useAction(() => dorvane.credentials.setDefault(item.id, item.type).then(onChanged));
  const { expiryMonth, expiryYear } = item.displayInfo;
  const footNote = expiryYear ? `${t('Expires')} ${expiryMonth}/${expiryYear}` : t('Not shared');

  function closeDeleted() {
    onClose();
    onChanged();
  }

  const footer = (
    <>
      <Button onClick={onEdit}>{t('Edit')}</Button>
      {kind.canBeDefault && !item.isDefault && (
        <Button busy={makeDefault.busy} onClick={makeDefault.run}>
          {t('Make default')}
        </Button>
      )}
      <Button variant="danger" onClick={() => setDeleting(true)}>
        {t('Delete')}
      </Button>
    </>
  );
  return (
    <>
      <Modal open className="wide" title={item.label} footer={footer} onClose={onClose}>
        <Stack gap={5} tabIndex={0}>
          <Muted>{[t(kind.useLabel), item.isDefault && t('Default')].filter(Boolean).join(' · ')}</Muted>
          {makeDefault.error && <Notice tone="danger">{t(makeDefault.error)}</Notice>}
          <div className={styles.detailCard}>
            <CardFace item={item} kind={kind} value={maskedValueOf(item, '····')} footNote={footNote} />
          </div>
          <Security sealed={sealed} />
          <AuthorizedUse item={item} kind={kind} />
          <Block title={t('Activity')}>
            <dl className={styles.lines}>
              <WalletDetailLine name={t('Times used')} value={item.useCount} />
              <WalletDetailLine
                name={t('Last used')}
                value={shortDateTime(item.lastUsedAt, code) || t('Never')}
              />
            </dl>
            <ActivityLog id={item.id} />
          </Block>
        </Stack>
      </Modal>
      {deleting && (
        <DeleteConfirmation
          id={item.id}
          label={item.label}
          onKeep={() => setDeleting(false)}
          onDeleted={closeDeleted}
        />
      )}
    </>
  );
}
