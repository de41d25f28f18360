// Settings > Sounds: the cues, and what happens to other audio while the microphone is open.
import { Play } from 'lucide-react';
import { useState } from 'react';
import { soundPrefsFrom } from '../../../../shared/audio/earcons.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Slider } from '../../../kit/controls/fields.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import {
  ChoiceRow,
  MoreSettingsFold,
  SettingsInfoRow,
  SettingsRow,
  SettingsSectionTitle,
  ToggleRow,
} from '../../../kit/settings/settings-rows.tsx';
import { applySoundSettings, playEarcon } from '../../../kit/sound/cue-player.ts';
import { Percentage } from '../pane-parts.tsx';
import styles from '../panes.module.css';

export function SoundsPane(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  return (
    <>
      <ToggleRow
        title="Sounds"
        description="A tone when it starts listening, one when it stops, and a low one when something needs doing again."
        enabled={settings.dictationSounds}
        onChange={(dictationSounds) => saveSettings({ dictationSounds })}
      />
      <VolumeSlider
        value={soundPrefsFrom(settings).volume}
        disabled={!settings.dictationSounds}
        onChange={(soundVolume) => saveSettings({ soundVolume })}
      />
      <MoreSettingsFold>
        <SettingsSectionTitle title="WHILE YOU TALK" />
        <QuietRows {...access} />
      </MoreSettingsFold>
    </>
  );
}

/** Stores on release, so that a level can be tried before it is kept. */
function VolumeSlider({
  value,
  disabled,
  onChange,
}: {
  value: number;
  disabled: boolean;
  onChange: (volume: number) => void;
}) {
  const t = useTranslate();
  const [local, setLocal] = useState({ stored: value, volume: value });
  if (local.stored !== value) setLocal({ stored: value, volume: value });
  const { volume } = local;

  function store(): void {
    if (volume !== value) onChange(volume);
  }

  function play(): void {
    applySoundSettings({ dictationSounds: true, soundVolume: volume });
    playEarcon('start', true);
  }

  const control = (
    <>
      <Percentage of={volume} />
      <Button size="sm" icon={Play} disabled={disabled} onClick={play}>
        {t('Play')}
      </Button>
    </>
  );
  return (
    <div className={disabled ? styles.dimmed : undefined} aria-disabled={disabled}>
      <SettingsRow
        title="Volume"
        description="Half-way is the level the tones were made at."
        control={control}
      >
        <Slider
          label={t('Sound volume')}
          min={0}
          max={1}
          step={0.05}
          value={volume}
          disabled={disabled}
          onChange={(moved) => setLocal({ stored: value, volume: moved })}
          onPointerUp={store}
          onKeyUp={store}
          onBlur={store}
        />
      </SettingsRow>
    </div>
  );
}

function QuietRows({ settings, saveSettings }: SettingsAccess) {
  const reason = usePlatformCapabilities().missing('media-session');
  if (reason) return <SettingsInfoRow title="Quieten the machine while talking" description={reason} />;
  return (
    <>
      <ToggleRow
        title="Quieten the machine while talking"
        description="Pauses what's playing while the microphone is open, then carries on where it was."
        enabled={settings.muteMusicWhileDictating}
        onChange={(muteMusicWhileDictating) => saveSettings({ muteMusicWhileDictating })}
      />
      {settings.muteMusicWhileDictating && (
        <ChoiceRow
          title="How quiet"
          description="Pause and mute also silences games, calls and chimes. The volume comes back when you stop."
          value={settings.dictationAudio}
          options={[
            { value: 'pause', label: 'Pause playback' },
            { value: 'pause-and-mute', label: 'Pause and mute' },
            { value: 'off', label: 'Leave it alone' },
          ]}
          onChange={(dictationAudio) => saveSettings({ dictationAudio })}
        />
      )}
    </>
  );
}
