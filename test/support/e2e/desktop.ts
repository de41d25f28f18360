// A desktop of a test's own: a display with a window manager, a home folder, and the user's hands and eyes.
import { type ChildProcess, execFile } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, mkdtempSync, readFileSync, realpathSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { promisify } from 'node:util';
import type { Point, Rect } from '../../../src/shared/geometry/rect.ts';
import { writeBrokenCodingTools } from '../processes/coding-tools.ts';
import { endProcess, processesUsing, spawnTied, until } from './processes.ts';

export const SCREEN = { width: 1440, height: 900 };

/** What is inherited from the machine. Proxies, keys and the user's own desktop are not. */
const INHERITED = ['PATH', 'TZ', 'DORVANE_CHROMIUM'];

/** Any name under .test is this computer, and no other name resolves. */
export const NO_OUTSIDE_HOSTS =
  '--host-resolver-rules=MAP *.test 127.0.0.1, MAP *.localhost 127.0.0.1, MAP * ~NOTFOUND, EXCLUDE 127.0.0.1';

/** Stands first on the PATH, so that no test opens a real browser. */
const RECORDING_OPENER = '#!/bin/sh\nprintf "%s\\n" "$1" >> "$HOME/../opened.txt"\n';

/** While it fills a pipe that nobody empties, ffmpeg hears no other signal. */
const endingOf = ({ spawnargs }: ChildProcess) => (spawnargs.includes('ffmpeg') ? 'SIGKILL' : 'SIGTERM');

export class Desktop {
  /** Holds `home`, `config` and `temp`, laid out as the fake host does. */
  readonly folder = realpathSync(mkdtempSync(path.join(tmpdir(), 'dorvane-e2e-')));
  readonly home = path.join(this.folder, 'home');
  readonly userData = path.join(this.folder, 'config/Dorvane');
  /** The whole environment of a program on this desktop. */
  readonly env: Record<string, string>;
  readonly #children: ChildProcess[] = [];
  #server: ChildProcess | undefined;

  static async start(): Promise<Desktop> {
    const desktop = new Desktop();
    try {
      await desktop.#startDisplay();
      return desktop;
    } catch (error) {
      await desktop.stop();
      throw error;
    }
  }

  private constructor() {
    const inside = (name: string) => path.join(this.folder, name);
    for (const name of [
      'bin',
      'temp',
      'config/Dorvane',
      'home/Desktop',
      'home/Documents',
      'home/Downloads',
    ]) {
      mkdirSync(inside(name), { recursive: true });
    }
    writeFileSync(inside('bin/xdg-open'), RECORDING_OPENER, { mode: 0o755 });
    writeBrokenCodingTools(inside('bin'));
    writeFileSync(inside('opened.txt'), '');
    this.env = {
      ...Object.fromEntries(
        INHERITED.flatMap((name) => (process.env[name] ? [[name, process.env[name]]] : [])),
      ),
      PATH: `${inside('bin')}${path.delimiter}${process.env.PATH}`,
      // Many copies run at once, and none may take the port of a real one.
      DORVANE_BRIDGE_PORT: '0',
      HOME: this.home,
      XDG_CONFIG_HOME: inside('config'),
      TMPDIR: inside('temp'),
      LANG: 'C.UTF-8',
      DBUS_SESSION_BUS_ADDRESS: 'disabled:',
    };
  }

  /** Runs a program on this desktop to its end, and gives what it printed. */
  async run(program: string, ...args: (string | number)[]): Promise<string> {
    const options = { env: this.env, timeout: 60_000, maxBuffer: 1 << 26 };
    return (await promisify(execFile)(program, args.map(String), options)).stdout;
  }

  /** Starts a program that ends with the desktop. */
  spawn(program: string, ...args: string[]): ChildProcess {
    const child = spawnTied(program, args, { env: this.env, stdio: ['pipe', 'pipe', 'ignore'] }, 'TERM');
    this.#children.push(child);
    return child;
  }

  /** Real keys and mouse: `xdotool('keydown', 'Control_R')`, `xdotool('mousemove', 10, 20, 'click', 1)`. */
  async xdotool(...args: (string | number)[]): Promise<string> {
    return (await this.run('xdotool', ...args)).trim();
  }

  /** Where the program's window of that name shows on the screen; undefined while it does not. */
  async windowBounds(name: string): Promise<Rect | undefined> {
    const id = await this.windowId(name);
    const info = id && (await this.run('xwininfo', '-id', id).catch(() => ''));
    if (!info) return undefined;
    const read = (label: string) => Number(new RegExp(`${label}: +(-?\\d+)`).exec(info)?.[1]);
    return {
      x: read('Absolute upper-left X'),
      y: read('Absolute upper-left Y'),
      width: read('Width'),
      height: read('Height'),
    };
  }

