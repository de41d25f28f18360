// Spacing without a style sheet: a column, a row and a grid, with gaps from the space scale.
import type { ComponentProps, CSSProperties } from 'react';
import { classNames } from '../styles/class-names.ts';
import styles from './stack.module.css';

interface SpacedProps extends ComponentProps<'div'> {
  /** Steps of 4 px. */
  gap?: 1 | 2 | 3 | 4 | 5 | 6 | 8;
  align?: CSSProperties['alignItems'];
  justify?: CSSProperties['justifyContent'];
}

function Spaced({ gap, align, justify, style, ...rest }: SpacedProps) {
  const spacing = { gap: `var(--space-${gap})`, alignItems: align, justifyContent: justify };
  return <div style={{ ...spacing, ...style }} {...rest} />;
}

export function Stack({ gap = 3, className, ...rest }: SpacedProps) {
  return <Spaced gap={gap} className={classNames(styles.stack, className)} {...rest} />;
}

/** Wraps when it runs out of room. */
export function Row({ gap = 2, className, ...rest }: SpacedProps) {
  return <Spaced gap={gap} className={classNames(styles.row, className)} {...rest} />;
}

/** As many equal columns of at least `min` pixels as fit. */
export function Grid({ gap = 3, min = 220, className, style, ...rest }: SpacedProps & { min?: number }) {
  const columns = { '--column': `${min}px`, ...style };
  return <Spaced gap={gap} className={classNames(styles.grid, className)} style={columns} {...rest} />;
}
