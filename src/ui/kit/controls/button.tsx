// Buttons, and links that look like them. Texts are given already translated.
import type { LucideIcon } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { Spinner } from '../status/progress.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './button.module.css';

interface ButtonLook {
  /** One "primary" to a view; "accent" is for starting to listen; "danger" for what cannot be undone. */
  variant?: 'primary' | 'secondary' | 'ghost' | 'accent' | 'danger';
  size?: 'sm' | 'md' | 'lg';
  icon?: LucideIcon;
  /** As wide as its container. */
  block?: boolean;
}

const ICON_SIZES = { sm: 14, md: 16, lg: 18 };

function lookClasses({ variant = 'secondary', size = 'md', block }: ButtonLook, className?: string): string {
  return classNames(styles.button, styles[variant], styles[size], block && styles.block, className);
}

interface ButtonProps extends ButtonLook, ComponentProps<'button'> {
  /** Shows a spinner and takes no presses. */
  busy?: boolean;
}

export function Button(props: ButtonProps) {
  const { variant, size = 'md', icon: Icon, block, busy, disabled, className, children, ...rest } = props;
  return (
    <button
      type="button"
      className={lookClasses({ variant, size, block }, className)}
      disabled={disabled || busy}
      aria-busy={busy || undefined}
      {...rest}
    >
      {busy ? <Spinner size={ICON_SIZES[size]} /> : Icon && <Icon size={ICON_SIZES[size]} aria-hidden />}
      {children}
    </button>
  );
}

export function LinkButton(props: ButtonLook & ComponentProps<'a'>) {
  const { variant, size = 'md', icon: Icon, block, className, children, ...rest } = props;
  return (
    <a className={lookClasses({ variant, size, block }, className)} {...rest}>
      {Icon && <Icon size={ICON_SIZES[size]} aria-hidden />}
      {children}
    </a>
  );
}

/** A link that opens in the system's browser. */
export function ExternalLink({ children, ...rest }: ComponentProps<'a'>) {
  return (
    <a target="_blank" rel="noreferrer" {...rest}>
      {children}
    </a>
  );
}

interface IconButtonProps extends ComponentProps<'button'> {
  /** The tooltip and the accessible name. */
  label: string;
  /** Without the border, for close buttons and dense rows. */
  quiet?: boolean;
  children: ReactNode;
}

export function IconButton({ label, quiet, className, ...rest }: IconButtonProps) {
  const classes = classNames(styles.iconButton, quiet && styles.quiet, className);
  return <button type="button" className={classes} title={label} aria-label={label} {...rest} />;
}
