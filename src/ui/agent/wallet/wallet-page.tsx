// The Wallet: logins, cards, keys and documents that the agent may use. The page only ever gets their masked views.
import { Plus, Wallet } from 'lucide-react';
import { useState } from 'react';
import { ipcErrorText } from '../../../shared/bridge/ipc-error-text.ts';
import type { CredentialMetadata, VaultIssue } from '../../../shared/credentials/records.ts';
import { walletContentState } from '../../../shared/credentials/wallet-state.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Badge } from '../../kit/controls/chips.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { type BridgeData, useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { useConfirmation } from '../../kit/layout/confirmation.tsx';
import { Page, PageHeader, Section } from '../../kit/layout/page.tsx';
import { Grid, Row } from '../../kit/layout/stack.tsx';
import { EmptyState, LoadingState, Notice } from '../../kit/status/states.tsx';
import { WalletAddForm } from './add-form.tsx';
import { WalletEditForm } from './edit-form.tsx';
import { WalletItemDetail } from './item-detail.tsx';
import { walletTypes } from './kinds.ts';
import { FILE_ISSUES } from './labels.ts';
import { useProtectionTexts } from './protection-texts.ts';
import { WalletCard } from './wallet-card.tsx';

const NOT_LOADED = phrase('Wallet IPC is unavailable. Restart Dorvane and try again.');
const NOT_RESET = phrase('Wallet reset failed. Check the wallet folder permissions and try again.');

type Dialog = { form: 'add' } | { form: 'detail' | 'edit'; id: string };
type WalletData = Awaited<ReturnType<typeof readWallet>>;

function failingWith(fallback: string) {
  return (error: unknown): never => {
    throw new Error(ipcErrorText(error, fallback));
  };
}

async function readWallet() {
  const { list, sealed, diagnostics } = dorvane.credentials;
  const [items, canSeal, { issue }] = await Promise.all([list(), sealed(), diagnostics()]).catch(
    failingWith(NOT_LOADED),
  );
  return { items, canSeal, issue };
}

function HealthNotices({ wallet }: { wallet: BridgeData<WalletData> }) {
  const t = useTranslate();
  const { ask, confirmation } = useConfirmation();
  const reset = useAction(async () => {
    await dorvane.credentials.reset().catch(failingWith(NOT_RESET));
    wallet.reload();
  });
  const error = reset.error ?? wallet.error;
  const protection = useProtectionTexts();
  const issues: Record<VaultIssue, { text: string; offersReset?: boolean }> = {
    ...FILE_ISSUES,
    ...protection.issues,
  };
  const issue = wallet.data?.issue && issues[wallet.data.issue];
  const resetButton = (
    <Button
      size="sm"
      variant="danger"
      onClick={() =>
        ask(
          t(
            'Reset the wallet on this computer? This permanently deletes every saved login, payment method, secret key, and identity from this device.',
          ),
          t('Reset wallet'),
          reset.run,
        )
      }
    >
      {t('Reset wallet')}
    </Button>
  );

  function tryAgain() {
    reset.clearError();
    wallet.reload();
  }

  const errorButtons = (
    <Row>
      <Button size="sm" onClick={tryAgain}>
        {t('Try again')}
      </Button>
      {resetButton}
    </Row>
  );
  return (
    <>
      {wallet.data?.canSeal === false && <Notice tone="warning">{t(protection.cannotSave)}</Notice>}
      {error && (
        <Notice tone="danger" action={errorButtons}>
          {t(error)}
        </Notice>
      )}
      {issue && (
        <Notice tone="warning" action={issue.offersReset && resetButton}>
          {t(issue.text)}
        </Notice>
      )}
      {confirmation}
    </>
  );
}

function WalletSections({ items, onOpen }: { items: CredentialMetadata[]; onOpen: (id: string) => void }) {
  const t = useTranslate();
  return walletTypes
    .map((kind) => ({ kind, held: items.filter(({ type }) => type === kind.type) }))
    .filter(({ held }) => held.length > 0)
    .map(({ kind, held }) => (
      <Section
        key={kind.type}
        title={t(kind.section.title)}
        description={t(kind.section.note)}
        actions={<Badge>{held.length}</Badge>}
      >
        <Grid min={260}>
          {held.map((item, index) => (
            <WalletCard key={item.id} item={item} kind={kind} index={index} onOpen={() => onOpen(item.id)} />
          ))}
        </Grid>
      </Section>
    ));
}

export function WalletPage() {
  const t = useTranslate();
  const wallet = useBridgeData(readWallet, { reloadOn: dorvane.taskState.onEvent });
  const [dialog, setDialog] = useState<Dialog>();
  const { items, canSeal = true } = wallet.data ?? {};
  const state = walletContentState(items, wallet.error);
  const item = dialog && 'id' in dialog ? items?.find(({ id }) => id === dialog.id) : undefined;
  const kind = walletTypes.find(({ type }) => type === item?.type);
  const close = () => setDialog(undefined);

  function closeSaved() {
    close();
    wallet.reload();
  }

  const addButton = (variant: 'primary' | 'secondary') => (
    <Button variant={variant} icon={Plus} onClick={() => setDialog({ form: 'add' })}>
      {t('Add to wallet')}
    </Button>
  );
  return (
    <Page>
      <PageHeader
        title="Wallet"
        lede="Your logins, cards and keys, encrypted on this computer."
        actions={addButton('primary')}
      />
      <Notice>
        {t(
          "The wallet only keeps what you add: the agent doesn't pay or sign in with it. It signs in with the logins saved in Settings → Agent.",
        )}
      </Notice>
      <HealthNotices wallet={wallet} />
      {state === 'loading' && <LoadingState label={t('Opening the wallet…')} />}
      {state === 'empty' && (
        <EmptyState
          icon={Wallet}
          title={t('Your wallet is empty')}
          description={t(
            'Add a login, a card or a secret key. It stays encrypted on this computer and never reaches the AI.',
          )}
          action={addButton('secondary')}
        />
      )}
      {items && <WalletSections items={items} onOpen={(id) => setDialog({ form: 'detail', id })} />}
      {dialog?.form === 'add' && <WalletAddForm onClose={close} onCreated={closeSaved} />}
      {dialog?.form === 'edit' && item && <WalletEditForm item={item} onClose={close} onSaved={closeSaved} />}
      {dialog?.form === 'detail' && item && kind && (
        <WalletItemDetail
          item={item}
          kind={kind}
          sealed={canSeal}
          onClose={close}
          onEdit={() => setDialog({ form: 'edit', id: item.id })}
          onChanged={wallet.reload}
        />
      )}
    </Page>
  );
}
