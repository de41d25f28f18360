// Settings > Agent: whether and where a song is put on once Dorvane has named it, and how songs are looked up.
import { PLAYER_LABEL, type SongPlayer } from '../../../../shared/song/players.ts';
import { ServiceMark } from '../../../kit/brand/service-mark.tsx';
import { Chip } from '../../../kit/controls/chips.tsx';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingRow } from '../../../kit/settings/pane-rows.tsx';
import { SettingsRow, SettingsSectionTitle } from '../../../kit/settings/settings-rows.tsx';
import { Note, PillChoice } from '../pane-parts.tsx';
import { MusicFolder } from './music-folder.tsx';

const PLACES = [
  { id: 'app', label: phrase('In the desktop app') },
  { id: 'browser', label: phrase('In my browser') },
] as const;

const isPlayer = (id: string): id is SongPlayer => Object.hasOwn(PLAYER_LABEL, id);
const PLAYERS = Object.keys(PLAYER_LABEL).filter(isPlayer);

function PlayerChips({ settings, saveSettings }: SettingsAccess) {
  const t = useTranslate();
  const chosen = settings.songPlayer ?? 'spotify';
  return (
    <>
      <p>{t('Which service')}</p>
      <Row role="group" aria-label={t('Which service')}>
        {PLAYERS.map((id) => (
          <Chip key={id} selected={id === chosen} onClick={() => saveSettings({ songPlayer: id })}>
            <ServiceMark id={id} size={14} />
            {PLAYER_LABEL[id]}
          </Chip>
        ))}
      </Row>
    </>
  );
}

function SongPlayerSettings(access: SettingsAccess) {
  const t = useTranslate();
  const { os, missing } = usePlatformCapabilities();
  const { settings, saveSettings } = access;
  const where = settings.songPlayWhere ?? 'app';
  if (missing('app-control')) {
    return (
      <SettingsRow
        title="Where a song plays"
        description={t(
          'To put on a song, Dorvane opens the web player in your browser and clicks the result. Playing in the desktop app is not on {os} yet.',
          { os: os === 'linux' ? 'Linux' : t('this system') },
        )}
      >
        <PlayerChips {...access} />
      </SettingsRow>
    );
  }
  return (
    <SettingsRow
      title="Where a song plays"
      description="Where Dorvane puts on a song that it has named. In the desktop app it opens the track and presses play itself — the same way you would, with the pointer if the button will not respond any other way. In the browser it opens the web player and clicks the result. It always checks Windows afterwards to see what is actually coming out of the speakers, and tells you if something else is."
    >
      <PillChoice
        label={t('Where a song plays')}
        value={where}
        choices={PLACES}
        onChange={(songPlayWhere) => saveSettings({ songPlayWhere })}
      />
      <PlayerChips {...access} />
      {settings.songPlayer === 'youtube' && where === 'app' && (
        <Note>
          {t(
            'YouTube has no desktop app to drive, so this one opens in your browser whatever is chosen above.',
          )}
        </Note>
      )}
    </SettingsRow>
  );
}

export function SongSettings(access: SettingsAccess) {
  const { missing } = usePlatformCapabilities();
  return (
    <>
      <SettingsSectionTitle title="NAMING SONGS" />
      <SongPlayerSettings {...access} />
      <SettingRow
        of="songAutoPlay"
        detail={
          missing('media-session')
            ? phrase('After "This is…", put the song on. Say "don\'t play it" to skip once.')
            : undefined
        }
      />
      <SettingRow of="songWebLookup" />
      <MusicFolder {...access} />
    </>
  );
}