  async isShown(name: string): Promise<boolean> {
    return (await this.windowId(name)) !== undefined;
  }

  /** The X id of the program's window of that name, while it shows. */
  async windowId(name: string): Promise<string | undefined> {
    const found = await this.xdotool('search', '--onlyvisible', '--classname', `^${name}$`).catch(() => '');
    return found.split('\n')[0] || undefined;
  }

  /** The X id of the window that has the keyboard. */
  focusedWindow(): Promise<string> {
    return this.xdotool('getwindowfocus', '-f');
  }

  clipboardText(): Promise<string> {
    return this.run('xclip', '-selection', 'clipboard', '-o').catch(() => '');
  }

  /** Copies as another program would. */
  async copy(content: string | Uint8Array, type = 'UTF8_STRING'): Promise<void> {
    const file = path.join(this.folder, `copied-${this.#children.length}`);
    writeFileSync(file, content);
    this.spawn('xclip', '-quiet', '-selection', 'clipboard', '-t', type, file);
    const isOffered = `xclip -selection clipboard -t "$0" -o | cmp -s - "$1"`;
    await until('the copy', () =>
      this.run('sh', '-c', isOffered, type, file).then(
        () => true,
        () => false,
      ),
    );
  }

  /** The addresses and paths that were handed to the desktop to open, oldest first. */
  opened(): string[] {
    return readFileSync(path.join(this.folder, 'opened.txt'), 'utf8').split('\n').filter(Boolean);
  }

  /** The whole screen, floating panels included. */
  async screenshot(file: string): Promise<void> {
    mkdirSync(path.dirname(file), { recursive: true });
    await this.run('import', '-silent', '-window', 'root', file);
  }

  /** A screen pixel's colour, as "RRGGBB". */
  async colourAt({ x, y }: Point): Promise<string> {
    const listing = await this.run(
      'import',
      '-silent',
      '-window',
      'root',
      '-crop',
      `1x1+${x}+${y}`,
      '-depth',
      8,
      'txt:-',
    );
    return /#([\dA-F]{6})/.exec(listing)?.[1] ?? '';
  }

  /** The X server goes, as it does when the user logs out. */
  async endDisplay(): Promise<void> {
    if (this.#server) await endProcess(this.#server);
  }

  async stop(): Promise<void> {
    for (const child of this.#children.toReversed()) await endProcess(child, endingOf(child));
    await until("the desktop's processes to end", () => {
      const left = processesUsing(this.folder);
      for (const pid of left) {
        try {
          process.kill(pid, 'SIGKILL');
        } catch {
          // It has just ended.
        }
      }
      return left.length === 0;
    });
    rmSync(this.folder, { recursive: true, force: true, maxRetries: 5 });
  }

  async #startDisplay(): Promise<void> {
    // Xvfb picks a free display number itself, and prints it when it is ready.
    const server = this.spawn(
      'Xvfb',
      '-displayfd',
      '1',
      '-screen',
      '0',
      `${SCREEN.width}x${SCREEN.height}x24`,
      '-nolisten',
      'tcp',
      '-noreset',
    );
    this.#server = server;
    const failed = once(server, 'exit').then(() => [undefined]);
    const [number] = await Promise.race([once(server.stdout!, 'data'), failed]);
    if (!number) throw new Error('Xvfb did not start. `npm run setup -- --tests` installs it.');
    this.env.DISPLAY = `:${String(number).trim()}`;
    // The start-up command runs once the manager is at work.
    const settings = ['--config-file', this.#managerSettings()];
    const manager = this.spawn('openbox', '--sm-disable', ...settings, '--startup', 'echo ready');
    await Promise.race([once(manager.stdout!, 'data'), once(manager, 'exit')]);
    if (manager.exitCode !== null) throw new Error('openbox did not start.');
  }

  /** Without shortcuts of its own: letting go of Ctrl+Alt+Space can pass for Alt+Space, which opens a menu. */
  #managerSettings(): string {
    const file = path.join(this.folder, 'openbox.xml');
    const usual = readFileSync('/etc/xdg/openbox/rc.xml', 'utf8');
    writeFileSync(file, usual.replace(/<keyboard>[^]*<\/keyboard>/, '<keyboard/>'));
    return file;
  }
}
