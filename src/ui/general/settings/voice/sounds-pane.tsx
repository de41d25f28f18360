// Settings > Sounds: the cues, and what happens to other audio while the microphone is open.
import { Play } from 'lucide-react';
import { useState } from 'react';
import { soundPrefsFrom } from '../../../../shared/audio/earcons.ts';
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { Slider } from '../../../kit/controls/fields.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { PaneRows, SettingRow } from '../../../kit/settings/pane-rows.tsx';
import { SettingsRow, SettingsSectionTitle } from '../../../kit/settings/settings-rows.tsx';
import { applySoundSettings, playEarcon } from '../../../kit/sound/cue-player.ts';
import { Percentage } from '../pane-parts.tsx';
import styles from '../panes.module.css';

export function SoundsPane(access: SettingsAccess) {
  const { settings, saveSettings } = access;
  return (
    <PaneRows pane="sounds" more={<QuietRows {...access} />}>
      <VolumeSlider
        value={soundPrefsFrom(settings).volume}
        disabled={!settings.dictationSounds}
        onChange={(soundVolume) => saveSettings({ soundVolume })}
      />
    </PaneRows>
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
  const { label, min, max, step } = SETTING_RECORDS.soundVolume;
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
          label={t(label)}
          {...{ min, max, step }}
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

function QuietRows(access: SettingsAccess) {
  const isPossible = !usePlatformCapabilities().missing('media-session');
  const { muteMusicWhileDictating, dictationAudio } = access.settings;
  const leftAlone =
    dictationAudio === 'off' ? 'Pauses nothing: “How quiet” is set to “Leave it alone”.' : undefined;
  return (
    <>
      <SettingsSectionTitle title="WHILE YOU TALK" />
      <SettingRow of="muteMusicWhileDictating" detail={leftAlone} />
      {isPossible && muteMusicWhileDictating && <SettingRow of="dictationAudio" />}
    </>
  );
}
