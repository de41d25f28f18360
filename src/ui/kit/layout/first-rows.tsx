// Draws a long list a part at a time, so that thousands of rows never slow typing down.
import { useState, type ReactNode } from 'react';
import { Button } from '../controls/button.tsx';
import { useTranslate } from '../language/language-provider.tsx';

const FIRST_ROWS = 20;
const MORE_ROWS = 100;

interface FirstRowsProps<Item> {
  items: readonly Item[];
  /** The index of a row that has to be among them. */
  reach?: number;
  children: (shown: Item[]) => ReactNode;
}

export function FirstRows<Item>({ items, reach = -1, children }: FirstRowsProps<Item>) {
  const t = useTranslate();
  const [asked, setAsked] = useState(FIRST_ROWS);
  const limit = Math.max(asked, reach + 1);
  return (
    <>
      {children(items.slice(0, limit))}
      {items.length > limit && (
        <Button variant="ghost" size="sm" onClick={() => setAsked(limit + MORE_ROWS)}>
          {t('Show more ({n} left)', { n: items.length - limit })}
        </Button>
      )}
    </>
  );
}
