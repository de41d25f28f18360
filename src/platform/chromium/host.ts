// The Chromium host: Node, the system's Chromium and an X display, or no display at all. See docs/platform/chromium-host.md.
import path from 'node:path';
import { errorMessage } from '../../shared/basics/errors.ts';
import type { Platform } from '../platform.ts';
import { findChromium } from '../installed-chromium.ts';
import { createEncryption } from './desktop/encryption.ts';
import { sessionNetwork } from './desktop/network.ts';
import { nominalScreen, privateClipboard } from './desktop/no-display.ts';
import { SessionPower } from './desktop/power.ts';
import { xdgShell } from './desktop/shell.ts';
import { skiaImages } from './images.ts';
import { ChromiumApp } from './life-cycle/app.ts';
import { findPaths } from './life-cycle/paths.ts';
import { ChromiumWorkers } from './life-cycle/workers.ts';
import { PageServer } from './pages/page-server.ts';
import { createDialogs } from './prompts/dialogs.ts';
import { createMenus } from './prompts/menus.ts';
import { createNotifications } from './prompts/notifications.ts';
import { ChromiumStudio } from './studio/studio.ts';
import { ChromiumWindows } from './windows/windows.ts';
import { openDesktop, type XDesktop } from './x11/desktop.ts';

export interface HostOptions {
  /** The project's folder, with the build in `dist`. */
  root: string;
  args: readonly string[];
  exit(code: number): void;
}

async function findDesktop(display: string | undefined): Promise<XDesktop | undefined> {
  if (!display) return undefined;
  try {
    return await openDesktop(display);
  } catch (error) {
    console.warn(`[chromium] the display ${display} cannot be used: ${errorMessage(error)}`);
    return undefined;
  }
}

/** Rejects when there is no Chromium. The browser itself starts beside the program. */
export async function createChromiumHost({ root, args, exit }: HostOptions): Promise<Platform> {
  findChromium();
  const paths = findPaths(root);
  const server = new PageServer(root);
  const [desktop] = await Promise.all([
    findDesktop(process.env.DISPLAY),
    server.start(path.join(paths.userData, 'chromium', 'page-port')),
  ]);
  const screen = desktop?.screen ?? nominalScreen;
  const windows = new ChromiumWindows({
    userData: paths.userData,
    server,
    screen,
    desktop,
    showsLog: !args.includes('--quiet'),
  });
  const studio = new ChromiumStudio(paths.userData, server, windows.policy);
  const workers = new ChromiumWorkers(root);
  const power = new SessionPower(
    () => desktop?.screen.idleSeconds() ?? 0,
    () => desktop?.x.client.ForceScreenSaver(0),
  );
  power.start();

  async function shutDown(): Promise<void> {
    power.stop();
    await Promise.all([windows.closeAll(), studio.close()]);
    server.stop();
    desktop?.screen.stop();
    desktop?.x.close();
  }

  // In one step with the exit, so that nobody sees a worker end and starts it again.
  function exitWithWorkers(code: number): void {
    workers.killAll();
    exit(code);
  }

  const app = new ChromiumApp({
    paths,
    args,
    begin: windows.launchBrowser,
    invitation: windows.invitation,
    shutDown,
    exit: exitWithWorkers,
  });
  desktop?.x.onLost(() => app.quit());
  return {
    app,
    bridge: { serve: windows.serve },
    clipboard: desktop?.clipboard ?? privateClipboard(),
    dialogs: createDialogs(windows, paths.home),
    encryption: createEncryption(paths.userData),
    images: skiaImages,
    menus: createMenus(windows, screen),
    network: sessionNetwork,
    notifications: createNotifications(windows, screen),
    power,
    screen,
    shell: xdgShell,
    studio,
    windows,
    workers,
  };
}
