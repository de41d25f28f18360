// The one dialog: a card over a dimmed window that holds the keyboard focus and gives it back.
import { X } from 'lucide-react';
import { useEffect, useEffectEvent, useId, useRef, useState, type ReactNode } from 'react';
import { createPortal } from 'react-dom';
import { IconButton } from '../controls/button.tsx';
import { useTranslate } from '../language/language-provider.tsx';
import { classNames } from '../styles/class-names.ts';
import styles from './modal.module.css';

interface ModalProps {
  open: boolean;
  /** Called for every way of closing. The dialog never closes itself. */
  onClose: () => void;
  title?: ReactNode;
  footer?: ReactNode;
  /** A share of the window's height. */
  maxHeight?: number;
  /** "wide" and "narrow" change the card's width. */
  className?: string;
  showClose?: boolean;
  closeOnEscape?: boolean;
  closeOnOverlayClick?: boolean;
  /** The name of a dialog without a title. */
  ariaLabel?: string;
  children: ReactNode;
}

const FOCUSABLE = ':is(button, [href], input, select, textarea, [tabindex]):not(:disabled, [tabindex="-1"])';

function focusableIn(card: HTMLElement | null): HTMLElement[] {
  return [...(card?.querySelectorAll<HTMLElement>(FOCUSABLE) ?? [])].filter((item) => item.checkVisibility());
}

// The ends are found at each press: a form's last button is often disabled, and Tab would slip past it.
function keepFocusInside(event: KeyboardEvent, card: HTMLElement | null): void {
  const items = focusableIn(card);
  if (event.shiftKey) items.reverse();
  // A button that a press disabled, or took away, has lost the focus to the page.
  const isInside = card?.contains(document.activeElement);
  if (isInside && document.activeElement !== items.at(-1)) return;
  event.preventDefault();
  items[0]?.focus();
}

/** Innermost last: only that one answers keys, and the page scrolls again when none is left. */
const openDialogs = new Set<string>();

export function Modal(props: ModalProps) {
  return props.open ? createPortal(<OpenDialog {...props} />, document.body) : null;
}

function OpenDialog(props: ModalProps) {
  const { onClose, title, footer, maxHeight = 0.9 } = props;
  const { showClose = true, closeOnEscape = true, closeOnOverlayClick = true } = props;
  const t = useTranslate();
  const id = useId();
  const card = useRef<HTMLDivElement>(null);
  const pressedInCard = useRef(false);
  const hasFilledForm = useRef(false);
  // Read while drawing, before a field with `autoFocus` can take the focus.
  const [opener] = useState(() => document.activeElement);

  /** A press that misses a button loses nothing that was filled in. */
  function pressedBeside(): void {
    if (closeOnOverlayClick && !pressedInCard.current && !hasFilledForm.current) onClose();
  }

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if ([...openDialogs].at(-1) !== id) return;
    if (event.key === 'Tab') keepFocusInside(event, card.current);
    if (event.key === 'Escape' && closeOnEscape) {
      event.preventDefault();
      onClose();
    }
  });

  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      if (card.current?.contains(document.activeElement)) return;
      focusableIn(card.current)[0]?.focus({ preventScroll: true });
    });
    const listener = (event: KeyboardEvent) => onKeyDown(event);
    document.addEventListener('keydown', listener);
    openDialogs.add(id);
    document.body.style.overflow = 'hidden';
    return () => {
      cancelAnimationFrame(frame);
      document.removeEventListener('keydown', listener);
      openDialogs.delete(id);
      if (openDialogs.size === 0) document.body.style.overflow = '';
      if (opener instanceof HTMLElement) opener.focus();
    };
  }, [id, opener]);

  const closeButton = showClose && (
    <IconButton
      quiet
      label={t('Close')}
      className={title ? undefined : styles.floatingClose}
      onClick={onClose}
    >
      <X size={title ? 20 : 18} aria-hidden />
    </IconButton>
  );

  return (
    <div
      role="dialog"
      aria-modal
      aria-labelledby={title ? id : undefined}
      aria-label={title ? undefined : props.ariaLabel}
      className={styles.backdrop}
      // Selecting text and letting go outside the card also "clicks" the backdrop.
      onPointerDown={(event) => (pressedInCard.current = event.target !== event.currentTarget)}
      onClick={(event) => event.target === event.currentTarget && pressedBeside()}
    >
      <div
        ref={card}
        className={classNames(styles.card, props.className)}
        style={{ maxBlockSize: `min(${maxHeight * 100}vh, 100vh - 48px)` }}
        onClick={(event) => event.stopPropagation()}
        onInput={({ target }) =>
          (hasFilledForm.current ||= target instanceof Element && target.closest('form') !== null)
        }
      >
        {title ? (
          <div className={styles.header}>
            <h2 id={id}>{title}</h2>
            {closeButton}
          </div>
        ) : (
          closeButton
        )}
        <div className={styles.body}>{props.children}</div>
        {footer && <div className={styles.footer}>{footer}</div>}
      </div>
    </div>
  );
}
