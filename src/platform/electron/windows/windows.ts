// Making windows, and putting every page's requests before the policy.
import { app, session, webContents, type WebContents } from 'electron';
import type { PagePolicy, WindowOptions, Windows } from '../../windows.ts';
import { bundleUrl } from '../built-files.ts';
import { LastingPanel } from './lasting-panel.ts';
import { browserWindowOptions } from './window-options.ts';
import { allWindows, ElectronWindow, onWindowShown, windowShowing } from './window.ts';

function guardPage(page: WebContents, policy: PagePolicy): void {
  // Fires for the main frame too, and never for a load that the main process asked for.
  page.on('will-frame-navigate', (event) => {
    if (!policy.mayNavigate(event.url, windowShowing(page))) event.preventDefault();
  });
  page.on('will-attach-webview', (event) => {
    event.preventDefault();
    policy.onEmbedRequest?.();
  });
  page.setWindowOpenHandler(({ url }) => {
    policy.onWindowRequest(url);
    return { action: 'deny' };
  });
}

function setPolicy(policy: PagePolicy): void {
  for (const page of webContents.getAllWebContents()) guardPage(page, policy);
  app.on('web-contents-created', (_event, page) => guardPage(page, policy));
  session.defaultSession.setPermissionRequestHandler((page, permission, answer, details) =>
    answer(policy.mayUse(permission, details.requestingUrl || page.getURL())),
  );
  session.defaultSession.setPermissionCheckHandler((_page, permission, origin) =>
    policy.mayUse(permission, origin),
  );
  session.defaultSession.setDisplayMediaRequestHandler((_request, answer) => {
    const chosen = policy.displaySource?.() ?? Promise.resolve(null);
    void chosen.then((video) => answer(video && { video, audio: 'loopback' }));
  });
}

function createWindow(options: WindowOptions): ElectronWindow {
  const isPanel = options.kind === 'floating' && !options.focusable;
  const Kind = isPanel && process.platform === 'win32' ? LastingPanel : ElectronWindow;
  return new Kind(options, browserWindowOptions(options));
}

export const electronWindows: Windows = {
  create: createWindow,
  all: allWindows,
  bundleUrl,
  setPolicy,
  onShown: onWindowShown,
};
