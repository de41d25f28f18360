// Finds the coding agents and editors that are installed, and what version each one is.
import { existsSync } from 'node:fs';
import { cachedCall } from '../../../../shared/basics/cached-call.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { isWindows, runningOs } from '../../../core/machine/os.ts';
import { findProgram } from '../../../core/process/find-program.ts';
import { nextTurn } from '../../../core/process/pacer.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { toolCommand } from '../launch/quoting.ts';
import { CODING_TOOLS, type CodingTool, knownPaths } from './coding-tools.ts';

const log = logger('code');

const DETECT_TTL_MS = 10 * MINUTE_MS;
const FIND_MS = 6 * SECOND_MS;
const VERSION_MS = 10 * SECOND_MS;
const MAX_OUTPUT = 20_000;
/** The longest that a detection can take. */
export const DETECTION_MS = FIND_MS + VERSION_MS;

export interface DetectedTool {
  id: string;
  kind: CodingTool['kind'];
  label: string;
  /** What is run. */
  path: string;
  /** Empty when it does not say. */
  version: string;
}

/** The lines of a search's answer that name files. */
export function parseWhere(answer: string): string[] {
  return answer
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter((line) => line && !/^INFO:|could not find|not found/i.test(line));
}

/** On Windows a name without an ending is a script for another shell, and never the one to run. */
export function runnablePath(paths: readonly string[], os = runningOs()): string {
  if (!isWindows(os)) return paths[0] ?? '';
  const ending = (shape: RegExp) => paths.find((path) => shape.test(path));
  return ending(/\.(?:exe|cmd|bat)$/i) ?? ending(/\.ps1$/i) ?? '';
}

export function parseVersion(output: string): string {
  return /\bv?(\d+\.\d+(?:\.\d+)?(?:[-+][\w.-]+)?)/i.exec(output)?.[1] ?? '';
}

async function findOne(command: string, id: string): Promise<string> {
  const found = runnablePath(parseWhere(await findProgram(command, FIND_MS)));
  if (found || !isWindows()) return found;
  return knownPaths(id, process.env).find((path) => existsSync(path)) ?? '';
}

async function versionOf(path: string): Promise<{ works: boolean; version: string }> {
  const command = toolCommand(path, ['--version'], isWindows());
  if (!command) return { works: true, version: '' };
  const { program, args, verbatim } = command;
  const result = await runProgram(program, args, { timeoutMs: VERSION_MS, maxChars: MAX_OUTPUT, verbatim });
  return { works: result.ok, version: parseVersion(`${result.stdout}\n${result.stderr}`) };
}

/** Each start waits its turn: it holds the event loop for a moment, and all at once would for long. */
async function examine({ id, kind, label, commands }: CodingTool): Promise<DetectedTool[]> {
  for (const command of commands) {
    await nextTurn();
    const path = await findOne(command, id);
    if (!path) continue;
    await nextTurn();
    const { works, version } = await versionOf(path);
    if (works || version) return [{ id, kind, label, path, version }];
  }
  return [];
}

async function detect(): Promise<DetectedTool[]> {
  const found = (await Promise.all(CODING_TOOLS.map(examine))).flat();
  const names = found.map(({ label, version }) => `${label} ${version}`.trim());
  log.info(names.length > 0 ? `found ${names.join(', ')}` : 'found no coding tools');
  return found;
}

const detection = cachedCall(detect, DETECT_TTL_MS, { scope: () => process.env.PATH ?? '' });

/** In the order of the catalogue. `fresh` passes over what was found in the last minutes. */
export function detectCodingTools({ fresh = false } = {}): Promise<DetectedTool[]> {
  return detection.get(fresh);
}
