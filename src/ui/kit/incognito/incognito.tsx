// Shows and changes incognito. The flag is the main process's; every window mirrors it.
import { useEffect, useRef, useState, type SyntheticEvent } from 'react';
import { EyeIcon, IncognitoIcon } from '../brand/glyphs.tsx';
import { dorvane } from '../bridge.ts';
import { Button, IconButton } from '../controls/button.tsx';
import { useDismiss } from '../controls/use-dismiss.ts';
import { useTranslate } from '../language/language-provider.tsx';
import { phrase } from '../language/phrase.ts';
import styles from './incognito.module.css';

const SUMMARY = phrase('Incognito: nothing is saved but what you set up, and memory is read-only.');

const incognitoKeepsLines = [
  phrase('Your dictations are not added to History.'),
  phrase('Ask chats and agent tasks are not saved.'),
  phrase('Dorvane can read your memory but adds nothing to it.'),
  phrase('Notes, meetings and scheduled tasks are read-only.'),
  phrase('What you set up is saved: settings, dictionary, snippets, folders, reminders and alarms.'),
  phrase('What the agent writes into files stays, with a copy of the earlier file for 14 days.'),
  phrase('Usage details and points for this time are not kept.'),
  phrase('Restarting Dorvane ends incognito.'),
];

/** Applies an answer unless a push or another request has come since. A failure leaves the mirror as it is. */
function applyIfLatest(sequence: { count: number }, answer: Promise<boolean>, apply: (on: boolean) => void) {
  const turn = ++sequence.count;
  answer.then((on) => turn === sequence.count && apply(on)).catch(() => undefined);
}

export function useIncognito(): [on: boolean, set: (wanted: boolean) => void] {
  const [on, setOn] = useState(false);
  const sequence = useRef({ count: 0 });

  useEffect(() => {
    const own = sequence.current;
    const unsubscribe = dorvane.incognito.onState((pushed) => {
      own.count++;
      setOn(pushed);
    });
    applyIfLatest(own, dorvane.incognito.get(), setOn);
    return () => {
      own.count++;
      unsubscribe();
    };
  }, []);

  return [on, (wanted) => applyIfLatest(sequence.current, dorvane.incognito.set(wanted), setOn)];
}

/** What an empty list says: what will come there, or that nothing does now. */
export function useEmptyText(text: string): string {
  const [on] = useIncognito();
  return on ? phrase('Nothing is added here while Incognito is on.') : text;
}

/** The strip across the top of the main window. The page begins below it, so that it covers nothing. */
export function IncognitoBanner() {
  const t = useTranslate();
  const [on, set] = useIncognito();
  const [explained, setExplained] = useState(false);
  const banner = useRef<HTMLDivElement>(null);
  const close = () => setExplained(false);
  useDismiss(on && explained, [banner], (by) => {
    // The page moves up then, which must not take it from under the click.
    if (by === 'pointer') window.addEventListener('click', close, { once: true });
    else close();
  });
  if (!on) return null;
  return (
    <div ref={banner} role="status" className={styles.banner} data-surface="dark" data-incognito-banner>
      <div className={styles.row}>
        <IncognitoIcon size={16} />
        <span>{t(SUMMARY)}</span>
        <IconButton
          quiet
          label={t('What incognito keeps')}
          aria-expanded={explained}
          onClick={() => setExplained(!explained)}
        >
          <EyeIcon />
        </IconButton>
        <Button size="sm" onClick={() => set(false)}>
          {t('Turn off')}
        </Button>
      </div>
      {explained && (
        <ul className={styles.keeps}>
          {incognitoKeepsLines.map((line) => (
            <li key={line}>{t(line)}</li>
          ))}
        </ul>
      )}
    </div>
  );
}

/** For the floating windows, which are dragged by their surface and answer double clicks. */
export function IncognitoBadge() {
  const t = useTranslate();
  const [on, set] = useIncognito();
  if (!on) return null;
  const label = `${t(SUMMARY)} ${t('Turn off')}`;
  const keepFromWindow = (event: SyntheticEvent) => event.stopPropagation();
  return (
    <button
      type="button"
      className={styles.badge}
      title={label}
      aria-label={label}
      data-incognito-badge
      onPointerDown={keepFromWindow}
      onMouseDown={keepFromWindow}
      onDoubleClick={keepFromWindow}
      onClick={(event) => {
        keepFromWindow(event);
        set(false);
      }}
    >
      <IncognitoIcon />
    </button>
  );
}

export function IncognitoToggle() {
  const t = useTranslate();
  const [on, set] = useIncognito();
  return (
    <Button
      variant={on ? 'primary' : 'secondary'}
      title={t('Nothing is saved but what you set up, and memory is read-only')}
      aria-pressed={on}
      onClick={() => set(!on)}
    >
      <IncognitoIcon size={17} />
      <span>{t('Incognito')}</span>
    </Button>
  );
}
