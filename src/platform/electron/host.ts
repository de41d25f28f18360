// The host that ships: a thin mapping of the platform onto Electron, with no logic of the program in it.
import { app, Menu } from 'electron';
import type { Platform } from '../platform.ts';
import { createElectronApp } from './app.ts';
import { electronBridge } from './bridge.ts';
import { electronClipboard } from './desktop/clipboard.ts';
import { electronDialogs } from './desktop/dialogs.ts';
import { electronImages } from './desktop/images.ts';
import { electronMenus } from './desktop/menus.ts';
import { electronScreen } from './desktop/screen.ts';
import {
  electronEncryption,
  electronNetwork,
  electronNotifications,
  electronPower,
  electronShell,
} from './desktop/services.ts';
import { electronStudio } from './studio.ts';
import { electronWindows } from './windows/windows.ts';
import { electronWorkers } from './workers.ts';

/** Must be called before Electron is ready, which is too late for the sandbox switch. */
export function createElectronHost(): Platform {
  app.enableSandbox();
  Menu.setApplicationMenu(null);
  return {
    app: createElectronApp(),
    bridge: electronBridge,
    clipboard: electronClipboard,
    dialogs: electronDialogs,
    encryption: electronEncryption,
    images: electronImages,
    menus: electronMenus,
    network: electronNetwork,
    notifications: electronNotifications,
    power: electronPower,
    screen: electronScreen,
    shell: electronShell,
    studio: electronStudio,
    windows: electronWindows,
    workers: electronWorkers,
  };
}
