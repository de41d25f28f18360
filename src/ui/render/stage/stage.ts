// The stage as the page's sources of frames use it.
import type { StageKit } from '../sources/stage-kit.ts';
import { loadStageFonts } from '../theme/load-fonts.ts';
import { buildStageTheme } from '../theme/stage-theme.ts';
import { StagePlayer } from './stage-player.ts';

export const sceneStage: StageKit = {
  buildTheme: buildStageTheme,
  loadFonts: (theme) => loadStageFonts(theme),
  newPlayer: (container, options) => new StagePlayer(container, options),
};
