// The first step: a wheel of the languages the user may speak.
import { useId, useImperativeHandle, useRef, useState, type CSSProperties, type WheelEvent } from 'react';
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  DICTATION_LANGUAGES,
  type LanguageCode,
  MAX_ENABLED_LANGUAGES,
  resolveChoice,
} from '../../../../shared/language/languages.ts';
import { withSpokenLanguages } from '../../../../shared/onboarding/choices.ts';
import { useAction } from '../../../kit/data/use-action.ts';
import { useWindowEvent } from '../../../kit/data/use-window-event.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Note } from '../../settings/pane-parts.tsx';
import { toggleLanguage } from '../../settings/voice/toggle-language.ts';
import { StepHeading, type StepProps } from '../steps/step-parts.tsx';
import styles from './language.module.css';

const ROW_PX = 64;
const WHEEL_PAUSE_MS = 120;

/** The further from the focus, the smaller, softer and fainter. */
function placeOnWheel(offset: number): CSSProperties {
  const translate = `0 ${offset * ROW_PX}px`;
  if (offset === 0) return { translate };
  const distance = Math.abs(offset);
  return {
    translate,
    scale: 0.84,
    filter: `blur(${Math.min(6, 1.6 + 1.4 * distance)}px)`,
    opacity: Math.max(0.12, 0.55 - 0.12 * distance),
  };
}

export function LanguageStep({
  texts: { language: texts },
  settings,
  updateSettings,
  confirmRef,
  onLanguages,
}: StepProps) {
  const t = useTranslate();
  const id = useId();
  const [picked, setPicked] = useState<LanguageCode[]>();
  const chosen = picked ?? resolveChoice(settings.language).languages;
  const [turnedTo, setFocus] = useState<number>();
  const focus =
    turnedTo ??
    Math.max(
      0,
      DICTATION_LANGUAGES.findIndex(({ code }) => code === chosen[0]),
    );
  const lastTurn = useRef(-Infinity);

  const confirm = useAction(async () => {
    await updateSettings({ language: withSpokenLanguages(settings.language, chosen, 'pinned') });
    onLanguages(chosen[0] ?? 'en');
  });
  useImperativeHandle(confirmRef, () => confirm.run);

  const move = (by: number) => setFocus(clamp(focus + by, 0, DICTATION_LANGUAGES.length - 1));

  function pick(index: number): void {
    const language = DICTATION_LANGUAGES[index];
    setFocus(index);
    if (language) setPicked(toggleLanguage(chosen, language.code));
  }

  function turn(event: WheelEvent): void {
    if (event.timeStamp - lastTurn.current < WHEEL_PAUSE_MS) return;
    lastTurn.current = event.timeStamp;
    move(event.deltaY > 0 ? 1 : -1);
  }

  useWindowEvent('keydown', (event) => {
    if (!(event instanceof KeyboardEvent)) return;
    // Someone who cannot read this screen must still be able to change its language from the keyboard.
    if (event.target instanceof Element && event.target.closest('[data-own-keys]:has(:focus-visible)'))
      return;
    const actions: Partial<Record<string, () => void>> = {
      ArrowDown: () => move(1),
      ArrowRight: () => move(1),
      ArrowUp: () => move(-1),
      ArrowLeft: () => move(-1),
      ' ': () => pick(focus),
      Enter: confirm.run,
    };
    const action = actions[event.key];
    if (action) event.preventDefault();
    action?.();
  });

  return (
    <>
      <StepHeading title={texts.title} lede={texts.lede} />
      <div
        role="listbox"
        className={styles.wheel}
        tabIndex={0}
        aria-label={texts.title}
        aria-multiselectable
        aria-activedescendant={`${id}-${focus}`}
        onWheel={turn}
      >
        {DICTATION_LANGUAGES.map(({ code, native, label }, index) => (
          <div
            key={code}
            id={`${id}-${index}`}
            role="option"
            className={styles.option}
            style={placeOnWheel(index - focus)}
            aria-selected={chosen.includes(code)}
            data-focused={index === focus}
            onClick={() => pick(index)}
          >
            <bdi lang={code}>{native}</bdi>
            {t(label) !== native && <small>{t(label)}</small>}
            <span className={styles.order}>{chosen.indexOf(code) + 1 || ''}</span>
          </div>
        ))}
      </div>
      <Note role="status" tone={chosen.length === MAX_ENABLED_LANGUAGES ? 'accent' : undefined}>
        {chosen.length === MAX_ENABLED_LANGUAGES ? texts.full : texts.hint}
      </Note>
      {confirm.error && (
        <Note role="alert" tone="danger">
          {t(confirm.error)}
        </Note>
      )}
    </>
  );
}
