// What a page shows when it has nothing, is waiting, or has failed; and notices within a page.
import { CircleAlert, CircleCheck, Info, Sparkles, TriangleAlert, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Button } from '../controls/button.tsx';
import type { Tone } from '../controls/chips.tsx';
import type { BridgeData } from '../data/use-bridge-data.ts';
import { useTranslate } from '../language/language-provider.tsx';
import { IconTile } from '../layout/card.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './states.module.css';

interface EmptyStateProps {
  icon?: LucideIcon;
  tone?: Tone;
  title: ReactNode;
  description?: ReactNode;
  /** The one thing to do next. */
  action?: ReactNode;
  /** Without the outline, inside a card or a dialog. */
  bare?: boolean;
}

export function EmptyState({ icon, tone, title, description, action, bare }: EmptyStateProps) {
  return (
    <div className={classNames(styles.empty, !bare && styles.outlined)}>
      {icon && <IconTile icon={icon} tone={tone} size={48} />}
      <h2>{title}</h2>
      {description && <p>{description}</p>}
      {action && <div className={styles.action}>{action}</div>}
    </div>
  );
}

/** The outline of a list. It fades in late, so that a quick answer shows no flash. */
export function LoadingState({ label, rows = 3 }: { label?: string; rows?: number }) {
  const t = useTranslate();
  return (
    <div role="status" className={styles.loading} aria-busy>
      <p className={label ? styles.loadingLabel : 'visually-hidden'}>{label ?? t('Loading…')}</p>
      {Array.from({ length: rows }, (_, row) => (
        <div key={row} className={styles.bone} />
      ))}
    </div>
  );
}

export function ErrorState(props: { title?: string; message?: ReactNode; onRetry?: () => void }) {
  const t = useTranslate();
  return (
    <div role="alert">
      <EmptyState
        icon={CircleAlert}
        tone="danger"
        title={props.title ?? t("This couldn't be loaded")}
        description={props.message}
        action={props.onRetry && <Button onClick={props.onRetry}>{t('Try again')}</Button>}
      />
    </div>
  );
}

/** The loading state, then the error state or `children` with the data. */
export function Loaded<T>({ from, children }: { from: BridgeData<T>; children: (data: T) => ReactNode }) {
  const t = useTranslate();
  if (from.data !== undefined) return children(from.data);
  if (from.error === undefined) return <LoadingState />;
  return <ErrorState message={t('Nothing was lost. Try again in a moment.')} onRetry={from.reload} />;
}

const NOTICE_ICONS: Record<Tone, LucideIcon> = {
  neutral: Info,
  accent: Sparkles,
  success: CircleCheck,
  warning: TriangleAlert,
  danger: CircleAlert,
};

interface NoticeProps {
  tone?: Tone;
  icon?: LucideIcon;
  title?: ReactNode;
  action?: ReactNode;
  className?: string;
  children?: ReactNode;
}

export function Notice({ tone = 'neutral', icon, title, action, className, children }: NoticeProps) {
  const Icon = icon ?? NOTICE_ICONS[tone];
  const role = tone === 'danger' || tone === 'warning' ? 'alert' : 'status';
  return (
    <div role={role} className={classNames(styles.notice, className)} data-tone={tone}>
      <Icon size={17} aria-hidden />
      <div className={styles.noticeTexts}>
        {title && <strong>{title}</strong>}
        {children && <div>{children}</div>}
      </div>
      {action}
    </div>
  );
}
