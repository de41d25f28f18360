// Small rounded labels: a badge tells a state, a chip can be pressed or removed.
import { X } from 'lucide-react';
import type { ComponentProps } from 'react';
import { Words } from '../language/words.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './chips.module.css';

export type Tone = 'neutral' | 'accent' | 'success' | 'warning' | 'danger';

interface BadgeProps extends ComponentProps<'span'> {
  tone?: Tone;
  /** A leading dot; "live" makes it pulse. */
  dot?: boolean | 'live';
}

export function Badge({ tone = 'neutral', dot, className, children, ...rest }: BadgeProps) {
  return (
    <span className={classNames(styles.badge, className)} data-tone={tone} {...rest}>
      {dot && <span className={classNames(styles.dot, dot === 'live' && styles.live)} />}
      {children}
    </span>
  );
}

/** A filter or a suggestion. Give `selected` when it is one that stays pressed. */
export function Chip({ selected, className, ...rest }: ComponentProps<'button'> & { selected?: boolean }) {
  return (
    <button type="button" className={classNames(styles.chip, className)} aria-pressed={selected} {...rest} />
  );
}

interface RemovableChipProps {
  /** Shown under the pointer. */
  title?: string;
  removeLabel: string;
  onRemove: () => void;
  /** The user's words, or the name of a file. */
  children: string;
}

export function RemovableChip(props: RemovableChipProps) {
  return (
    <span className={classNames(styles.chip, styles.removable)}>
      <Words title={props.title} text={props.children} />
      <button type="button" title={props.removeLabel} aria-label={props.removeLabel} onClick={props.onRemove}>
        <X size={13} aria-hidden />
      </button>
    </span>
  );
}
