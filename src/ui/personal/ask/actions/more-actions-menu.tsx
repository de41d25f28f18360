// The menu with the actions that fit an answer less.
import { Ellipsis } from 'lucide-react';
import { type KeyboardEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { useDismiss } from '../../../kit/controls/use-dismiss.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import styles from './actions.module.css';

/** With less room above, the menu opens downward. */
const ROOM_ABOVE = 300;

/** The part of the page that scrolls, which would cut the menu off. */
export const THREAD_ATTRIBUTE = { 'data-ask-thread': '' };

function opensUpward(toggle: HTMLElement | null): boolean {
  const thread = toggle?.closest('[data-ask-thread]');
  if (!toggle || !thread) return true;
  return toggle.getBoundingClientRect().top - thread.getBoundingClientRect().top > ROOM_ABOVE;
}

interface MoreActionsMenuProps {
  disabled: boolean;
  children: (close: () => void) => ReactNode;
}

export function MoreActionsMenu({ disabled, children }: MoreActionsMenuProps) {
  const t = useTranslate();
  const toggle = useRef<HTMLButtonElement>(null);
  const menu = useRef<HTMLDivElement>(null);
  const [opened, setOpened] = useState<'up' | 'down' | null>(null);
  const close = () => setOpened(null);

  const items = () => [...(menu.current?.querySelectorAll<HTMLElement>('button:enabled') ?? [])];
  useEffect(() => {
    if (opened) menu.current?.querySelector<HTMLElement>('button:enabled')?.focus();
  }, [opened]);
  useDismiss(opened !== null, [toggle, menu], (by) => {
    close();
    if (by === 'escape') toggle.current?.focus();
  });

  function onKeyDown(event: KeyboardEvent): void {
    if (event.key === 'Tab') close();
    const step = event.key === 'ArrowDown' ? 1 : event.key === 'ArrowUp' ? -1 : 0;
    if (!step) return;
    event.preventDefault();
    const all = items();
    const at = all.findIndex((item) => item === document.activeElement);
    all.at((at + step) % all.length)?.focus();
  }

  return (
    <div className={styles.menuAnchor}>
      <Button
        ref={toggle}
        size="sm"
        variant="ghost"
        icon={Ellipsis}
        aria-label={t('More actions')}
        title={t('More actions')}
        aria-haspopup="menu"
        aria-expanded={opened !== null}
        disabled={disabled}
        onClick={() => setOpened(opened ? null : opensUpward(toggle.current) ? 'up' : 'down')}
      />
      {opened && (
        <div ref={menu} role="menu" className={styles.menu} data-opens={opened} onKeyDown={onKeyDown}>
          {children(close)}
        </div>
      )}
    </div>
  );
}
