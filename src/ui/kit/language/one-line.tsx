// What somebody wrote or said on a single line, cut at its end where there is no room for all of it.
import type { ComponentProps, ElementType } from 'react';
import { aroundOtherDirection, wordsDirection } from '../../../shared/language/direction.ts';
import { classNames } from '../styles/class-names.ts';
import styles from './one-line.module.css';
import { ReadableNumbers } from './readable-numbers.tsx';

type OneLineProps<Holder extends ElementType> = Omit<ComponentProps<Holder>, 'as' | 'children' | 'dir'> & {
  text: string;
  /** The element that holds it, such as "b". */
  as?: Holder;
  /** For a sentence of the program's with somebody's words in it. */
  dir?: 'ltr' | 'rtl';
};

/** So much more than the one before it gives way that nothing is cut from that while anything is left of this. */
const GIVES_WAY = 1e6;
/** A browser can tell no more apart. */
const MOST_STEPS = 6;

/**
 * A browser cuts a line at its edge. There stands the beginning of an English name that an Arabic line ends in, so each
 * stretch in the other direction is cut by itself.
 */
export function OneLine<Holder extends ElementType = 'span'>({
  text,
  as,
  className,
  dir,
  ...rest
}: OneLineProps<Holder>) {
  const Element: ElementType = as ?? 'span';
  const line = text.trim().replaceAll(/\s+/g, ' ');
  const direction = dir ?? wordsDirection(line);
  const stretches = aroundOtherDirection(line, direction);
  const isMixed = stretches.length > 1;
  const opposite = direction === 'rtl' ? 'ltr' : 'rtl';
  return (
    <Element
      {...rest}
      dir={direction}
      className={classNames(styles.line, isMixed && styles.mixed, className)}
    >
      {isMixed ? (
        stretches.map((stretch, index) => (
          <bdi
            key={index}
            dir={index % 2 === 0 ? direction : opposite}
            style={{ flexShrink: GIVES_WAY ** Math.min(index, MOST_STEPS) }}
          >
            <ReadableNumbers text={stretch} />
          </bdi>
        ))
      ) : (
        <ReadableNumbers text={line} />
      )}
    </Element>
  );
}
