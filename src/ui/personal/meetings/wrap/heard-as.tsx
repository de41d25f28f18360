// The language in which a meeting was heard. Another choice transcribes its kept sound again.
import { useState } from 'react';
import { DICTATION_LANGUAGES, languageInfo } from '../../../../shared/language/languages.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Select } from '../../../kit/controls/fields.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import type { WrapSectionProps } from './section-props.ts';
import styles from './wrap.module.css';

export function HeardAsLanguage({ wrap, onWrap, onFlash }: WrapSectionProps) {
  const t = useTranslate();
  const [busy, setBusy] = useState(false);
  const language = wrap.language || 'auto';
  const caveat = languageInfo(language)?.caveat;
  const options = [
    { value: 'auto', label: t('Detected') },
    ...DICTATION_LANGUAGES.map(({ code, label }) => ({ value: code as string, label: t(label) })),
  ];
  if (!options.some(({ value }) => value === language)) options.push({ value: language, label: language });

  async function choose(code: string): Promise<void> {
    setBusy(true);
    try {
      const { message, wrap: changed } = await dorvane.meet.setLanguage(code);
      if (changed) onWrap(changed);
      onFlash(message);
    } catch {
      onFlash(phrase('The language could not be changed'));
    }
    setBusy(false);
  }

  return (
    <div className={styles.heardAs}>
      <Select
        label={t('Heard as')}
        value={language}
        options={options}
        disabled={busy}
        title={caveat}
        hint={caveat && t('Accuracy varies — hover for detail')}
        onChange={(code) => void choose(code)}
      />
    </div>
  );
}
