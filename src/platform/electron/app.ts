// The program's identity, folders and life cycle under Electron.
import { app, systemPreferences } from 'electron';
import { Emitter } from '../../shared/basics/emitter.ts';
import { asRecord, asStrings } from '../../shared/basics/records.ts';
import type { App } from '../app.ts';
import { findPaths } from './paths.ts';

type QuitListener = () => void | Promise<void>;

const loginItem: App['loginItem'] = {
  get(args) {
    const found = app.getLoginItemSettings({ path: process.execPath, args });
    const blocked = process.platform === 'win32' && found.openAtLogin && !found.executableWillLaunchAtLogin;
    return { openAtLogin: found.openAtLogin, args, blocked };
  },
  set({ openAtLogin, args }) {
    const program = { path: process.execPath };
    // Left out, it would switch on again what the user has switched off in Task Manager.
    const enabled =
      process.platform !== 'win32' ||
      app.getLoginItemSettings(program).launchItems.every((item) => item.enabled);
    app.setLoginItemSettings({ ...program, openAtLogin, args, enabled });
  },
};

/** Electron does not wait for anything at quit, so every request is stopped and carried out here instead. */
function takeOverQuitting(listeners: Set<QuitListener>): void {
  async function quitInOrder(): Promise<void> {
    for (const listener of listeners) {
      try {
        await listener();
      } catch (error) {
        console.error('[quit] a listener failed:', error);
      }
    }
    app.exit(0);
  }
  // Electron turns SIGINT and SIGTERM into this event as well.
  app.on('before-quit', (event) => {
    event.preventDefault();
    void quitInOrder();
  });
  // On Windows it does not: there Ctrl+C and a closed console would end the process at once.
  if (process.platform === 'win32') {
    for (const signal of ['SIGINT', 'SIGBREAK', 'SIGHUP'] as const) process.on(signal, () => app.quit());
  }
  // Windows logs off without it.
  app.on('browser-window-created', (_event, created) => created.on('session-end', () => app.quit()));
  // Without a listener, closing the last window would quit.
  app.on('window-all-closed', () => {});
}

export function createElectronApp(): App {
  const args = process.argv.slice(process.defaultApp ? 2 : 1);
  const quitListeners = new Set<QuitListener>();
  const secondInstances = new Emitter<[string[]]>();
  takeOverQuitting(quitListeners);
  // The `argv` of this event is reordered and added to; the data of the lock request comes as it was sent.
  app.on('second-instance', (_event, _argv, _folder, data) =>
    secondInstances.emit(asStrings(asRecord(data).args)),
  );

  return {
    host: 'electron',
    os: process.platform,
    version: app.getVersion(),
    isPackaged: app.isPackaged,
    args,
    paths: findPaths(),
    locale: () => app.getPreferredSystemLanguages()[0] ?? 'en-US',
    whenReady: () => app.whenReady(),
    requestSingleInstance: async () => app.requestSingleInstanceLock({ args }),
    onSecondInstance: secondInstances.on,
    registerUrlScheme(scheme) {
      // Started from its sources, the program is Electron's own, and has to be told which one to run.
      const command: [string?, string[]?] = process.defaultApp ? [process.execPath, [app.getAppPath()]] : [];
      return (
        app.isDefaultProtocolClient(scheme, ...command) || app.setAsDefaultProtocolClient(scheme, ...command)
      );
    },
    setAppId: process.platform === 'win32' ? (id) => app.setAppUserModelId(id) : undefined,
    loginItem: process.platform === 'linux' ? null : loginItem,
    microphoneAccess: () =>
      process.platform === 'linux' ? 'granted' : systemPreferences.getMediaAccessStatus('microphone'),
    isTrustedAccessibilityClient: (prompt) => systemPreferences.isTrustedAccessibilityClient(prompt),
    quit: () => app.quit(),
    onQuit(listener) {
      quitListeners.add(listener);
      return () => void quitListeners.delete(listener);
    },
    exit: (code) => app.exit(code),
    relaunch: (newArgs) =>
      app.relaunch(newArgs && { args: process.defaultApp ? [app.getAppPath(), ...newArgs] : newArgs }),
  };
}
