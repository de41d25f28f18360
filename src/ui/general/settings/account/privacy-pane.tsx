// Settings > Privacy: what leaves the computer, and every control over it.
import { ShieldCheck } from 'lucide-react';
import type { SendCategory } from '../../../../shared/account/send-categories.ts';
import type { SettingsPatch } from '../../../../shared/settings/settings.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button, ExternalLink } from '../../../kit/controls/button.tsx';
import { Badge } from '../../../kit/controls/chips.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useIsLocal } from '../../../kit/data/use-local-set-up.ts';
import { useSitePages } from '../../../kit/data/use-site-pages.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { IconTile } from '../../../kit/layout/card.tsx';
import { useConfirmation } from '../../../kit/layout/confirmation.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { PaneRows } from '../../../kit/settings/pane-rows.tsx';
import {
  SettingsInfoRow,
  SettingsRow,
  SettingsSectionTitle,
  ToggleRow,
} from '../../../kit/settings/settings-rows.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import type { PageProps } from '../../../shell/page-props.ts';
import { Note, PlainRow } from '../pane-parts.tsx';
import { useServiceTexts } from '../service-texts.ts';
import { DeleteAccountRow, ExportRow, ResultLine, useAccountActions } from './account-actions.tsx';
import styles from './account.module.css';

const privacySendTimes: Record<SendCategory['when'], string> = {
  default: phrase('While you use Dorvane'),
  use: phrase('Only when you use it'),
  optin: phrase('Only if you turn it on'),
  never: phrase('Never leaves this computer'),
};

export function PrivacyPane({ account, settings, updateSettings }: PageProps) {
  const t = useTranslate();
  const { privacyPageUrl, trustPageUrl } = useSitePages();
  const sends = useBridgeData(() => dorvane.privacy.sends().catch(() => []), {
    reloadOn: dorvane.account.onChanged,
    onFocus: true,
  });
  const actions = useAccountActions(account !== null, sends.reload);
  const store = useAction((patch: SettingsPatch) => updateSettings(patch).then(sends.reload));
  const busy = actions.running !== null;
  // No service could hold a recording of this user's.
  const isLocal = useIsLocal();
  const { voiceStays, improvement, deleteTitle } = useServiceTexts();
  const awaitsWakeWord = useBridgeData(() => dorvane.wake.status(), { onFocus: true }).data?.running === true;

  return (
    <>
      <div className={styles.promise}>
        <IconTile icon={ShieldCheck} tone="success" size={44} />
        <div>
          <h2>
            {t(awaitsWakeWord ? 'The microphone waits for “Hey Dorvane”.' : "We don't listen all the time.")}
          </h2>
          <Note>
            {t(
              awaitsWakeWord
                ? 'For that it stays open, and the listening is done on this computer. You can turn it off in Settings, under Keyboard shortcuts. Your history, notes, meetings and memory are kept on this computer. Below is what leaves it.'
                : 'The microphone is on only while you dictate, talk to the agent, use live voice, record a meeting, show how a job is done, or ask which song is playing. Your history, notes, meetings and memory are kept on this computer. Below is what leaves it.',
            )}
          </Note>
        </div>
      </div>
      <div className={styles.sends} aria-busy={!sends.data}>
        <SettingsSectionTitle title="What is sent" />
        {sends.data?.some(({ toProgramHere }) => toProgramHere) && (
          <PlainRow>
            <Note>
              {t(
                '“To a program here” means that it stays on this computer, unless that program sends it on.',
              )}
            </Note>
          </PlainRow>
        )}
        {sends.data?.map((category) => (
          <SettingsRow
            key={category.id}
            title={category.label}
            description={category.detail}
            control={<SendState {...category} />}
          />
        )) ?? <SettingsInfoRow title="Loading…" />}
      </div>
      <ToggleRow
        title="Share anonymous improvement data"
        description={improvement}
        enabled={settings.shareImprovementData !== false}
        disabled={busy}
        onChange={(shareImprovementData) => store.run({ shareImprovementData })}
      />
      <ToggleRow
        title="Keep my voice on this computer"
        description={voiceStays}
        enabled={settings.transcription === 'local'}
        disabled={busy}
        onChange={(local) => store.run({ transcription: local ? 'local' : 'auto' })}
      />
      <PaneRows pane="privacy" />
      {!isLocal && (
        <ToggleRow
          title="Help improve recognition"
          description="Off unless you turn it on. When you correct a dictation by hand, its recording and your correction are sent without your name or account, with emails, numbers and links removed. Turn it off any time: what was sent in the last 30 days is deleted, and nothing more is sent."
          enabled={account?.datasetConsent === true}
          disabled={actions.disabled}
          onChange={(on) => actions.run('dataset', () => dorvane.privacy.setDataset(on))}
        />
      )}
      <RememberedSongs />
      <ExportRow title={t('Export everything')} actions={actions} />
      {!isLocal && (
        <SettingsRow
          title="Delete stored recordings"
          description="Recordings our server still holds from earlier versions, and dataset recordings still linked to you."
          control={
            <Button
              disabled={actions.disabled}
              onClick={() => actions.run('recordings', () => dorvane.account.deleteRecordings())}
            >
              {t(actions.running === 'recordings' ? 'Deleting…' : 'Delete recordings')}
            </Button>
          }
        />
      )}
      <DeleteAccountRow title={t(deleteTitle)} actions={actions} />
      {!isLocal && (
        <PlainRow>
          <Row gap={5}>
            <ExternalLink href={privacyPageUrl}>{t('Privacy Policy')}</ExternalLink>
            <ExternalLink href={trustPageUrl}>{t('How we protect your data')}</ExternalLink>
          </Row>
        </PlainRow>
      )}
      <ResultLine result={actions.result} />
    </>
  );
}

function RememberedSongs() {
  const t = useTranslate();
  const { confirmation, ask } = useConfirmation();
  const songs = useBridgeData(() => dorvane.song.remembered(), { onFocus: true });
  const forget = useAction(() => dorvane.song.forget().then(songs.reload));
  if (!songs.data) return null;
  return (
    <SettingsRow
      title="Songs that were named"
      description="Dorvane remembers them, with the words it heard, to know a song again."
      control={
        <Button
          disabled={forget.busy}
          onClick={() =>
            ask(t('Delete the list of songs? This cannot be undone.'), t('Delete'), () => forget.run())
          }
        >
          {t('Delete the list')}
        </Button>
      }
    >
      {confirmation}
      {forget.error && <Notice tone="danger">{t(forget.error)}</Notice>}
    </SettingsRow>
  );
}

function SendState({ when, active, toProgramHere }: SendCategory) {
  const t = useTranslate();
  const tooltip = t(privacySendTimes[when]);
  if (when === 'never')
    return (
      <Badge tone="success" title={tooltip}>
        {t('Stays here')}
      </Badge>
    );
  if (!active)
    return (
      <Badge className={styles.outlined} title={tooltip}>
        {t('Not sent')}
      </Badge>
    );
  return <Badge title={tooltip}>{t(toProgramHere ? 'To a program here' : 'Sent when used')}</Badge>;
}
