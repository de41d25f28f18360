// The video page's stage, for tests and contact sheets to drive directly.
import { StagePlayer } from '../../../src/ui/render/stage/stage-player.ts';
import { loadStageFonts } from '../../../src/ui/render/theme/load-fonts.ts';
import { buildStageTheme } from '../../../src/ui/render/theme/stage-theme.ts';

const sampler = { StagePlayer, buildStageTheme, loadStageFonts };
Object.assign(globalThis, { sampler });

declare global {
  /** The stage that is shown. */
  var player: StagePlayer | undefined;
  var sampler: {
    StagePlayer: typeof StagePlayer;
    buildStageTheme: typeof buildStageTheme;
    loadStageFonts: typeof loadStageFonts;
  };
}
