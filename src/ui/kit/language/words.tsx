// What somebody wrote or said: the user, the model, a file or another program.
import type { ComponentProps, ElementType, ReactNode } from 'react';
import { ownDirection, wordsDirection } from '../../../shared/language/direction.ts';
import { ReadableNumbers } from './readable-numbers.tsx';

type WordsProps<Holder extends ElementType> = Omit<ComponentProps<Holder>, 'as' | 'children' | 'dir'> & {
  text: string;
  /** The element or component that holds them, such as "p". Without it they are a part of a line. */
  as?: Holder;
  /** What follows them in the same element. */
  children?: ReactNode;
};

/** Runs the way in which most of it is written, with its numbers in the order in which they are read. */
export function Words<Holder extends ElementType = 'bdi'>({
  text,
  as,
  children,
  ...rest
}: WordsProps<Holder>) {
  const Element: ElementType = as ?? 'bdi';
  const dir = wordsDirection(text);
  return (
    <Element {...rest} dir={dir}>
      <ReadableNumbers text={dir === 'auto' ? ownDirection(text) : text} />
      {children}
    </Element>
  );
}
