// The skeleton of a main-window page: its column, its heading and its sections.
import type { ComponentProps, ReactNode } from 'react';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './page.module.css';

interface PageProps extends ComponentProps<'div'> {
  /** "fill" takes the whole page area without padding, for a page that scrolls its own panels. */
  width?: 'narrow' | 'normal' | 'wide' | 'fill';
}

export function Page({ width = 'normal', className, ...rest }: PageProps) {
  return <div className={classNames(styles.page, styles[width], className)} {...rest} />;
}

/** Looks `title` and `lede` up itself, so give them in English. A lede that is put together comes translated. */
export function PageHeader({ title, lede, actions }: { title: string; lede?: string; actions?: ReactNode }) {
  const t = useTranslate();
  return (
    <header className={styles.header}>
      <div className={styles.titles}>
        <h1>{t(title)}</h1>
        {lede && <p>{t(lede)}</p>}
      </div>
      {actions && <div className={styles.actions}>{actions}</div>}
    </header>
  );
}

interface SectionProps extends Omit<ComponentProps<'section'>, 'title'> {
  title: ReactNode;
  description?: ReactNode;
  actions?: ReactNode;
}

export function Section({ title, description, actions, className, children, ...rest }: SectionProps) {
  return (
    <section className={classNames(styles.section, className)} {...rest}>
      <div className={styles.header}>
        <div className={styles.sectionTitles}>
          <h2>{title}</h2>
          {description && <p>{description}</p>}
        </div>
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
      {children}
    </section>
  );
}

/** A small capitalised label above a group. */
export function Eyebrow({ className, ...rest }: ComponentProps<'p'>) {
  return <p className={classNames(styles.eyebrow, className)} {...rest} />;
}

/** A paragraph of secondary text. */
export function Muted({ className, ...rest }: ComponentProps<'p'>) {
  return <p className={classNames(styles.muted, className)} {...rest} />;
}
