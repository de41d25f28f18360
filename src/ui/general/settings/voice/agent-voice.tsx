// How the agent speaks, and which voice reads documents aloud.
import { Trash2, Volume2 } from 'lucide-react';
import { useEffect, useId, useState, type ReactNode } from 'react';
import { failureText } from '../../../../shared/bridge/ipc-error-text.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import { DEFAULT_VOICE, englishVoiceChoices } from '../../../../shared/speech/voices.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingRow } from '../../../kit/settings/pane-rows.tsx';
import { SettingsRow, SettingsSectionTitle } from '../../../kit/settings/settings-rows.tsx';
import { Notice } from '../../../kit/status/states.tsx';

const ENGLISH_VOICES = englishVoiceChoices.map(({ id, name }) => ({ value: id, label: name }));

const SPEEDS = [0.75, 1, 1.5, 2].map((value) => ({
  value,
  label: value === 1 ? phrase('1× — normal') : `${value}×`,
}));
const VOLUMES = [0.6, 1, 1.5, 2].map((value) => ({
  value,
  label: value === 1 ? phrase('1× — matched') : `${value}×`,
}));

const DOWNLOAD_LABELS = {
  missing: phrase('Download now'),
  damaged: phrase('Download again'),
  ready: phrase('Downloaded'),
};

interface PillRowProps<Value> {
  title: string;
  description?: string | undefined;
  value: Value;
  /** With labels in English. */
  options: readonly { value: Value; label: string }[];
  onChange: (value: Value) => void;
  icon?: ReactNode;
  children?: ReactNode;
}

function PillRow<Value extends string | number>(props: PillRowProps<Value>) {
  const { title, description, value, options, onChange, icon, children } = props;
  const t = useTranslate();
  const titleId = useId();
  return (
    <SettingsRow title={title} titleId={titleId} description={description}>
      <Row role="group" aria-labelledby={titleId}>
        {options.map((option) => (
          <Chip key={option.value} selected={option.value === value} onClick={() => onChange(option.value)}>
            {icon}
            <bdi>{t(option.label)}</bdi>
          </Chip>
        ))}
      </Row>
      {children}
    </SettingsRow>
  );
}

const STATUS_POLL_MS = 2000;
const NOT_DOWNLOADED = phrase('Could not download the voice — check the connection and try again.');

/** What is said of the voice, where the press was that it answers. */
interface VoiceNews {
  of: 'download' | 'preview';
  text: Sayable;
  failed?: boolean;
}

/** The voice's state, and the last word on what is happening to it. */
function useVoice() {
  // It may arrive by itself, after the first start.
  const status = useBridgeData(() => dorvane.agent.voiceStatus(), { everyMs: STATUS_POLL_MS });
  const [news, setNews] = useState<VoiceNews>({ of: 'download', text: '' });
  const [downloading, setDownloading] = useState(false);
  useEffect(() => dorvane.agent.onVoiceProgress((text) => setNews(({ of }) => ({ of, text }))), []);

  async function download() {
    setDownloading(true);
    setNews({ of: 'download', text: said('Starting…') });
    const { ok, message } = await dorvane.agent
      .warmVoice()
      .catch((error: unknown) => ({ ok: false, message: failureText(error, NOT_DOWNLOADED) }));
    setNews({ of: 'download', text: message || (ok ? '' : NOT_DOWNLOADED), failed: !ok });
    setDownloading(false);
    status.reload();
  }

  async function preview(id: string) {
    const name = ENGLISH_VOICES.find(({ value }) => value === id)?.label ?? id;
    setNews({ of: 'preview', text: said('Playing {name}…', { name }) });
    const { ok, message } = await dorvane.agent.previewVoice(id);
    setNews({ of: 'preview', text: ok ? said('{name} selected.', { name }) : (message ?? ''), failed: !ok });
    status.reload();
  }

  return { status: status.data, news, downloading, download, preview };
}

function NewsLine({ text, failed }: VoiceNews) {
  const t = useTranslate();
  return failed ? <Notice tone="danger">{t(text)}</Notice> : <small role="status">{t(text)}</small>;
}

