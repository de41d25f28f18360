// Our three kinds of window in Electron's terms.
import type { BrowserWindowConstructorOptions } from 'electron';
import type { Rect } from '../../../shared/geometry/rect.ts';
import type { WindowOptions } from '../../windows.ts';
import { preloadFile } from '../built-files.ts';

const KINDS: Record<WindowOptions['kind'], BrowserWindowConstructorOptions> = {
  framed: { autoHideMenuBar: true },
  floating: {
    frame: false,
    transparent: true,
    backgroundColor: '#00000000',
    acceptFirstMouse: true,
    alwaysOnTop: true,
    skipTaskbar: true,
    hasShadow: false,
    resizable: false,
    minimizable: false,
    maximizable: false,
    fullscreenable: false,
  },
  alert: {
    frame: false,
    alwaysOnTop: true,
    resizable: false,
    movable: false,
    minimizable: false,
    maximizable: false,
    closable: false,
  },
  hidden: { frame: false, skipTaskbar: true },
};

/** Electron throws on a fraction of a pixel, and on a member that is present but undefined. */
export function wholePixels(area: Partial<Rect>): Partial<Rect> {
  const given = Object.entries(area).filter(([, value]) => Number.isFinite(value));
  return Object.fromEntries(given.map(([side, value]) => [side, Math.round(value)]));
}

export function browserWindowOptions(options: WindowOptions): BrowserWindowConstructorOptions {
  const { kind, minimumSize, title, backgroundColor, iconPath } = options;
  return {
    ...KINDS[kind],
    ...(kind === 'floating' && { movable: options.movable === true }),
    // Windows has these on every virtual desktop, and leaves them out of Alt+Tab.
    ...(kind === 'floating' && process.platform === 'win32' && { type: 'toolbar' }),
    ...wholePixels(options.bounds ?? {}),
    ...(minimumSize && { minWidth: minimumSize.width, minHeight: minimumSize.height }),
    ...(title && { title }),
    ...(backgroundColor && { backgroundColor }),
    ...(iconPath && { icon: iconPath }),
    show: false,
    focusable: options.focusable ?? (kind === 'framed' || kind === 'alert'),
    webPreferences: {
      ...(options.bridge !== false && { preload: preloadFile() }),
      contextIsolation: true,
      sandbox: true,
      nodeIntegration: false,
      // Floating and hidden pages record and play while nobody looks at them.
      backgroundThrottling: kind === 'framed',
      // An alarm sounds before anybody has touched its page.
      ...(kind === 'alert' && { autoplayPolicy: 'no-user-gesture-required' as const }),
    },
  };
}
