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
  /** How many rows there are, when the others are only read once they are asked for. */
  total?: number;
  /** Told how many are asked for. */
  onMore?: (count: number) => void;
  children: (shown: Item[]) => ReactNode;
}

export function FirstRows<Item>(props: FirstRowsProps<Item>) {
  const { items, reach = -1, total = items.length, onMore, children } = props;
  const t = useTranslate();
  const [asked, setAsked] = useState(FIRST_ROWS);
  const limit = Math.max(asked, reach + 1);
  const left = total - Math.min(limit, items.length);
  function showMore() {
    setAsked(limit + MORE_ROWS);
    onMore?.(limit + MORE_ROWS);
  }
  return (
    <>
      {children(items.slice(0, limit))}
      {left > 0 && (
        <Button variant="ghost" size="sm" onClick={showMore}>
          {t('Show more ({n} left)', { n: left })}
        </Button>
      )}
    </>
  );
}