function HowItSpeaks(access: SettingsAccess) {
  const { settings, updateSettings, saveSettings } = access;
  const { agentVoiceDetail, agentVoiceSpeed, agentVoiceVolume } = SETTING_RECORDS;
  const t = useTranslate();
  const { status, news, downloading, download, preview } = useVoice();

  async function choose(agentVoiceName: string) {
    await updateSettings({ agentVoiceName });
    await preview(agentVoiceName);
  }
  const warn = (error: unknown) => console.warn('[settings] the voice could not be changed:', error);

  return (
    <>
      <SettingsSectionTitle title="HOW IT SPEAKS" />
      <SettingRow of="agentVoice" />
      <SettingsRow
        title="Where the voice comes from"
        description="A natural voice that runs on this computer. It downloads once, then works offline."
        control={
          <Button
            size="sm"
            disabled={downloading || status?.state === 'ready'}
            onClick={() => void download()}
          >
            {t(downloading ? 'Downloading…' : DOWNLOAD_LABELS[status?.state ?? 'missing'])}
          </Button>
        }
      >
        {status && <small>{t(status.message)}</small>}
        {news.of === 'download' && <NewsLine {...news} />}
      </SettingsRow>
      <PillRow
        title="Its voice"
        description="For what it says in English."
        value={settings.agentVoiceName}
        options={ENGLISH_VOICES}
        icon={<Volume2 size={13} aria-hidden />}
        onChange={(id) => void choose(id).catch(warn)}
      >
        {news.of === 'preview' ? (
          <NewsLine {...news} />
        ) : (
          <small>{t('Click a voice to hear it and pick it.')}</small>
        )}
      </PillRow>
      <PillRow
        title={agentVoiceDetail.label}
        description={agentVoiceDetail.detail}
        value={settings.agentVoiceDetail}
        options={agentVoiceDetail.options}
        onChange={(chosen) => saveSettings({ agentVoiceDetail: chosen })}
      />
      <PillRow
        title={agentVoiceSpeed.label}
        description={agentVoiceSpeed.detail}
        value={settings.agentVoiceSpeed}
        options={SPEEDS}
        onChange={(speed) => saveSettings({ agentVoiceSpeed: speed })}
      />
      <PillRow
        title={agentVoiceVolume.label}
        description={agentVoiceVolume.detail}
        value={settings.agentVoiceVolume}
        options={VOLUMES}
        onChange={(volume) => saveSettings({ agentVoiceVolume: volume })}
      />
    </>
  );
}

function ReadAloud(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  return (
    <>
      <SettingsSectionTitle title="READ ALOUD" />
      <PillRow
        title="Which voice reads your books"
        description="For what is in English. Separate from the agent's voice, and nothing leaves this computer."
        value={settings.readVoice || DEFAULT_VOICE}
        options={ENGLISH_VOICES}
        onChange={(readVoice) => saveSettings({ readVoice })}
      />
      <SettingRow of="readOnOpen" />
      <SettingRow of="readAutoScroll" />
      <SettingRow of="readFollowPages" />
    </>
  );
}

function SpareVoices() {
  const t = useTranslate();
  const voices = useBridgeData(() => dorvane.agent.spareVoices(), { onFocus: true });
  const remove = useAction(async (code: string) => voices.set(await dorvane.agent.removeVoice(code)));
  return (
    <>
      {voices.data?.map(({ code, label, megabytes }) => (
        <SettingsRow
          key={code}
          title={t('Voice for {language}', { language: t(label) })}
          description={t(
            'It takes up about {size} MB, and is downloaded again when something in this language is read aloud.',
            { size: megabytes },
          )}
          control={
            <Button size="sm" icon={Trash2} disabled={remove.busy} onClick={() => remove.run(code)}>
              {t('Delete')}
            </Button>
          }
        />
      ))}
      {remove.error && <Notice tone="danger">{t(remove.error)}</Notice>}
    </>
  );
}

export function AgentVoiceSettings(access: SettingsAccess) {
  return (
    <>
      <HowItSpeaks {...access} />
      <ReadAloud {...access} />
      <SpareVoices />
    </>
  );
}
