// Settings > Agent: the folder of the user's own music, whose songs Dorvane then names by itself.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import type { SettingsAccess } from '../../../kit/data/use-settings.ts';
import { useEvery } from '../../../kit/data/use-timers.ts';
import { useIncognito } from '../../../kit/incognito/incognito.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Row } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { Note } from '../pane-parts.tsx';

export function MusicFolder({ updateSettings }: Pick<SettingsAccess, 'updateSettings'>) {
  const t = useTranslate();
  const [isIncognito] = useIncognito();
  const { data: library, set, reload } = useBridgeData(() => dorvane.song.library(), { onFocus: true });
  const choose = useAction(async () => set(await dorvane.song.pickLibrary()));
  const lookAgain = useAction(async () => set(await dorvane.song.indexLibrary()));
  const stopUsing = useAction(async () => {
    await updateSettings({ songLibraryFolder: '' });
    reload();
  });
  useEvery(SECOND_MS, reload, library?.indexing === true);
  if (!library) return null;

  const { folder, tracks, indexing, done, total } = library;
  const error = choose.error ?? lookAgain.error ?? stopUsing.error;
  return (
    <SettingsRow
      title="Your own music"
      description="Dorvane listens to the songs in a folder of yours once, on this computer. Then it can name them without asking anybody. Those with little accompaniment it knows even when you hum them."
    >
      {folder && (
        <Note>
          {t('Songs known from {folder}: {n}', { folder, n: tracks })}{' '}
          {indexing && total > 0 && t('Listening: {done} of {total}', { done, total })}
        </Note>
      )}
      <Row>
        <Button size="sm" busy={choose.busy} onClick={choose.run}>
          {t(folder ? 'Another folder' : 'Choose a folder')}
        </Button>
        {folder && (
          <>
            <Button size="sm" disabled={indexing || isIncognito} onClick={lookAgain.run}>
              {t('Look for new songs')}
            </Button>
            <Button size="sm" variant="ghost" onClick={stopUsing.run}>
              {t('Stop using it')}
            </Button>
          </>
        )}
      </Row>
      {error && <Notice tone="danger">{t(error)}</Notice>}
    </SettingsRow>
  );
}
