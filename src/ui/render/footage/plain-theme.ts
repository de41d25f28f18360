// The look of captions while the page has no stage to give them one.
import { buildStageTheme } from '../theme/stage-theme.ts';

export const PLAIN_THEME = buildStageTheme({ preset: 'clean_product' });
