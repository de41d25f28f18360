// Starts other programs: always hidden, always from an argument list, and ended as a whole tree.
import { spawn, type ChildProcess, type ChildProcessWithoutNullStreams } from 'node:child_process';
import { Socket } from 'node:net';
import type { Readable } from 'node:stream';
import { personsEnvironment } from '../../../platform/own-environment.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { Timer } from '../../../shared/basics/time.ts';
import { decodeOutput } from '../files/text-encoding.ts';
import { killTree, killTreesNow, treeMark } from './kill-tree.ts';

const DEFAULT_MAX_CHARS = 16_000_000;
/** In UTF-8, for what JavaScript counts as one. */
const MAX_BYTES_OF_CHAR = 3;

/** How long output may go on arriving after the exit. What the program left running can hold its pipes for ever. */
const DRAIN_MS = 500;

export interface StartOptions {
  cwd?: string;
  env?: NodeJS.ProcessEnv;
  /** Runs `program` as a command line through this shell (true: the system's). Only where running a line is the job. */
  shell?: string | boolean;
  /** Windows: hands the arguments over unquoted, as cmd.exe needs them. */
  verbatim?: boolean;
  /** It ends when its input closes, and what it has started is the user's: our exit leaves its tree alone. */
  endsByItself?: boolean;
}

export interface RunOptions extends StartOptions {
  timeoutMs: number;
  signal?: AbortSignal;
  /** Written to standard input, which is closed either way. */
  input?: string | Uint8Array;
  /** Each stream is kept up to this many characters; the rest is read and dropped. */
  maxChars?: number;
}

export interface ProgramResult {
  /** It exited with 0 within its time. */
  ok: boolean;
  ended: 'exited' | 'timeout' | 'cancelled' | 'not-started';
  /** Null unless it exited by itself. */
  code: number | null;
  /** The signal that ended it from outside, if one did. */
  killedBy: NodeJS.Signals | null;
  stdout: string;
  stderr: string;
  /** Why it did not start; otherwise empty. */
  error: string;
  durationMs: number;
}

const running = new Set<ChildProcess>();

/** A child with all three streams piped, for a caller that talks to it. End it with `killTree`. May throw. */
export function startProgram(
  program: string,
  args: readonly string[],
  options: StartOptions = {},
): ChildProcessWithoutNullStreams {
  const child = spawn(program, args, {
    ...spawnOptions(options),
    // A session of its own marks everything it starts, so that orphans can be killed too. Windows has none.
    ...(process.platform === 'win32'
      ? { env: { ...(options.env ?? process.env), ...treeMark() } }
      : { detached: true }),
  });
  // Writing to a child that has gone is reported by its exit, not by a crash here.
  child.stdin?.on('error', () => {});
  if (!options.endsByItself) endWithUs(child);
  return child;
}

/**
 * Starts a program that outlives this one, and is the person's. Resolves with its id once it runs; rejects when it cannot
 * start.
 */
export function startDetached(
  program: string,
  args: readonly string[],
  options: StartOptions & { visible?: boolean } = {},
): Promise<number> {
  return new Promise((resolve, reject) => {
    const child = spawn(program, args, {
      ...spawnOptions({ env: personsEnvironment(), ...options }),
      windowsHide: !options.visible,
      detached: true,
      stdio: 'ignore',
    });
    child.on('error', reject).on('spawn', () => resolve(child.pid ?? 0));
    child.unref();
  });
}

/** Runs a program to its end and collects its output. A time-out or a cancel kills its tree. Never rejects. */
export async function runProgram(
  program: string,
  args: readonly string[],
  options: RunOptions,
): Promise<ProgramResult> {
  const startedAt = Date.now();
  const { maxChars = DEFAULT_MAX_CHARS } = options;
  const printed = { stdout: new KeptOutput(maxChars), stderr: new KeptOutput(maxChars) };
  const result = ({ ended, code = null, killedBy = null, error = '' }: Ending): ProgramResult => ({
    ok: ended === 'exited' && code === 0,
    ended,
    code,
    killedBy,
    stdout: printed.stdout.text(),
    stderr: printed.stderr.text(),
    error,
    durationMs: Date.now() - startedAt,
  });
  if (options.signal?.aborted) return result({ ended: 'cancelled' });

  let child: ChildProcessWithoutNullStreams;
  try {
    child = startProgram(program, args, options);
  } catch (error) {
    return result({ ended: 'not-started', error: errorMessage(error) });
  }
  const ending = endOf(child, options);
  // Out of file handles, a child comes back without its streams and reports the error a moment later.
  if (child.pid === undefined) return result(await ending);

  for (const name of ['stdout', 'stderr'] as const)
    child[name].on('data', (chunk: Buffer) => printed[name].add(chunk));
  child.stdin.end(options.input);

  const ended = await ending;
  await killTree(child);
  [child.stdout, child.stderr].forEach(letGo);
  return result(ended);
}

/** The beginning of what a program prints. */
class KeptOutput {
  #chunks: Buffer[] = [];
  #bytes = 0;
  readonly #maxChars: number;

  constructor(maxChars: number) {
    this.#maxChars = maxChars;
  }

  add(chunk: Buffer): void {
    if (this.#bytes >= this.#maxChars * MAX_BYTES_OF_CHAR) return;
    this.#chunks.push(chunk);
    this.#bytes += chunk.length;
  }

  text(): string {
    const isCut = this.#bytes >= this.#maxChars * MAX_BYTES_OF_CHAR;
    return decodeOutput(Buffer.concat(this.#chunks), isCut).slice(0, this.#maxChars);
  }
}

type Ending = Pick<ProgramResult, 'ended'> & Partial<Pick<ProgramResult, 'code' | 'killedBy' | 'error'>>;

function endOf(child: ChildProcess, { timeoutMs, signal }: RunOptions): Promise<Ending> {
  return new Promise((resolve) => {
    let timer: Timer = setTimeout(() => settle({ ended: 'timeout' }), timeoutMs);
    const onAbort = () => settle({ ended: 'cancelled' });
    const settle = (ending: Ending) => {
      clearTimeout(timer);
      signal?.removeEventListener('abort', onAbort);
      resolve(ending);
    };
    signal?.addEventListener('abort', onAbort);
    child.on('error', (error) => settle({ ended: 'not-started', error: errorMessage(error) }));
    child.on('close', (code, killedBy) => settle({ ended: 'exited', code, killedBy }));
    child.on('exit', (code, killedBy) => {
      clearTimeout(timer);
      // One more turn of the loop, so that output already in the pipes is read even after a stall.
      timer = setTimeout(() => setImmediate(settle, { ended: 'exited', code, killedBy }), DRAIN_MS);
    });
  });
}

/** The pipe stays open and drained, since closing it would kill a background program at its next write. */
function letGo(stream: Readable): void {
  stream.removeAllListeners('data').resume();
  if (stream instanceof Socket) stream.unref();
}

function spawnOptions({ cwd, env, shell, verbatim }: StartOptions) {
  return { cwd: cwd || undefined, env, shell, windowsHide: true, windowsVerbatimArguments: verbatim };
}

/** A child in its own session does not hear the terminal's Ctrl+C, so it is killed when this program exits. */
function endWithUs(child: ChildProcess): void {
  if (child.pid === undefined) return;
  if (running.size === 0) process.on('exit', killRunning);
  running.add(child);
  child.on('exit', () => {
    running.delete(child);
    if (running.size === 0) process.off('exit', killRunning);
  });
}

function killRunning(): void {
  killTreesNow(running);
}
