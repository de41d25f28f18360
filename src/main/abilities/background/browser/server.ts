// One run of the DevTools server with the browser that it drives. The two end together.
import { platform } from '../../../../platform/current.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asList, asRecord, asString, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { MINUTE_MS, SECOND_MS, sleep, type Timer, within } from '../../../../shared/basics/time.ts';
import type { BrowserMode } from '../../../../shared/browser/watch.ts';
import { MAYBE_DONE } from '../../../core/net/network-reason.ts';
import { browserArgs, chooseBrowser, NO_BROWSER_REASON } from '../../mcp/launch/browsers.ts';
import { DEVTOOLS_ARGS } from '../../mcp/launch/builtins.ts';
import { type ServerProcess, startCommand, startInWorker } from '../../mcp/launch/server-process.ts';
import { StdioClient, Unanswered } from '../../mcp/local/stdio-client.ts';
import { greeting } from '../../mcp/servers/greeting.ts';
import { backgroundAvailability } from './availability.ts';
import { browserOn, profileFolder } from './profile.ts';

/** What a tool of the server answered. It never stands for an exception. */
export interface ServerAnswer {
  ok: boolean;
  text: string;
  image?: Buffer;
}

const CALL_TIMEOUT_MS = MINUTE_MS;
const CLOSING_GRACE_MS = 8 * SECOND_MS;
const LOOK_EVERY_MS = 500;
const SOON_MS = 50;

/** They change the page, and may have done so although no answer came. */
const ACTS = /^(?:click|drag|fill|fill_form|press_key|type_text|handle_dialog|upload_file)$/;

const CLOSED = 'the background browser closed';
const NOT_RUNNING = 'the background browser is not running';

function render(result: unknown): ServerAnswer {
  const { content, isError } = asRecord(result);
  const items = asList(content).map(asRecord);
  const texts = items.filter(({ type }) => type === 'text').map(({ text }) => asString(text));
  const picture = items.find(({ type, data }) => type === 'image' && asString(data));
  return {
    ok: isError !== true,
    text: texts.join('\n').trim() || '(the browser returned nothing)',
    ...(picture && { image: Buffer.from(asString(picture.data), 'base64') }),
  };
}

async function startProcess(mode: BrowserMode, profile: string): Promise<ServerProcess> {
  const available = await backgroundAvailability();
  if (!available.ok) throw new Error(available.reason);
  const browser = browserArgs(chooseBrowser());
  if (!browser) throw new Error(NO_BROWSER_REASON);
  const args = [...DEVTOOLS_ARGS, ...browser, `--userDataDir=${profile}`];
  if (mode === 'job') args.push('--headless');
  return available.node
    ? startCommand(available.node, [available.entry, ...args])
    : startInWorker(available.entry, args, 'dorvane-background-browser');
}

export class BackgroundServer {
  readonly mode: BrowserMode;
  readonly #process: ServerProcess;
  readonly #client: StdioClient;
  readonly #profile: string;
  readonly #ended = new Emitter();
  /** The browser as its profile names it; null until it runs, and where that cannot be told. */
  #browser: string | null = null;
  #watch: Timer | undefined;
  #hasEnded = false;

  constructor(mode: BrowserMode, process: ServerProcess, profile: string) {
    this.mode = mode;
    this.#process = process;
    this.#profile = profile;
    this.#client = new StdioClient(process, {
      timedOut: (method, seconds) => `${method} did not answer in ${seconds}s`,
      refused: () => 'the browser refused that',
    });
    process.errors?.resume();
    process.onError(() => {});
    process.onExit(() => this.#end());
  }

  /** Told once, when the server or its browser is gone. */
  readonly onEnd = this.#ended.on;

  /** Notices an end that has not been told yet. */
  get isRunning(): boolean {
    this.#noticeEnd();
    return !this.#hasEnded;
  }

  #noticeEnd(): void {
    if (!this.#hasEnded && (!this.#process.isRunning || this.#lostBrowser())) this.#end();
  }

  /** Greets the server and has it start its browser, which it would otherwise put off. */
  async open(): Promise<void> {
    const hello = greeting('dorvane-desk', platform().app.version);
    await this.#client.request('initialize', hello, CALL_TIMEOUT_MS);
    this.#client.notify('notifications/initialized', {});
    const { ok, text } = await this.#request('list_pages', {}, CALL_TIMEOUT_MS);
    if (!ok) throw new Error(text);
    this.#browser = browserOn(this.#profile);
    this.#watch = setInterval(() => this.#noticeEnd(), LOOK_EVERY_MS);
  }

  async call(tool: string, args: UnknownRecord = {}, timeoutMs = CALL_TIMEOUT_MS): Promise<ServerAnswer> {
    try {
      if (!this.isRunning) throw new Error(NOT_RUNNING);
      const answer = await this.#request(tool, args, timeoutMs);
      // It may have acted in a browser that it started in place of the one that had just ended.
      if (!this.isRunning) throw new Unanswered(CLOSED);
      return answer;
    } catch (error) {
      const text = `FAILED: ${errorMessage(error)}`;
      return {
        ok: false,
        text: error instanceof Unanswered && ACTS.test(tool) ? `${text}. ${MAYBE_DONE}` : text,
      };
    }
  }

  /** Lets the browser close by itself, so that its profile is whole. Resolves when both are gone. */
  async close(): Promise<void> {
    clearInterval(this.#watch);
    this.#process.endInput();
    const gone = async () => {
      while (this.#process.isRunning || browserOn(this.#profile)) await sleep(SOON_MS);
      return true;
    };
    if (!(await within(CLOSING_GRACE_MS, gone(), false))) await this.#process.kill();
    this.#end();
  }

  async #request(tool: string, args: UnknownRecord, timeoutMs: number): Promise<ServerAnswer> {
    return render(await this.#client.request('tools/call', { name: tool, arguments: args }, timeoutMs));
  }

  #lostBrowser(): boolean {
    return this.#browser !== null && browserOn(this.#profile) !== this.#browser;
  }

  #end(): void {
    if (this.#hasEnded) return;
    this.#hasEnded = true;
    clearInterval(this.#watch);
    this.#client.failAll(CLOSED);
    // Without its browser it would start another.
    void this.#process.kill();
    this.#ended.emit();
  }
}

/** The browser of a server that was killed takes a moment to close, and no other can use its profile until then. */
async function untilFree(profile: string): Promise<void> {
  const deadline = Date.now() + CLOSING_GRACE_MS;
  while (browserOn(profile) && Date.now() < deadline) await sleep(SOON_MS);
}

/** Rejects with a sentence when the browser cannot be had. `onStarted` gets the server before it is of any use. */
export async function startServer(
  mode: BrowserMode,
  onStarted: (server: BackgroundServer) => void,
): Promise<BackgroundServer> {
  const profile = profileFolder();
  await untilFree(profile);
  const server = new BackgroundServer(mode, await startProcess(mode, profile), profile);
  onStarted(server);
  try {
    await server.open();
    return server;
  } catch (error) {
    await server.close();
    throw error;
  }
}
