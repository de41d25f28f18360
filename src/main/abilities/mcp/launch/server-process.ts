// A tool server as a running process, whether a program of the computer or a worker of ours. Both are spoken to alike.
import type { Readable } from 'node:stream';
import { platform } from '../../../../platform/current.ts';
import { killPid, killTree } from '../../../core/process/kill-tree.ts';
import { cmdQuote } from '../../../core/process/cmd-quote.ts';
import { startProgram } from '../../../core/process/run-program.ts';
import { isFile } from './browsers.ts';

export interface ServerProcess {
  /** What the server prints. Null where the runtime gives no pipe. */
  readonly output: Readable | null;
  readonly errors: Readable | null;
  readonly isRunning: boolean;
  /** Throws when the server has exited. */
  write(text: string): void;
  /** Closes its standard input, at which a server ends by itself. */
  endInput(): void;
  /** Told once: the exit code, or null when a signal ended it or it could not be started. */
  onExit(listener: (code: number | null) => void): void;
  /** What went wrong with the process itself. */
  onError(listener: (error: Error) => void): void;
  /** Ends it together with all that it has started. */
  kill(): Promise<void>;
}

/** Our own variables hold the keys of the user's providers, which are nobody else's business. */
function withoutOwnVariables(): Record<string, undefined> {
  const own = Object.keys(process.env).filter((name) => /^(?:DORVANE|TALLOWIN)_/i.test(name));
  return Object.fromEntries(own.map((name) => [name, undefined]));
}

const GONE = 'the server has exited';
/** How long output may go on arriving after the exit. What a server left running can hold its pipes for ever. */
const LAST_WORDS_MS = 300;

/** Whether all of it is one program's path. Windows finds a program also without its ending. */
const isProgram = (command: string) =>
  ['', '.exe', '.cmd', '.bat', '.com'].some((end) => isFile(command + end));

/** One that the user has put in quotes stays as it is. */
const quoted = (part: string) => (/^".*"$/.test(part) ? part : cmdQuote(part));

/** May throw. `shell` hands the command line to cmd.exe, which finds what only it can run. */
export function startCommand(
  command: string,
  args: readonly string[],
  { shell = false }: { shell?: boolean } = {},
): ServerProcess {
  const env = { ...process.env, ...withoutOwnVariables() };
  const child = shell
    ? // The user may have written the arguments into the command too.
      startProgram([isProgram(command) ? quoted(command) : command, ...args.map(quoted)].join(' '), [], {
        env,
        shell,
      })
    : startProgram(command, args, { env });
  let isRunning = true;
  child.once('exit', () => (isRunning = false));
  return {
    output: child.stdout,
    errors: child.stderr,
    get isRunning() {
      return isRunning && child.pid !== undefined;
    },
    write(text) {
      if (!isRunning || !child.stdin.writable) throw new Error(GONE);
      child.stdin.write(text);
    },
    endInput: () => void child.stdin.end(),
    onExit(listener) {
      const exited = Promise.withResolvers<number | null>();
      // A negative code is the system's reason for not starting it.
      child.once('close', (code) => exited.resolve(code !== null && code < 0 ? null : code));
      child.once('exit', (code) => setTimeout(exited.resolve, LAST_WORDS_MS, code));
      void exited.promise.then(listener);
    },
    onError: (listener) => void child.on('error', listener),
    async kill() {
      await killTree(child);
    },
  };
}

/** Runs a server's script on Dorvane's own runtime. The service name is what the system shows for the process. */
export function startInWorker(entry: string, args: readonly string[], serviceName: string): ServerProcess {
  const worker = platform().workers.spawn('mcp-host', {
    env: {
      ...withoutOwnVariables(),
      DORVANE_MCP_ENTRY: entry,
      DORVANE_MCP_ARGS: JSON.stringify(args),
      // It would start Dorvane itself to ask the registry.
      CHROME_DEVTOOLS_MCP_NO_UPDATE_CHECKS: '1',
    },
    serviceName,
    pipes: true,
  });
  let isRunning = true;
  worker.onExit(() => (isRunning = false));
  return {
    output: worker.output?.stdout ?? null,
    errors: worker.output?.stderr ?? null,
    get isRunning() {
      return isRunning;
    },
    write(text) {
      if (!isRunning) throw new Error(GONE);
      worker.post({ type: 'stdin', data: text });
    },
    endInput() {
      if (isRunning) worker.post({ type: 'end' });
    },
    onExit: (listener) => void worker.onExit((code) => setTimeout(listener, LAST_WORDS_MS, code)),
    // The host logs it, and the exit follows.
    onError() {},
    async kill() {
      if (!isRunning) return;
      isRunning = false;
      // The browser that it has started would live on.
      if (!worker.pid || !(await killPid(worker.pid))) worker.kill();
    },
  };
}
