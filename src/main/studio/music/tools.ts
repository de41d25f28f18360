// The agent's way to the user's liked songs.
import { said } from '../../../shared/language/said.ts';
import { confirmed, verifiedBy } from '../../agent/tools/checked.ts';
import { timed } from '../../abilities/desktop/tools/app-tools.ts';
import { fail, failed } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { capabilityOn } from '../../core/machine/capabilities.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { getSettings } from '../../core/store/settings.ts';
import { playFavorites } from './playing/favorites.ts';

export const favoritesTool: Tool = timed({
  name: 'music.favorites',
  summary: serverPrompt('tool.music.favorites', 1),
  args: '{}',
  step: 'put your liked songs on',
  actionClass: 'write',
  lane: 'foreground',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  ...verifiedBy('the media session is asked what plays', async (_, { progress, signal }) => {
    progress(said('Putting your music on'));
    const { songPlayer, songPlayWhere } = getSettings();
    const result = await playFavorites({
      player: songPlayer,
      where: songPlayWhere === 'browser' ? 'browser' : 'app',
      canDriveApps: capabilityOn('app-control'),
      signal,
    });
    return result.ok ? confirmed(result.message) : failed(fail('INTERNAL', result.message));
  }),
});
