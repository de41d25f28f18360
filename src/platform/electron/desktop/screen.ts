// Displays, the pointer and screen capture.
import { desktopCapturer, screen, systemPreferences } from 'electron';
import { roundPoint } from '../../../shared/geometry/rect.ts';
import type { Display, Screen } from '../../screen.ts';
import { pictureOrNull } from './images.ts';

function displayOf({ id, bounds, workArea, scaleFactor }: Electron.Display): Display {
  return { id, bounds, workArea, scaleFactor };
}

/** macOS speaks in logical pixels throughout, and has no conversion. */
const HAS_PHYSICAL_PIXELS = process.platform !== 'darwin';

export const electronScreen: Screen = {
  displays: () => screen.getAllDisplays().map(displayOf),
  primaryDisplay: () => displayOf(screen.getPrimaryDisplay()),
  displayNearest: (point) => displayOf(screen.getDisplayNearestPoint(roundPoint(point))),
  onDisplaysChanged(listener) {
    const changed = () => listener();
    screen.on('display-added', changed).on('display-removed', changed).on('display-metrics-changed', changed);
    return () =>
      void screen
        .off('display-added', changed)
        .off('display-removed', changed)
        .off('display-metrics-changed', changed);
  },
  pointer: () => screen.getCursorScreenPoint(),
  prefersReducedMotion: () => systemPreferences.getAnimationSettings().prefersReducedMotion,
  toLogical: (point) => (HAS_PHYSICAL_PIXELS ? screen.screenToDipPoint(roundPoint(point)) : point),
  toPhysical: (point) => (HAS_PHYSICAL_PIXELS ? screen.dipToScreenPoint(roundPoint(point)) : point),
  listsMinimised: false,
  async captureSources(kinds, { width, height } = { width: 0, height: 0 }) {
    const thumbnailSize = { width: Math.round(width), height: Math.round(height) };
    const sources = await desktopCapturer.getSources({ types: kinds, thumbnailSize });
    return sources.map((source) => ({
      id: source.id,
      name: source.name,
      displayId: source.display_id ? Number(source.display_id) : undefined,
      thumbnail: pictureOrNull(source.thumbnail),
    }));
  },
};
