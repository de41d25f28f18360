// Cards and what goes on them: lists, icon tiles and figures.
import type { LucideIcon } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import type { Tone } from '../controls/chips.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './card.module.css';

interface CardProps extends ComponentProps<'div'> {
  /** "dark" is the one card of a page that should draw the eye; "floating" lies over the page. */
  variant?: 'plain' | 'soft' | 'dark' | 'floating';
  /** No padding, for rows that run from edge to edge. */
  flush?: boolean;
}

export function Card({ variant = 'plain', flush, className, ...rest }: CardProps) {
  const classes = classNames(styles.card, styles[variant], flush && styles.flush, className);
  return <div className={classes} data-surface={variant === 'dark' ? 'dark' : undefined} {...rest} />;
}

/** A card of `ListItem` rows. */
export function List({ className, ...rest }: ComponentProps<'ul'>) {
  return <ul className={classNames(styles.list, styles.card, styles.flush, className)} {...rest} />;
}

interface ListItemProps {
  title: ReactNode;
  description?: ReactNode;
  /** An `IconTile`, a service mark or the like. */
  leading?: ReactNode;
  /** Badges, times and buttons at the end of the row. */
  actions?: ReactNode;
  /** Makes the row a button. Its `actions` stay buttons of their own. */
  onClick?: () => void;
  selected?: boolean;
  /** Shown under the row: details, an editor. */
  children?: ReactNode;
}

export function ListItem({
  title,
  description,
  leading,
  actions,
  onClick,
  selected,
  children,
}: ListItemProps) {
  const content = (
    <>
      {leading}
      <span className={styles.itemTexts}>
        <span className={styles.itemTitle}>{title}</span>
        {description && <span className={styles.itemDescription}>{description}</span>}
      </span>
    </>
  );
  return (
    <li className={classNames(styles.item, selected && styles.selected)}>
      <div className={styles.itemRow}>
        {onClick ? (
          <button type="button" className={styles.itemMain} aria-current={selected} onClick={onClick}>
            {content}
          </button>
        ) : (
          <div className={styles.itemMain}>{content}</div>
        )}
        {actions && <div className={styles.itemActions}>{actions}</div>}
      </div>
      {children && <div className={styles.itemDetails}>{children}</div>}
    </li>
  );
}

export function IconTile(props: { icon: LucideIcon; tone?: Tone; size?: number }) {
  const { icon: Icon, tone = 'neutral', size = 36 } = props;
  return (
    <span className={styles.iconTile} data-tone={tone} style={{ inlineSize: size, blockSize: size }}>
      <Icon size={Math.round(size / 2)} strokeWidth={1.8} aria-hidden />
    </span>
  );
}

export function StatTile({ value, label }: { value: ReactNode; label: ReactNode }) {
  return (
    <Card className={styles.stat}>
      <strong>{value}</strong>
      <span>{label}</span>
    </Card>
  );
}
