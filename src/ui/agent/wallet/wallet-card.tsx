// An item drawn as a card: a tile on the page, and the head of its detail.
import type { ReactNode } from 'react';
import type { CredentialMetadata } from '../../../shared/credentials/records.ts';
import { Badge } from '../../kit/controls/chips.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import type { WalletType } from './kinds.ts';
import { cardBrandLabel, isPaymentItem, walletItemSubtitle } from './labels.ts';
import styles from './wallet.module.css';

export interface ItemProps {
  item: CredentialMetadata;
  kind: WalletType;
}

export function CardFace({
  item,
  kind,
  value,
  footNote,
}: ItemProps & { value: string; footNote: ReactNode }) {
  const t = useTranslate();
  return (
    <span className={styles.face} data-surface={isPaymentItem(item) ? 'dark' : undefined}>
      <span className={styles.top}>
        <span className={styles.names}>
          {isPaymentItem(item) && (
            <span className={styles.brand}>{t(cardBrandLabel(item.displayInfo.brand))}</span>
          )}
          <Words className={styles.label} text={item.label} />
          <span className={styles.use}>
            <kind.icon size={13} aria-hidden />
            {t(kind.useLabel)}
          </span>
        </span>
        {item.isDefault && <Badge tone="success">{t('Default')}</Badge>}
      </span>
      <bdi className={styles.value} dir="ltr">
        {value}
      </bdi>
      <span className={styles.foot}>
        <bdi>{item.allowedOrigins[0] ?? t('Any site')}</bdi>
        <span>{footNote}</span>
      </span>
    </span>
  );
}

const TILE_DELAY_MS = 55;
const LAST_DELAYED_TILE = 8;

export function WalletCard({ item, kind, index, onOpen }: ItemProps & { index: number; onOpen: () => void }) {
  const t = useTranslate();
  return (
    <button
      type="button"
      className={styles.tile}
      style={{ animationDelay: `${TILE_DELAY_MS * Math.min(index, LAST_DELAYED_TILE)}ms` }}
      aria-label={t('{name} — {what}. Open.', { name: item.label, what: t(kind.useLabel) })}
      onClick={onOpen}
    >
      <CardFace item={item} kind={kind} value={t(walletItemSubtitle(item))} footNote={t('Not shared')} />
    </button>
  );
}
