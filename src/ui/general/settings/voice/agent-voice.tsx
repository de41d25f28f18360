// How the agent speaks, and which voice reads documents aloud.
import { Volume2 } from 'lucide-react';
import { useEffect, useId, useState, type ReactNode } from 'react';
import { DEFAULT_VOICE, englishVoiceChoices } from '../../../../shared/speech/voices.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingsRow, SettingsSectionTitle, ToggleRow } from '../../../kit/settings/settings-rows.tsx';
import { shownVoice } from './shown-voice.ts';

const ENGLISH_VOICES = englishVoiceChoices.map(({ id, name }) => ({ value: id, label: name }));

const DETAILS = [
  { value: 'full', label: phrase('The whole answer') },
  { value: 'brief', label: phrase('Just the headline') },
] as const;

const SPEEDS = [0.75, 1, 1.5, 2].map((value) => ({
  value,
  label: `${value}×${value === 1 ? ' — normal' : ''}`,
}));
const VOLUMES = [0.6, 1, 1.5, 2].map((value) => ({
  value,
  label: `${value}×${value === 1 ? ' — matched' : ''}`,
}));

const DOWNLOAD_LABELS = {
  missing: phrase('Download now'),
  damaged: phrase('Download again'),
  ready: phrase('Downloaded'),
};

interface PillRowProps<Value> {
  title: string;
  description?: string;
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

/** The voice's state, and the last word on what is happening to it. */
function useVoice() {
  const status = useBridgeData(() => dorvane.agent.voiceStatus());
  const [progress, setProgress] = useState('');
  const [downloading, setDownloading] = useState(false);
  useEffect(() => dorvane.agent.onVoiceProgress(setProgress), []);

  async function download() {
    setDownloading(true);
    setProgress('Starting…');
    try {
      setProgress((await dorvane.agent.warmVoice()).message ?? '');
    } finally {
      setDownloading(false);
      status.reload();
    }
  }

  async function preview(id: string) {
    const name = ENGLISH_VOICES.find(({ value }) => value === id)?.label ?? id;
    setProgress(`Playing ${name}…`);
    const { ok, message } = await dorvane.agent.previewVoice(id);
    setProgress(ok ? `${name} selected.` : (message ?? ''));
    status.reload();
  }

  return { status: status.data, progress, downloading, download, preview };
}

function HowItSpeaks({ settings, updateSettings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const { status, progress, downloading, download, preview } = useVoice();

  async function choose(agentVoiceName: string) {
    await updateSettings({ agentVoiceName });
    await preview(agentVoiceName);
  }
  const warn = (error: unknown) => console.warn('[settings] the voice could not be changed:', error);

  return (
    <>
      <SettingsSectionTitle title="HOW IT SPEAKS" />
      <ToggleRow
        title="Speak out loud"
        description="The agent says what it's doing and reads out the result."
        enabled={settings.agentVoice}
        onChange={(agentVoice) => saveSettings({ agentVoice })}
      />
      <SettingsRow
        title="Where the voice comes from"
        description="A natural voice that runs on this computer. It downloads once, then works offline."
        control={
          <Button
            size="sm"
            disabled={downloading || status?.state === 'ready'}
            onClick={() => void download().catch(warn)}
          >
            {t(downloading ? 'Downloading…' : DOWNLOAD_LABELS[status?.state ?? 'missing'])}
          </Button>
        }
      >
        {status && <small>{shownVoice(status.message, t)}</small>}
      </SettingsRow>
      <PillRow
        title="Its voice"
        value={settings.agentVoiceName}
        options={ENGLISH_VOICES}
        icon={<Volume2 size={13} aria-hidden />}
        onChange={(id) => void choose(id).catch(warn)}
      >
        <small role="status">
          {progress ? shownVoice(progress, t) : t('Click a voice to hear it and pick it.')}
        </small>
      </PillRow>
      <PillRow
        title="How much it reads out"
        description="The card always keeps the full text."
        value={settings.agentVoiceDetail}
        options={DETAILS}
        onChange={(agentVoiceDetail) => saveSettings({ agentVoiceDetail })}
      />
      <PillRow
        title="How fast it talks"
        description="Takes effect mid-sentence."
        value={settings.agentVoiceSpeed}
        options={SPEEDS}
        onChange={(agentVoiceSpeed) => saveSettings({ agentVoiceSpeed })}
      />
      <PillRow
        title="How loud it talks"
        description="1× matches the rest of your computer."
        value={settings.agentVoiceVolume}
        options={VOLUMES}
        onChange={(agentVoiceVolume) => saveSettings({ agentVoiceVolume })}
      />
    </>
  );
}

function ReadAloud({ settings, saveSettings }: SettingsAccess) {
  return (
    <>
      <SettingsSectionTitle title="READ ALOUD" />
      <PillRow
        title="Which voice reads your books"
        description="Separate from the agent's voice. Nothing leaves this computer."
        value={settings.readVoice || DEFAULT_VOICE}
        options={ENGLISH_VOICES}
        onChange={(readVoice) => saveSettings({ readVoice })}
      />
      <ToggleRow
        title="Start reading as soon as something opens"
        description="Off, the reader opens on the first sentence and waits for play. On, it starts talking."
        enabled={settings.readOnOpen}
        onChange={(readOnOpen) => saveSettings({ readOnOpen })}
      />
      <ToggleRow
        title="Follow the voice down the page"
        description="Keeps the sentence being read in view. Never while paused."
        enabled={settings.readAutoScroll}
        onChange={(readAutoScroll) => saveSettings({ readAutoScroll })}
      />
      <ToggleRow
        title="Turn the page with the reading"
        description="Off, the voice carries on and the page stays where you put it."
        enabled={settings.readFollowPages}
        onChange={(readFollowPages) => saveSettings({ readFollowPages })}
      />
    </>
  );
}

export function AgentVoiceSettings(access: SettingsAccess) {
  return (
    <>
      <HowItSpeaks {...access} />
      <ReadAloud {...access} />
    </>
  );
}
