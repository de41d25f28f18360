// One card of the page: a service, how it stands, and what can be done about it.
import { Info, Plus } from 'lucide-react';
import type { ReactNode } from 'react';
import type { IntegrationCard } from '../../../shared/connections/cards.ts';
import { CheckMark } from '../../kit/brand/brand-marks.tsx';
import { hasPngServiceMark, ServiceMark } from '../../kit/brand/service-mark.tsx';
import { Button } from '../../kit/controls/button.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { Words } from '../../kit/language/words.tsx';
import { Card } from '../../kit/layout/card.tsx';
import styles from './integrations.module.css';

export function MarkTile({ id, muted }: { id: string; muted?: boolean }) {
  const size = hasPngServiceMark(id) ? 24 : id === 'slack' || id === 'notion' ? 16 : 20;
  return (
    <span className={styles.tile} data-muted={muted && !hasPngServiceMark(id)}>
      <ServiceMark id={id} size={size} />
    </span>
  );
}

export function CardGrid({ children }: { children: ReactNode }) {
  return <div className={styles.grid}>{children}</div>;
}

/** The frame that every card of the page shares. */
export function ConnectionCard(props: {
  mark: ReactNode;
  label: string;
  status: ReactNode;
  detail?: string;
  children?: ReactNode;
}) {
  const { mark, label, status, detail, children } = props;
  return (
    <Card className={styles.card}>
      <div className={styles.cardHead}>
        {mark}
        <div className={styles.cardTexts}>
          <strong>{label}</strong>
          <span className={styles.status}>{status}</span>
        </div>
        {detail && (
          <span role="img" className={styles.info} title={detail} aria-label={detail}>
            <Info size={15} aria-hidden />
          </span>
        )}
      </div>
      {children}
    </Card>
  );
}

/** The status of what is connected, by the account that it is connected with. */
export function ConnectedStatus({ account }: { account?: string | null }) {
  const t = useTranslate();
  return (
    <span className={styles.connected}>
      <CheckMark size={11} />
      <Words text={account ?? t('Connected')} />
    </span>
  );
}

export function ServiceCard({ card, children }: { card: IntegrationCard; children?: ReactNode }) {
  const t = useTranslate();
  const { id, label, state, account, detail, toSet } = card;
  const status =
    state === 'connected' ? (
      <ConnectedStatus account={account} />
    ) : state === 'available' ? (
      t('Not connected')
    ) : (
      t('Not set up yet')
    );
  return (
    <ConnectionCard
      mark={<MarkTile id={id} muted={state === 'unavailable'} />}
      label={label}
      status={status}
      detail={toSet ? undefined : t(detail)}
    >
      {children && <div className={styles.actions}>{children}</div>}
    </ConnectionCard>
  );
}

export function PlusConnect(props: { name: string; disabled: boolean; onClick: () => void }) {
  const t = useTranslate();
  const { name, ...button } = props;
  return (
    <Button size="sm" icon={Plus} aria-label={t('Connect {name}', { name })} {...button}>
      {t('Connect')}
    </Button>
  );
}
