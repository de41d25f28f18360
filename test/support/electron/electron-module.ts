// Stands in for the `electron` module in unit tests, as far as the host's windows and life cycle use it. It follows the
// package's types, keeps the state that the host reads back, and records what it was asked to do.
import { EventEmitter } from 'node:events';
import type * as Electron from 'electron';

type Options = Electron.BrowserWindowConstructorOptions;

class Page extends EventEmitter {
  readonly scripts: string[] = [];
  url = '';
  setWindowOpenHandler(): void {}
  send(): void {}
  isCrashed = () => false;
  executeJavaScript = async (script: string) => void this.scripts.push(script);

  load(url: string): void {
    this.url = url;
    this.emit('did-navigate');
    this.emit('did-finish-load');
  }
}

type WindowCalls = Pick<
  Electron.BrowserWindow,
  | 'destroy'
  | 'focus'
  | 'getBounds'
  | 'getNativeWindowHandle'
  | 'hide'
  | 'isDestroyed'
  | 'isFocusable'
  | 'isFocused'
  | 'isMinimized'
  | 'isVisible'
  | 'loadURL'
  | 'flashFrame'
  | 'maximize'
  | 'minimize'
  | 'moveTop'
  | 'setAlwaysOnTop'
  | 'setBounds'
  | 'setContentProtection'
  | 'setFocusable'
  | 'setIgnoreMouseEvents'
  | 'setOpacity'
  | 'setSkipTaskbar'
  | 'setVisibleOnAllWorkspaces'
  | 'show'
  | 'showInactive'
>;

/** The second monitor lies to the right of the first. */
const scaleAt = (x: number) => (x < 1920 ? 1 : 1.5);

export class BrowserWindow extends EventEmitter implements WindowCalls {
  static readonly created: BrowserWindow[] = [];
  readonly webContents = new Page();
  /** The name and arguments of each call that changes the window, oldest first. */
  readonly calls: unknown[][] = [];
  readonly options: Options;
  #bounds: Electron.Rectangle;
  #visible = false;
  #focusable: boolean;
  #destroyed = false;

  constructor(options: Options = {}) {
    super();
    this.options = options;
    const { x = 0, y = 0, width = 800, height = 600 } = options;
    this.#bounds = { x, y, width, height };
    this.#focusable = options.focusable !== false;
    BrowserWindow.created.push(this);
  }

  getNativeWindowHandle = () => Buffer.from([BrowserWindow.created.indexOf(this), 0, 1, 0, 0, 0, 0, 0]);
  isDestroyed = () => this.#destroyed;
  isVisible = () => this.#visible;
  isFocusable = () => this.#focusable;
  isFocused = () => false;
  isMinimized = () => false;
  getBounds = () => ({ ...this.#bounds });
  loadURL = async (url: string) => this.webContents.load(url);
  setAlwaysOnTop = (...args: unknown[]) => this.#record('setAlwaysOnTop', args);
  setContentProtection = (...args: unknown[]) => this.#record('setContentProtection', args);
  setIgnoreMouseEvents = (...args: unknown[]) => this.#record('setIgnoreMouseEvents', args);
  setOpacity = (...args: unknown[]) => this.#record('setOpacity', args);
  setSkipTaskbar = (...args: unknown[]) => this.#record('setSkipTaskbar', args);
  setVisibleOnAllWorkspaces = (...args: unknown[]) => this.#record('setVisibleOnAllWorkspaces', args);
  moveTop = () => this.#record('moveTop');
  minimize = () => this.#record('minimize');
  maximize = () => this.#record('maximize');
  flashFrame = () => this.#record('flashFrame');
  focus = () => this.#record('focus');

  /** Between monitors of different scales, Windows gives a window the size that it would have had on the old one. */
  setBounds(bounds: Partial<Electron.Rectangle>): void {
    const from = scaleAt(this.#bounds.x);
    Object.assign(this.#bounds, bounds);
    this.#bounds.width *= from / scaleAt(this.#bounds.x);
  }

  setFocusable(focusable: boolean): void {
    this.#focusable = focusable;
    this.#record('setFocusable', [focusable]);
  }

  show(): void {
    this.#visible = true;
    this.#record('show');
  }

  showInactive(): void {
    this.#visible = true;
    this.#record('showInactive');
  }

  hide(): void {
    this.#visible = false;
    this.#record('hide');
  }

  destroy(): void {
    this.#destroyed = true;
    this.emit('closed');
  }

  #record(name: string, args: unknown[] = []): void {
    this.calls.push([name, ...args]);
  }
}

class App extends EventEmitter {
  exitCode: number | undefined;
  isPackaged = true;
  enableSandbox(): void {}
  commandLine = { appendSwitch(): void {} };
  getVersion = () => '1.0.0';
  getAppPath = () => '/opt/dorvane/resources/app.asar';
  getPath = (name: string) => `${process.env.DORVANE_TEST_FOLDER}/${name}`;
  exit = (code = 0) => void (this.exitCode = code);
  /** The program's entry among those that Windows starts at login. */
  login: Electron.Settings = {};
  setLoginItemSettings = (settings: Electron.Settings) => void (this.login = settings);
  getLoginItemSettings = () => ({ launchItems: this.login.openAtLogin ? [this.login] : [] });

  /** As Electron does it: it goes through with it unless the event is prevented. */
  quit(): void {
    let prevented = false;
    this.emit('before-quit', { preventDefault: () => (prevented = true) });
    if (!prevented) this.exit();
  }
}

export const app = new App();
/** A system that refuses every notification. */
export class Notification extends EventEmitter {
  static isSupported = () => true;
  show = () => void this.emit('failed', {}, 'Notifications are switched off.');
}

const display = { id: 1, workArea: { x: 0, y: 0, width: 1920, height: 1040 } };
export const screen = { getPrimaryDisplay: () => display };

export const Menu = { setApplicationMenu(): void {} };
export const ipcMain = new EventEmitter();

/** What the system clipboard offers. */
export const offered: string[] = [];
export const clipboard = {
  text: '',
  writeText: async (text: string) => void (clipboard.text = text),
  readText: async () => clipboard.text,
  read: async () => [{ types: [...offered] }],
};
