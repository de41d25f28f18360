// Everything that the features give the shell to show.
import type { ShellViews } from '../shell/views.ts';
import { FRAME_VIEWS } from './frame-views.ts';
import { PAGE_VIEWS } from './pages.ts';
import { SETTINGS_BLOCKS } from './settings-blocks.ts';
import { WINDOW_VIEWS } from './windows.ts';

export const VIEWS: ShellViews = {
  pages: PAGE_VIEWS,
  windows: WINDOW_VIEWS,
  frame: FRAME_VIEWS,
  settingsBlocks: SETTINGS_BLOCKS,
};
