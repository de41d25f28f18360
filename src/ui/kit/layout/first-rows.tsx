// Draws a long list a part at a time, so that thousands of rows never slow typing down.
import { useState, type ReactNode } from 'react';
import { Button } from '../controls/button.tsx';
import { useTranslate } from '../language/language-provider.tsx';

const FIRST_ROWS = 20;
const MORE_ROWS = 100;

export function FirstRows<Item>({
  items,
  children,
}: {
  items: readonly Item[];
  children: (shown: Item[]) => ReactNode;
}) {
  const t = useTranslate();
  const [limit, setLimit] = useState(FIRST_ROWS);
  return (
    <>
      {children(items.slice(0, limit))}
      {items.length > limit && (
        <Button variant="ghost" size="sm" onClick={() => setLimit(limit + MORE_ROWS)}>
          {t('Show more ({n} left)', { n: items.length - limit })}
        </Button>
      )}
    </>
  );
}
