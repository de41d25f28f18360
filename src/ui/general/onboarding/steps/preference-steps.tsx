// The steps that collect preferences: the dictation mode, the keys, and the default apps.
import { Gauge, Sparkles, Zap } from 'lucide-react';
import { useState } from 'react';
import {
  BROWSER_CHOICES,
  CALENDAR_CHOICES,
  CHAT_CHOICES,
  MAIL_CHOICES,
} from '../../../../shared/commands/default-apps.ts';
import { DICTATION_MODES, initialDictationMode } from '../../../../shared/onboarding/choices.ts';
import type { CorrectionMode, SettingsPatch } from '../../../../shared/settings/settings.ts';
import { CleanupNotice } from '../../../agent/providers/provider-notices.tsx';
import { OptionCard } from '../../../kit/controls/choices.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { IconTile } from '../../../kit/layout/card.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { RolePicker } from '../../settings/agent/role-picker.tsx';
import { OtherLanguagesNote } from '../../settings/dictation/other-languages-note.tsx';
import { Note, PillChoice } from '../../settings/pane-parts.tsx';
import { ShortcutSheetView } from '../../../dictation/shortcuts/shortcut-sheet.tsx';
import { DoneLine, StepHeading, WithKeys, type StepProps } from './step-parts.tsx';
import styles from './steps.module.css';

const SEEN_MS = 1200;
const MODE_ICONS = { instant: Zap, fast: Gauge, deep: Sparkles };

export function DictationModeStep({ texts: { mode: texts }, settings, saveSettings, onReady }: StepProps) {
  const [chosen, setChosen] = useState(initialDictationMode(settings.correctionMode));

  function choose(correctionMode: CorrectionMode): void {
    setChosen(correctionMode);
    saveSettings({ correctionMode });
    onReady();
  }

  return (
    <>
      <StepHeading title={texts.title} lede={texts.lede} />
      <Stack role="group" aria-label={texts.title}>
        {DICTATION_MODES.map((mode) => (
          <OptionCard
            key={mode}
            className={styles.option}
            icon={
              <IconTile icon={MODE_ICONS[mode]} tone={mode === chosen ? 'accent' : 'neutral'} size={42} />
            }
            title={texts[mode]}
            description={texts[`${mode}Line`]}
            selected={mode === chosen}
            onSelect={() => choose(mode)}
          />
        ))}
      </Stack>
      <OtherLanguagesNote settings={settings} />
      {chosen !== 'instant' && <CleanupNotice title="This needs a language model" />}
    </>
  );
}

export function ShortcutsStep({ texts, settings, onReady }: StepProps) {
  useSignalAfter(true, SEEN_MS, onReady);
  return (
    <>
      <StepHeading
        title={texts.shortcuts.title}
        lede={<WithKeys text={texts.shortcuts.lede} chords={{ key: settings.hotkey }} />}
      />
      <div role="group" className={styles.sheet} tabIndex={0} aria-labelledby="step-title">
        <ShortcutSheetView settings={settings} compact />
      </div>
    </>
  );
}

export function DefaultAppsStep({ texts: { defaults: texts }, onReady, ...access }: StepProps) {
  const { settings, saveSettings, unsaved } = access;
  const [picked, setPicked] = useState<SettingsPatch>();
  const {
    agentBrowser,
    defaultMailApp = 'gmail',
    defaultCalendarApp = 'google',
    defaultChatApp = '',
  } = { ...settings, ...picked };
  const { os, missing } = usePlatformCapabilities();
  const usual = os === 'linux' ? texts.systemDefault : texts.windowsDefault;
  const browsers = BROWSER_CHOICES.map(({ id, label }) => ({ id, label: id ? label : usual }));

  function save(patch: SettingsPatch): void {
    saveSettings(patch);
    onReady();
  }

  function pick(patch: SettingsPatch): void {
    setPicked({ ...picked, ...patch });
    // The agent is told only of what is stored, and the page shows these as chosen.
    save({ defaultMailApp, defaultCalendarApp, ...patch });
  }

  return (
    <>
      <StepHeading title={texts.title} lede={texts.lede} />
      <div className={styles.apps}>
        {!missing('browser-choice') && (
          <>
            <strong>{texts.browser}</strong>
            <Stack gap={1}>
              <PillChoice
                label={texts.browser}
                value={agentBrowser}
                choices={browsers}
                onChange={(id) => pick({ agentBrowser: id })}
              />
              <Note>{texts.browserNote}</Note>
            </Stack>
          </>
        )}
        <strong>{texts.mail}</strong>
        <PillChoice
          label={texts.mail}
          value={defaultMailApp}
          choices={MAIL_CHOICES}
          onChange={(id) => pick({ defaultMailApp: id })}
        />
        <strong>{texts.calendar}</strong>
        <PillChoice
          label={texts.calendar}
          value={defaultCalendarApp}
          choices={CALENDAR_CHOICES}
          onChange={(id) => pick({ defaultCalendarApp: id })}
        />
        <strong>{texts.chat}</strong>
        <PillChoice
          label={texts.chat}
          value={defaultChatApp}
          choices={CHAT_CHOICES}
          onChange={(id) => pick({ defaultChatApp: id })}
        />
      </div>
      <RolePicker form="onboarding" value={settings.role} onChange={(role) => save({ role })} />
      {picked && !unsaved && <DoneLine>{texts.saved}</DoneLine>}
    </>
  );
}
