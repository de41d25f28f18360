// The Advanced section's own rows.
import { CleanupNotice } from '../../../agent/providers/provider-notices.tsx';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import { ChoiceRow } from '../../../kit/settings/settings-rows.tsx';
import { PlainRow } from '../pane-parts.tsx';
import styles from '../panes.module.css';

const USUAL_TYPING_WPM = 40;

export function AdvancedRows(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  const t = useTranslate();
  return (
    <>
      <Muted className={styles.notice}>
        {t('For tuning and troubleshooting. The defaults are what Dorvane is tested with.')}
      </Muted>
      <PaneRows pane="advanced">
        {settings.voiceActionsModelFallback && (
          <PlainRow>
            <CleanupNotice
              title="Unknown commands need a language model"
              meanwhile="Until there is one, your words are typed instead."
            />
          </PlainRow>
        )}
      </PaneRows>
      <ChoiceRow
        title="How fast you type"
        description="Only used to work out the time that you save."
        value={String(settings.typingWpm || USUAL_TYPING_WPM)}
        options={[
          { value: '30', label: '30 wpm' },
          { value: '40', label: '40 wpm' },
          { value: '60', label: '60 wpm' },
          { value: '80', label: '80 wpm' },
        ]}
        onChange={(wpm) => saveSettings({ typingWpm: Number(wpm) })}
      />
    </>
  );
}
