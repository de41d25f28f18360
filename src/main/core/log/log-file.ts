// Copies what the main process writes to the console into "dorvane.log", scrubbed of the user's words.
import fs from 'node:fs';
import { platform } from '../../../platform/current.ts';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import {
  isStorePackage,
  packageFamilyName,
  packageFullNameFrom,
  redirectedAppDataPath,
} from '../machine/store-package.ts';
import { dataPath } from '../store/data-folder.ts';
import { isIncognito } from '../store/incognito.ts';
import { type ConsoleMethod, lineText } from './line-text.ts';
import { logger } from './logger.ts';
import { scrubLogLine, type LogLevel } from './scrub.ts';

const log = logger('log');

const MAX_BYTES = 2 * 1024 * 1024;

const CONSOLE_LEVELS = [
  ['log', 'INFO '],
  ['warn', 'WARN '],
  ['error', 'ERROR'],
] as const satisfies [ConsoleMethod, LogLevel][];

const problems = new Emitter<[level: LogLevel, text: string]>();
let reportingProblem = false;
let undoStart: Unsubscribe[] | undefined;

/** Every warning and error that is logged, unscrubbed. What a listener logs itself is not reported again. */
export const onProblemLogged = problems.on;

export function getLogPath(): string {
  return dataPath('dorvane.log');
}

/** A Store package only believes that it writes to AppData; the file manager needs the real place. */
function redirectedLogPath(): string | null {
  const { appData, exe } = platform().app.paths;
  const familyName = packageFamilyName(packageFullNameFrom(exe));
  return redirectedAppDataPath(getLogPath(), { appData, localAppData: process.env.LOCALAPPDATA, familyName });
}

export function revealLog(): Promise<void> {
  const redirected = isStorePackage() ? redirectedLogPath() : null;
  return platform().shell.showInFolder(redirected && fs.existsSync(redirected) ? redirected : getLogPath());
}

export function startLogging(): void {
  if (undoStart) return;
  const file = new LogFile(getLogPath());
  try {
    fs.mkdirSync(dataPath(), { recursive: true });
    file.open();
  } catch (error) {
    log.error('could not open the log file:', error);
    return;
  }
  const write: LineWriter = (level, values) => writeLine(file, level, values);
  const isQuiet = platform().app.args.includes('--quiet');
  if (isQuiet) console.log(`What Dorvane does is written down in ${getLogPath()}.`);
  undoStart = [...copyConsole(write, isQuiet), logUncaught(write), () => file.close()];
  const { version, os } = platform().app;
  log.info(`Dorvane ${version} starting — ${os} ${process.arch}`);
}

/** The program never stops its log; this is for a process that outlives its data folder. */
export function stopLogging(): void {
  for (const undo of undoStart ?? []) undo();
  undoStart = undefined;
}

type LineWriter = (level: LogLevel, values: unknown[]) => void;

/** Begins anew at its limit, also in a program that runs for months. */
class LogFile {
  readonly #file: string;
  #descriptor: number | undefined;
  /** How many bytes are written before the size is looked at again. */
  #room = 0;

  constructor(file: string) {
    this.#file = file;
  }

  open(): number {
    rotate(this.#file);
    const descriptor = fs.openSync(this.#file, 'a');
    // One that another program holds has kept its size.
    this.#room = Math.max(MAX_BYTES - fs.fstatSync(descriptor).size, MAX_BYTES / 16);
    this.#descriptor = descriptor;
    return descriptor;
  }

  close(): void {
    const descriptor = this.#descriptor;
    this.#descriptor = undefined;
    if (descriptor !== undefined) fs.closeSync(descriptor);
  }

  write(line: string): void {
    this.#room -= fs.writeSync(this.#descriptor ?? this.open(), line);
    if (this.#room <= 0) this.close();
  }
}

function rotate(file: string): void {
  try {
    if (fs.statSync(file).size >= MAX_BYTES) fs.renameSync(file, `${file}.1`);
  } catch {
    // There is no log yet, or another program holds it. Appending works either way.
  }
}

/** With `isQuiet` the lines go to the file alone. */
function copyConsole(write: LineWriter, isQuiet: boolean): Unsubscribe[] {
  return CONSOLE_LEVELS.map(([method, level]) => {
    const original = console[method];
    console[method] = (...values: unknown[]) => {
      if (!isQuiet) original.apply(console, values);
      write(level, values);
    };
    return () => void (console[method] = original);
  });
}

function logUncaught(write: LineWriter): Unsubscribe {
  const onRejection = (reason: unknown) => write('ERROR', ['unhandled rejection:', reason]);
  const onException = (error: unknown) => write('ERROR', ['uncaught exception:', error]);
  process.on('unhandledRejection', onRejection).on('uncaughtException', onException);
  return () => void process.off('unhandledRejection', onRejection).off('uncaughtException', onException);
}

function reportProblem(level: LogLevel, text: string): void {
  if (reportingProblem) return;
  reportingProblem = true;
  problems.emit(level, text);
  reportingProblem = false;
}

/** Written at once: the last lines before a crash are the ones that matter. */
function writeLine(file: LogFile, level: LogLevel, values: unknown[]): void {
  if (isIncognito()) return;
  try {
    const text = lineText(values);
    if (level !== 'INFO ') reportProblem(level, text);
    const stamp = new Date().toISOString().replace('T', ' ').slice(0, -1);
    file.write(`${stamp} ${level} ${scrubLogLine(text, level)}\n`);
  } catch {
    // A full disk must not turn a log line into a failure of whoever logged it.
  }
}
