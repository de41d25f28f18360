// The floating list from which the user forces a dictation language, entirely from the keyboard if they like.
import { Fragment, useEffect, useRef, useState, type MouseEvent } from 'react';
import { languageName } from '../../../shared/language/labels.ts';
import { languageInfo } from '../../../shared/language/languages.ts';
import {
  enabledOrEnglish,
  openPanel,
  panelKey,
  toggleScope,
  type PickerInfo,
  type PickerState,
  type PickerValue,
} from '../../../shared/language/picker.ts';
import { cleanPin } from '../../../shared/language/pin.ts';
import { CheckMark } from '../../kit/brand/brand-marks.tsx';
import { dorvane } from '../../kit/bridge.ts';
import { ToggleSwitch } from '../../kit/controls/choices.tsx';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { KeyCap } from '../../kit/keys/key-caps.tsx';
import { LanguageProvider, useTranslate } from '../../kit/language/language-provider.tsx';
import { FloatingPanel } from '../../kit/layout/floating-panel.tsx';
import styles from './language-picker.module.css';

const close = () => void dorvane.languagePanel.close();

function secondText(value: PickerValue, { enabled, uiLanguage }: PickerInfo): string {
  if (value === 'auto') return enabled.map((code) => languageName(code, uiLanguage)).join(' + ');
  if (value === 'ar' && uiLanguage === 'ar') return '';
  const native = languageInfo(value)?.native ?? '';
  return native === languageName(value, uiLanguage) ? '' : native;
}

interface PickerProps {
  info: PickerInfo;
  state: PickerState;
  onChange: (state: PickerState) => void;
}

function PickerOptions({ info, state, onChange }: PickerProps) {
  const t = useTranslate();
  const firstOther = state.options.findIndex(({ yours }) => !yours);
  const lastPointer = useRef<string>(undefined);

  /** A pointer that only happens to lie where the picker opens must not take the highlight from the keyboard. */
  function hover(index: number, { screenX, screenY }: MouseEvent): void {
    const before = lastPointer.current;
    lastPointer.current = `${screenX},${screenY}`;
    if (before && before !== lastPointer.current && index !== state.index) onChange({ ...state, index });
  }

  return (
    <div
      role="listbox"
      className={styles.options}
      tabIndex={0}
      aria-label={t('Dictation language')}
      aria-activedescendant={`option-${state.index}`}
    >
      {state.options.map(({ value }, index) => (
        <Fragment key={value}>
          {index === firstOther && (
            <div className={styles.divider} aria-hidden>
              {t('Other languages')}
            </div>
          )}
          <button
            id={`option-${index}`}
            type="button"
            role="option"
            tabIndex={-1}
            className={styles.option}
            aria-selected={index === state.index}
            onMouseMove={(event) => hover(index, event)}
            onClick={() => void dorvane.languagePanel.choose(value, state.scope)}
          >
            <span className={styles.number} dir="ltr">
              {index + 1}
            </span>
            <span className={styles.names} data-stacked={value === 'auto'}>
              <span>
                {value === 'auto' ? t('Auto (your languages)') : languageName(value, info.uiLanguage)}
              </span>
              <bdi>{secondText(value, info)}</bdi>
            </span>
            {value === (info.pin?.code ?? 'auto') && (
              <span role="img" className={styles.inUse} aria-label={t('In use')}>
                <CheckMark size={13} />
              </span>
            )}
          </button>
        </Fragment>
      ))}
    </div>
  );
}

function Picker({ info, state, onChange }: PickerProps) {
  const t = useTranslate();
  const onceLabel = t('Only for the next dictation');

  useWindowEvent('keydown', (event) => {
    if (!(event instanceof KeyboardEvent)) return;
    const { state: next, result } = panelKey(state, event.key);
    if (next === state && !result) return;
    event.preventDefault();
    onChange(next);
    if (result?.kind === 'cancel') close();
    if (result?.kind === 'choose') void dorvane.languagePanel.choose(result.value, result.scope);
  });

  useEffect(() => {
    document.getElementById(`option-${state.index}`)?.scrollIntoView({ block: 'nearest' });
  }, [state.index]);

  return (
    <FloatingPanel
      title={t('Dictation language')}
      onClose={close}
      onHeight={(height) => void dorvane.languagePanel.height(height)}
      below={
        <div className={styles.footer}>
          <label className={styles.scope}>
            <ToggleSwitch
              on={state.scope === 'once'}
              label={onceLabel}
              onChange={() => onChange(toggleScope(state))}
            />
            <span>{onceLabel}</span>
            <KeyCap>Tab</KeyCap>
          </label>
          <p>{t('↑ ↓ or 1–9 to choose · Enter · Esc to close')}</p>
        </div>
      }
    >
      <PickerOptions info={info} state={state} onChange={onChange} />
    </FloatingPanel>
  );
}

export function LanguagePickerWindow() {
  const [picker, setPicker] = useState<{ info: PickerInfo; state: PickerState }>();

  useEffect(() => {
    function open(read: PickerInfo): void {
      const info = { ...read, enabled: enabledOrEnglish(read.enabled), pin: cleanPin(read.pin) };
      setPicker({ info, state: openPanel(info.enabled, info.pin) });
    }
    const load = () =>
      void dorvane.languagePanel
        .state()
        .then(open, (error: unknown) => console.warn('[language] could not read the picker state:', error));
    load();
    return dorvane.languagePanel.onOpened(load);
  }, []);

  if (!picker) return <div className={styles.unread} data-surface="dark" aria-busy />;
  return (
    <LanguageProvider language={picker.info.uiLanguage}>
      <Picker {...picker} onChange={(state) => setPicker({ ...picker, state })} />
    </LanguageProvider>
  );
}
