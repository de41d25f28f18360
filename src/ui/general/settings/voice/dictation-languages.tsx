// The languages the user dictates in.
import { useState } from 'react';
import {
  DICTATION_LANGUAGES,
  MAX_ENABLED_LANGUAGES,
  resolveChoice,
  type DictationLanguage,
  type LanguageCode,
} from '../../../../shared/language/languages.ts';
import { withSpokenLanguages } from '../../../../shared/onboarding/choices.ts';
import { CleanupNotice } from '../../../agent/providers/provider-notices.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { SettingsInfoRow, SettingsRow, ToggleRow } from '../../../kit/settings/settings-rows.tsx';
import { Note, PlainRow } from '../pane-parts.tsx';
import { toggleLanguage } from './toggle-language.ts';
import styles from './voice.module.css';

export function DictationLanguages({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  // A press shows at once, so that the next one builds on it even before the record has come back.
  const stored = resolveChoice(settings.language);
  const storedKey = JSON.stringify(stored);
  const [held, setHeld] = useState({ storedKey, choice: stored });
  if (held.storedKey !== storedKey) setHeld({ storedKey, choice: stored });
  const { languages, mode } = held.choice;

  function write(list: LanguageCode[], singleMode = mode): void {
    const language = withSpokenLanguages(settings.language, list, singleMode);
    setHeld({ storedKey, choice: resolveChoice(language) });
    saveSettings({ language });
  }

  return (
    <>
      <SettingsRow
        title="Dictation languages"
        description={t(
          'Up to {n}. One is the most accurate; each one you add is another it may guess on a short recording.',
          { n: MAX_ENABLED_LANGUAGES },
        )}
      >
        <ul className={styles.languages}>
          {DICTATION_LANGUAGES.map((language) => (
            <LanguageRow key={language.code} language={language} chosen={languages} onChange={write} />
          ))}
        </ul>
      </SettingsRow>
      {languages.length === 1 ? (
        <ToggleRow
          title="Detect the language instead"
          description="Off is more accurate on short recordings. Turn it on if you sometimes speak another language."
          enabled={mode === 'auto'}
          onChange={(detect) => write(languages, detect ? 'auto' : 'pinned')}
        />
      ) : (
        <SettingsInfoRow
          title="Picks between the ones you turned on"
          description="With more than one language on, each recording is matched to one of these — never to a language you didn't pick."
        />
      )}
      <SettingsInfoRow
        title="Not finished yet"
        description="Clean-up knows English best, and how well each language is heard is still being checked."
      />
      <ToggleRow
        title="Spoken translation"
        description="End with “translate this to French” to translate instead of typing. Off at first, because one mis-heard word can trigger it."
        enabled={settings.language.translateMode === true}
        onChange={(translateMode) => saveSettings({ language: { translateMode } })}
      />
      {settings.language.translateMode && (
        <PlainRow>
          <CleanupNotice
            title="Spoken translation needs a language model"
            meanwhile="Until there is one, your words are typed instead."
          />
        </PlainRow>
      )}
    </>
  );
}

interface LanguageRowProps {
  language: DictationLanguage;
  chosen: LanguageCode[];
  onChange: (chosen: LanguageCode[]) => void;
}

function LanguageRow({ language: { code, label, native, caveat }, chosen, onChange }: LanguageRowProps) {
  const t = useTranslate();
  const name = t(label);
  const on = chosen.includes(code);
  const toggled = toggleLanguage(chosen, code);
  const locked = toggled === chosen;
  return (
    <li data-on={on}>
      <div className={styles.languageTexts}>
        <div className={styles.names}>
          <strong>{name}</strong>
          {native !== name && <bdi lang={code}>{native}</bdi>}
          {chosen[0] === code && chosen.length > 1 && <Badge tone="accent">{t('First')}</Badge>}
        </div>
        {caveat && <Note>{t(caveat)}</Note>}
        {locked && (
          <Note>
            {on
              ? t('Your only language — turn another on before removing this.')
              : t('{n} languages already on. Turn one off to add this.', { n: MAX_ENABLED_LANGUAGES })}
          </Note>
        )}
      </div>
      <button
        type="button"
        role="switch"
        className={styles.languageSwitch}
        aria-checked={on}
        aria-label={t('{language} dictation', { language: name })}
        disabled={locked}
        onClick={() => onChange(toggled)}
      >
        {t(on ? 'On' : 'Off')}
      </button>
    </li>
  );
}
