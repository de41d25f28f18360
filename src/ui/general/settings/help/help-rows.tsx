// The Help section's ways to the tour, the welcome and the release notes.
import { emitTourSignal, TOUR_SIGNALS } from '../../../../shared/onboarding/tour.ts';
import { Button, LinkButton } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { VoiceCommandRows } from './voice-commands.tsx';

export function GuidanceRows() {
  const t = useTranslate();
  return (
    <>
      <VoiceCommandRows />
      <SettingsRow
        title="Take the tour"
        description="What each page is for, and where to change how Dorvane works."
        control={<Button onClick={() => emitTourSignal(TOUR_SIGNALS.start)}>{t('Start')}</Button>}
      />
      <SettingsRow
        title="Run the welcome again"
        description="Languages, a practice dictation, a first job, connections and keys. Nothing you set is reset."
        control={<LinkButton href="#/onboarding">{t('Start')}</LinkButton>}
      />
      <PaneRows pane="help" />
    </>
  );
}

export function ChangelogRow() {
  const t = useTranslate();
  return (
    <SettingsRow
      title="What changed"
      description="Every release, newest first."
      control={<LinkButton href="#/changelog">{t('Open')}</LinkButton>}
    />
  );
}
