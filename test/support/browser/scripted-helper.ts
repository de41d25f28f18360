// A stand-in for the extension on a real socket, for tests that need a helper but no browser.
import { once } from 'node:events';
import { WebSocket } from 'ws';
import { errorMessage } from '../../../src/shared/basics/errors.ts';
import { asRecord, type UnknownRecord } from '../../../src/shared/basics/records.ts';

export const SCRIPTED_EXTENSION_ID = 'abcdefghijklmnopabcdefghijklmnop';

/** Its result is the answer, and what it throws is the command's error. */
type Script = (params: UnknownRecord) => unknown;

export class ScriptedHelper {
  readonly socket: WebSocket;
  /** Every message that is no command. */
  readonly heard: UnknownRecord[] = [];
  readonly commands: { name: string; params: UnknownRecord }[] = [];
  readonly closed: Promise<void>;
  readonly #scripts = new Map<string, Script>([['tabs.list', () => []]]);

  private constructor(socket: WebSocket) {
    this.socket = socket;
    this.closed = new Promise((resolve) => socket.on('close', () => resolve()));
    socket.on('error', () => {});
    socket.on('message', (data: Buffer) => void this.#receive(asRecord(JSON.parse(data.toString()))));
  }

  /** Connected, but it has said nothing yet. */
  static async open(
    port: number,
    origin = `chrome-extension://${SCRIPTED_EXTENSION_ID}`,
  ): Promise<ScriptedHelper> {
    const helper = new ScriptedHelper(new WebSocket(`ws://127.0.0.1:${port}`, { origin }));
    await once(helper.socket, 'open');
    return helper;
  }

  static async paired(port: number, token: string, hello: UnknownRecord = {}): Promise<ScriptedHelper> {
    const helper = await ScriptedHelper.open(port);
    await helper.ask({
      type: 'hello',
      token,
      version: '1.0.0',
      caps: ['background'],
      browser: 'chrome',
      ...hello,
    });
    return helper;
  }

  say(message: UnknownRecord): void {
    this.socket.send(JSON.stringify(message));
  }

  /** The next message after this one, or undefined when the program hangs up instead. */
  async ask(message: UnknownRecord): Promise<UnknownRecord | undefined> {
    const before = this.heard.length;
    this.say(message);
    await Promise.race([once(this.socket, 'message'), this.closed]);
    return this.heard[before];
  }

  /** A command without a script is answered with "unknown command". */
  on(name: string, script: Script): this {
    this.#scripts.set(name, script);
    return this;
  }

  /** The parameters of every command of this name. */
  sent(name: string): UnknownRecord[] {
    return this.commands.filter((command) => command.name === name).map(({ params }) => params);
  }

  close(): Promise<void> {
    this.socket.close();
    return this.closed;
  }

  async #receive(message: UnknownRecord): Promise<void> {
    const { id, name } = message;
    if (typeof name !== 'string') return void this.heard.push(message);
    const params = asRecord(message.params);
    this.commands.push({ name, params });
    try {
      const script = this.#scripts.get(name);
      if (!script) throw new Error(`unknown command "${name}"`);
      this.say({ id, ok: true, result: await script(params) });
    } catch (error) {
      this.say({ id, ok: false, error: errorMessage(error) });
    }
  }
}
