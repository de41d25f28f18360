// A row whose deletion can be taken back: the offer to undo it stands in its place for a moment, and then it is deleted.
import { type ReactNode, useEffect, useEffectEvent, useState } from 'react';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { useTranslate } from '../language/language-provider.tsx';
import { Button } from './button.tsx';
import styles from './undoable.module.css';

const OFFERED_MS = 6 * SECOND_MS;

interface UndoableProps {
  /** What the row is called. */
  name: string;
  /** The row comes back when this fails. */
  onDelete: () => Promise<unknown>;
  /** The element that its list wants. */
  as?: 'li' | 'div';
  children: (remove: () => void) => ReactNode;
}

export function Undoable({ name, onDelete, as: Element = 'div', children }: UndoableProps) {
  const t = useTranslate();
  const [isOffered, setOffered] = useState(false);
  const remove = useEffectEvent(() => {
    // It was undone.
    if (!isOffered) return;
    onDelete().catch((error: unknown) => {
      console.warn('[page] could not delete a row:', error);
      setOffered(false);
    });
  });

  useEffect(() => {
    if (!isOffered) return;
    let isOver = false;
    function finish() {
      if (!isOver) remove();
      isOver = true;
    }
    const timer = setTimeout(finish, OFFERED_MS);
    window.addEventListener('pagehide', finish);
    // Whoever leaves the page has not changed their mind.
    return () => {
      clearTimeout(timer);
      window.removeEventListener('pagehide', finish);
      finish();
    };
  }, [isOffered]);

  if (!isOffered) return children(() => setOffered(true));
  return (
    <Element role={Element === 'div' ? 'status' : undefined} className={styles.offer}>
      <span>
        {t('Deleted:')} <bdi>{name}</bdi>
      </span>
      <Button size="sm" autoFocus onClick={() => setOffered(false)}>
        {t('Undo')}
      </Button>
    </Element>
  );
}
