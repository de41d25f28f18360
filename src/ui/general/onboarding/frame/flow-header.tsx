// The top of the welcome: the brand, a dot for each step, and the language of the screens.
import { Check, ChevronDown, Globe, X } from 'lucide-react';
import { useRef, useState } from 'react';
import { currentSlide, type OnboardingState, type SlideId } from '../../../../shared/onboarding/slides.ts';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { BrandLockup } from '../../../kit/brand/brand-marks.tsx';
import { Button, IconButton } from '../../../kit/controls/button.tsx';
import { moveThroughItems } from '../../../kit/controls/menu-keys.ts';
import { useDismiss } from '../../../kit/controls/use-dismiss.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { findUiLanguage, UI_LANGUAGE_CHOICES } from '../../../kit/language/ui-language.ts';
import type { OnboardingTexts } from '../texts/english.ts';
import styles from './frame.module.css';

interface FlowHeaderProps {
  texts: OnboardingTexts;
  view: OnboardingState;
  steps: readonly SlideId[];
  left: readonly SlideId[];
  language: UiLanguage;
  onLanguage: (language: UiLanguage) => void;
  onClose: (() => void) | undefined;
}

export function FlowHeader({ texts, view, steps, left, language, onLanguage, onClose }: FlowHeaderProps) {
  const current = currentSlide(view);
  const lookOf = (slide: SlideId) => {
    if (slide === current) return 'current';
    return view.outcomes[slide] && (left.includes(slide) ? 'skipped' : 'completed');
  };
  const place = { n: steps.indexOf(current) + 1, total: steps.length };
  return (
    <header className={styles.header}>
      <BrandLockup size={22} />
      <div role="img" className={styles.dots} aria-label={fillPlaceholders(texts.stepOf, place)}>
        {steps.map((slide) => (
          <span key={slide} data-look={lookOf(slide)} />
        ))}
      </div>
      <div className={styles.corner}>
        <AppLanguagePicker label={texts.appLanguage} value={language} onChange={onLanguage} />
        {onClose && (
          <IconButton quiet label={texts.close} onClick={onClose}>
            <X size={18} aria-hidden />
          </IconButton>
        )}
      </div>
    </header>
  );
}

interface AppLanguagePickerProps {
  label: string;
  value: UiLanguage;
  onChange: (language: UiLanguage) => void;
}

function AppLanguagePicker({ label, value, onChange }: AppLanguagePickerProps) {
  const [open, setOpen] = useState(false);
  const picker = useRef<HTMLDivElement>(null);
  const button = useRef<HTMLButtonElement>(null);
  const { native } = findUiLanguage(value);
  const others = UI_LANGUAGE_CHOICES.filter(({ code }) => code !== value);
  useDismiss(open, [picker], (by) => {
    setOpen(false);
    if (by === 'escape') button.current?.focus();
  });

  function choose(code: UiLanguage): void {
    setOpen(false);
    if (code !== value) onChange(code);
  }

  return (
    <div ref={picker} className={styles.picker} data-own-keys onKeyDown={moveThroughItems}>
      <Button
        ref={button}
        size="sm"
        icon={Globe}
        title={label}
        aria-label={`${label}: ${[native, ...others.map((other) => other.native)].join(' ')}`}
        aria-haspopup="menu"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
      >
        <bdi lang={value}>{native}</bdi>
        {/* Whoever cannot read this page has to find their own language on it. */}
        {others.map((other) => (
          <bdi key={other.code} lang={other.code} className={styles.otherLanguage}>
            {other.native}
          </bdi>
        ))}
        <ChevronDown size={14} aria-hidden />
      </Button>
      {open && (
        <div role="menu" className={styles.menu} aria-label={label}>
          {UI_LANGUAGE_CHOICES.map((choice) => (
            <button
              key={choice.code}
              type="button"
              role="menuitemradio"
              aria-checked={choice.code === value}
              onClick={() => choose(choice.code)}
            >
              <bdi lang={choice.code}>{choice.native}</bdi>
              {choice.code === value && <Check size={15} aria-hidden />}
            </button>
          ))}
        </div>
      )}
    </div>
  );
}
