// Adding an item: first its kind, then its name, its one website and its values.
import { Eye, EyeOff, Lock } from 'lucide-react';
import { useState } from 'react';
import type { CredentialInput } from '../../../shared/credentials/records.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { Checkbox } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { IconTile } from '../../kit/layout/card.tsx';
import { Modal } from '../../kit/layout/modal.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { showWhole } from '../../kit/layout/show-whole.ts';
import { Grid, Row, Stack } from '../../kit/layout/stack.tsx';
import { Notice } from '../../kit/status/states.tsx';
import { type WalletType, walletTypes } from './kinds.ts';
import { useProtectionTexts } from './protection-texts.ts';
import { WalletField } from './wallet-field.tsx';
import styles from './wallet.module.css';

/** Kept while the user goes back for another kind; only the chosen kind's values are sent. */
interface Draft {
  name: string;
  website: string;
  values: Record<string, string>;
  askEveryTime: boolean;
  isDefault: boolean;
}

const EMPTY_DRAFT: Draft = { name: '', website: '', values: {}, askEveryTime: false, isDefault: false };
const KIND_DELAY_MS = 45;

/** Null while the draft lacks a name, a website or any value. */
function inputOf(kind: WalletType, draft: Draft): CredentialInput | null {
  const label = draft.name.trim();
  const origin = draft.website.trim();
  const filled = kind.fields
    .map(({ field }) => [field, draft.values[field]?.trim() ?? ''] as const)
    .filter(([, value]) => value);
  if (!label || !origin || filled.length === 0) return null;
  return {
    type: kind.type,
    label,
    origin,
    fields: Object.fromEntries(filled),
    fieldPermissions: filled.map(([field]) => ({
      field,
      originPattern: origin,
      allowedActions: kind.actions,
    })),
    requiresUserAuth: draft.askEveryTime,
    isDefault: kind.canBeDefault && draft.isDefault,
  };
}

function KindChoice({ onChoose }: { onChoose: (kind: WalletType) => void }) {
  const t = useTranslate();
  return (
    <Stack gap={4}>
      <Muted>{t('What would you like to keep?')}</Muted>
      <Grid min={240}>
        {walletTypes.map((kind, index) => (
          <button
            key={kind.type}
            type="button"
            className={styles.kind}
            style={{ animationDelay: `${index * KIND_DELAY_MS}ms` }}
            onClick={() => onChoose(kind)}
          >
            <IconTile icon={kind.icon} />
            <span className={styles.label}>{t(kind.name)}</span>
            <span className={styles.use}>{t(kind.description)}</span>
          </button>
        ))}
      </Grid>
    </Stack>
  );
}

interface DraftFieldsProps {
  kind: WalletType;
  draft: Draft;
  onChange: (change: Partial<Draft>) => void;
  error: Sayable | undefined;
}

function DraftFields({ kind, draft, onChange, error }: DraftFieldsProps) {
  const t = useTranslate();
  const { howKept } = useProtectionTexts();
  const [revealed, setRevealed] = useState(false);
  return (
    <Stack gap={4}>
      <Muted>{t('Saved on this computer, encrypted, and never sent to the AI.')}</Muted>
      <WalletField
        autoFocus
        label={t('Name')}
        placeholder={t('e.g. Airbnb personal')}
        hint={t('What you will call it. Dorvane shows you this name, never the values.')}
        value={draft.name}
        onChange={(name) => onChange({ name })}
      />
      <WalletField
        label={t('Website')}
        placeholder="airbnb.com"
        hint={t('The site that this is for. It is good for that site and its subdomains alone.')}
        value={draft.website}
        onChange={(website) => onChange({ website })}
      />
      {kind.fields.map(({ field, label, secret, digits, placeholder, autofill, hint }) => (
        <WalletField
          key={field}
          label={t(label)}
          secret={secret}
          revealed={revealed}
          inputMode={digits ? 'numeric' : undefined}
          autoComplete={autofill}
          placeholder={placeholder && t(placeholder)}
          hint={hint && t(hint)}
          value={draft.values[field] ?? ''}
          onChange={(value) => onChange({ values: { ...draft.values, [field]: value } })}
        />
      ))}
      <Row>
        <Button
          size="sm"
          icon={revealed ? EyeOff : Eye}
          aria-pressed={revealed}
          onClick={() => setRevealed(!revealed)}
        >
          {revealed ? t('Hide what you typed') : t('Show what you typed')}
        </Button>
      </Row>
      <Stack gap={1}>
        <Checkbox checked={draft.askEveryTime} onChange={(askEveryTime) => onChange({ askEveryTime })}>
          {t('Ask me before every use')}
        </Checkbox>
        <Muted>{t('Recommended for anything tied to a payment method or an account you care about.')}</Muted>
      </Stack>
      {kind.canBeDefault && (
        <Stack gap={1}>
          <Checkbox checked={draft.isDefault} onChange={(isDefault) => onChange({ isDefault })}>
            {t('Make this my default')}
          </Checkbox>
          <Muted>{t('The one you use most of its kind.')}</Muted>
        </Stack>
      )}
      {error && (
        <div ref={showWhole}>
          <Notice tone="danger">{t(error)}</Notice>
        </div>
      )}
      <Notice icon={Lock}>{t(howKept)}</Notice>
    </Stack>
  );
}

export function WalletAddForm({ onClose, onCreated }: { onClose: () => void; onCreated: () => void }) {
  const t = useTranslate();
  const [kind, setKind] = useState<WalletType>();
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const save = useAction(async (input: CredentialInput) => {
    const answer = await dorvane.credentials.create(input);
    return 'ok' in answer ? answer : onCreated();
  });
  const input = kind && inputOf(kind, draft);

  function goBack() {
    save.clearError();
    setKind(undefined);
  }

  const footer = kind && (
    <>
      <Button disabled={save.busy} onClick={goBack}>
        {t('Back')}
      </Button>
      <Button variant="primary" disabled={!input} busy={save.busy} onClick={() => input && save.run(input)}>
        {save.busy ? t('Saving…') : t('Save securely')}
      </Button>
    </>
  );
  const title = kind ? t('New {type}', { type: t(kind.name) }) : t('Add to wallet');
  return (
    <Modal open className="wide" title={title} footer={footer} onClose={onClose}>
      {kind ? (
        <DraftFields
          kind={kind}
          draft={draft}
          error={save.error}
          onChange={(change) => setDraft({ ...draft, ...change })}
        />
      ) : (
        <KindChoice onChoose={setKind} />
      )}
    </Modal>
  );
}
