// The bar itself: a knob at rest, which opens to show the voice, the work and the result.
import { Check as CheckGlyph, X as CrossGlyph } from 'lucide-react';
import { languageName, pinBadge } from '../../../shared/language/labels.ts';
import type { DictationLanguage } from '../../../shared/language/languages.ts';
import type { LanguagePin } from '../../../shared/language/pin.ts';
import { BarButton } from '../../kit/controls/bar-button.tsx';
import { IncognitoBadge, useIncognito } from '../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import {
  asideText,
  barLabel,
  barViewState,
  barWidth,
  chipText,
  finishLabel,
  hasLongMessage,
  statusText,
} from './state/bar-view.ts';
import { BarWave } from './bar-wave.tsx';
import styles from './bar.module.css';
import type { Recorder } from './state/use-dictation-recorder.ts';

const MOST_LANGUAGE_BUTTONS = 2;

interface DictationBarProps {
  recorder: Recorder;
  pin: LanguagePin | null;
  languages: DictationLanguage[];
  wasDragged: () => boolean;
}

export function DictationBar({ recorder, pin, languages, wasDragged }: DictationBarProps) {
  const t = useTranslate();
  const [incognito] = useIncognito();
  const view = barViewState(recorder.state);
  const isOpen = view !== 'idle';
  const aside = asideText(recorder);
  const chip = chipText(recorder, t);
  const otherLanguages = languages
    .filter(({ code }) => view === 'done' && recorder.canRedictate && code !== recorder.heardLanguage)
    .slice(0, MOST_LANGUAGE_BUTTONS);
  const width = barWidth(recorder, {
    pinned: pin !== null,
    incognito,
    languageButtons: otherLanguages.length,
  });

  function toggle(): void {
    if (wasDragged()) return;
    if (view === 'idle') recorder.start();
    else if (view === 'listening') recorder.stop();
    else if (view !== 'working') recorder.cancel();
  }

  return (
    <div
      role="group"
      className={styles.bar}
      style={{ inlineSize: width }}
      aria-label={barLabel(recorder, t)}
      data-state={view}
      data-mode="type"
      data-pin={pin?.code}
      data-incognito={incognito}
      data-long={hasLongMessage(recorder)}
    >
      {isOpen && chip && <span className={styles.chip}>{chip}</span>}
      <IncognitoBadge />
      {pin && (
        <span
          role="img"
          className={styles.pin}
          aria-label={t('Dictation language: {language}', { language: t(languageName(pin.code)) })}
          data-scope={pin.scope}
        >
          {pinBadge(pin.code)}
        </span>
      )}
      {/* Not a button, because the bar is dragged by it. */}
      {view !== 'error' && !recorder.isOnClipboard && (
        <div role="presentation" className={styles.waveArea} data-wave onClick={toggle}>
          <BarWave view={view} level={recorder.level} />
        </div>
      )}
      {isOpen && (
        <div key={view} className={styles.texts} title={recorder.message}>
          <span role={view === 'listening' ? 'timer' : 'status'} className={styles.status} dir="auto">
            {statusText(recorder, t)}
          </span>
          {aside && (
            <span className={styles.aside} dir="auto">
              {aside}
            </span>
          )}
        </div>
      )}
      {recorder.canPaste && (
        <BarButton className={styles.paste} label={t('Paste')} onClick={recorder.pasteHeld}>
          {t('Paste')}
        </BarButton>
      )}
      {otherLanguages.map(({ code, label }) => (
        <BarButton
          key={code}
          className={styles.language}
          label={t('That was {language} — transcribe it again', { language: t(label) })}
          onClick={() => recorder.redictate(code)}
        >
          {pinBadge(code)}
        </BarButton>
      ))}
      {view === 'listening' && (
        <BarButton className={styles.finish} label={finishLabel(recorder, t)} onClick={toggle}>
          <CheckGlyph size={16} strokeWidth={3} aria-hidden />
        </BarButton>
      )}
      {isOpen && (
        <BarButton
          className={styles.discard}
          // What is done stays done.
          label={t(view === 'done' || view === 'error' ? 'Close' : 'Discard')}
          onClick={() => wasDragged() || recorder.cancel()}
        >
          <CrossGlyph size={14} strokeWidth={2.5} aria-hidden />
        </BarButton>
      )}
    </div>
  );
}
