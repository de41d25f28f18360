// The settings of how the dictionary learns.
import { Check, X } from 'lucide-react';
import { learningThresholdOf } from '../../../../shared/settings/settings.ts';
import { Chip } from '../../../kit/controls/chips.tsx';
import { Select } from '../../../kit/controls/fields.tsx';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import styles from '../dictionary.module.css';
import { learningSwitches, thresholdChoices } from '../tables.ts';

interface SettingPillProps {
  label: string;
  hint: string;
  on: boolean;
  onChange: (on: boolean) => void;
}

function SettingPill({ label, hint, on, onChange }: SettingPillProps) {
  const Mark = on ? Check : X;
  return (
    <Chip selected={on} title={hint} onClick={() => onChange(!on)}>
      <Mark size={14} aria-hidden />
      {label}
    </Chip>
  );
}

export function LearningStrip({ settings, saveSettings }: Pick<SettingsAccess, 'settings' | 'saveSettings'>) {
  const t = useTranslate();
  return (
    <Card className={styles.strip}>
      {learningSwitches.map(({ setting, label, hint }) => (
        <SettingPill
          key={setting}
          label={t(label)}
          hint={t(hint)}
          on={settings[setting]}
          onChange={(on) => saveSettings({ [setting]: on })}
        />
      ))}
      <Select
        className={styles.threshold}
        label={t('Fix what it noticed by itself after')}
        options={thresholdChoices.map(({ value, label }) => ({ value, label: t(label) }))}
        value={String(learningThresholdOf(settings))}
        // Nothing else notices anything by itself.
        disabled={!settings.learnFromDictation && !settings.dictionaryGuessing}
        onChange={(times) => saveSettings({ learningThreshold: Number(times) })}
      />
    </Card>
  );
}
