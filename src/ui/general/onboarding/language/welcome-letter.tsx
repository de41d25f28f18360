// The letter that greets a new user, typing itself out.
import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { BrandMarkTwoTone } from '../../../kit/brand/brand-marks.tsx';
import { Button } from '../../../kit/controls/button.tsx';
import { findUiLanguage } from '../../../kit/language/ui-language.ts';
import { prefersReducedMotion } from '../../../kit/styles/motion.ts';
import styles from './language.module.css';
import { FIRST_GRAPHEME_MS, letterFor, splitGraphemes, typingDelay, WELCOME_LETTERS } from './letters.ts';

const FLOURISH = 'M2 12 C22 2 34 3 44 9 S66 15 84 7 S122 3 148 9';

export function WelcomeLetter({
  first,
  uiLanguage,
  onDone,
}: {
  first: string;
  uiLanguage: UiLanguage;
  onDone: () => void;
}) {
  const language = letterFor(first, uiLanguage);
  const letter = WELCOME_LETTERS[language];
  const lines = useMemo(() => letter.lines.map(splitGraphemes), [letter]);
  const graphemes = useMemo(() => lines.flat(), [lines]);
  const [shown, setShown] = useState(prefersReducedMotion() ? Infinity : 0);
  const complete = shown >= graphemes.length;
  const button = useRef<HTMLButtonElement>(null);

  useEffect(() => {
    if (complete) return;
    const last = graphemes[shown - 1];
    const timer = setTimeout(
      () => setShown((count) => count + 1),
      last ? typingDelay(last) : FIRST_GRAPHEME_MS,
    );
    return () => clearTimeout(timer);
  }, [shown, complete, graphemes]);

  const advance = () => (complete ? onDone() : setShown(Infinity));

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.stopPropagation();
    if (event.target === button.current) return;
    event.preventDefault();
    // The Enter that confirmed the languages may still be held down.
    if (!event.repeat) advance();
  });
  useEffect(() => {
    const listening = new AbortController();
    window.addEventListener('keydown', (event) => onKeyDown(event), {
      capture: true,
      signal: listening.signal,
    });
    return () => listening.abort();
  }, []);

  return (
    <article
      className={styles.letter}
      lang={language}
      dir={findUiLanguage(language).dir}
      aria-label={`${letter.name}, ${letter.role}`}
      data-complete={complete}
      onClick={() => setShown(Infinity)}
    >
      <BrandMarkTwoTone size={46} />
      <p className="visually-hidden">{letter.lines.join(' ')}</p>
      <div className={styles.lines} aria-hidden>
        {lines.map((line, index) => (
          <TypedLine key={index} graphemes={line} shown={shown - lines.slice(0, index).flat().length} />
        ))}
      </div>
      <div className={styles.signature}>
        <strong>{letter.name}</strong>
        <svg viewBox="0 0 150 18" width={150} height={18} aria-hidden>
          <path d={FLOURISH} pathLength={1} />
        </svg>
        <small>{letter.role}</small>
      </div>
      <div className={styles.letterEnd}>
        <Button ref={button} variant="primary" size="lg" onClick={advance}>
          {letter.cta}
        </Button>
        {!complete && <small>{letter.skipHint}</small>}
      </div>
    </article>
  );
}

/** The rest of the line keeps its place unseen, so that nothing moves while it types. */
function TypedLine({ graphemes, shown }: { graphemes: string[]; shown: number }) {
  const cut = Math.max(0, shown);
  return (
    <p>
      <span className={shown >= 0 && shown < graphemes.length ? styles.caret : undefined}>
        {graphemes.slice(0, cut).join('')}
      </span>
      <span className={styles.unwritten}>{graphemes.slice(cut).join('')}</span>
    </p>
  );
}
