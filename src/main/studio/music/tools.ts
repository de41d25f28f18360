// The agent's way to the user's liked songs.
import { said } from '../../../shared/language/said.ts';
import { timed } from '../../abilities/desktop/tools/app-tools.ts';
import { verifiedBy } from '../../agent/reasoning/goal/coverage.ts';
import { fail, failed, succeeded } from '../../agent/tools/failure.ts';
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
  verifier: verifiedBy('the media session is asked what plays'),
  lane: 'foreground',
  paths: 'none',
  ...KEEPS_TO_ITSELF,
  async run(_, { progress, signal }) {
    progress(said('Putting your music on'));
    const { songPlayer, songPlayWhere } = getSettings();
    const result = await playFavorites({
      player: songPlayer,
      where: songPlayWhere === 'browser' ? 'browser' : 'app',
      canDriveApps: capabilityOn('app-control'),
      signal,
    });
    return result.ok ? succeeded(result.message) : failed(fail('INTERNAL', result.message));
  },
});
