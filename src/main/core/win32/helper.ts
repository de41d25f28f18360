// The program's one Windows helper. Off Windows every request answers null at once.
import { existsSync } from 'node:fs';
import path from 'node:path';
import { platform } from '../../../platform/current.ts';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { whileInjecting } from '../input/echo-gate.ts';
import { logger } from '../log/logger.ts';
import { isWindows } from '../machine/os.ts';
import { powershellFileArgs, windowsPowerShell } from '../process/powershell.ts';
import { HELPER_COMMANDS, injectionPlan, type HelperCommand } from './commands.ts';
import { HelperProcess, NOT_SENT, type Exchange, type HelperLaunch } from './helper-process.ts';

const log = logger('win32');

export const HELPER_DOWN_MESSAGE =
  'the Windows helper that opens apps, focuses windows and sends keystrokes is not running, so nothing on the desktop can be controlled right now — this is not about this app in particular';

const HELPER_QUERY_TIMEOUT_MS = 4000;

function helperScriptPath(): string {
  return path.join(platform().app.paths.root, 'resources', 'win-context.ps1');
}

function launchScript(): HelperLaunch | null {
  const script = helperScriptPath();
  if (existsSync(script))
    return { program: windowsPowerShell(), args: powershellFileArgs(script, [path.dirname(script)]) };
  log.error(`helper script missing at ${script} — context awareness disabled`);
  return null;
}

const ready = new Emitter();

/** On every start of the helper, since it knows nothing then of what it was told before. */
export const onContextReady = ready.on;

let helper = new HelperProcess(launchScript, () => ready.emit());
/** Once stopped, a straggling request must not start the helper again behind the quit. */
let stopped = false;

/** Has another program speak the helper's protocol, from a clean state, until the undo is called. */
export function setHelperCommand(launch: HelperLaunch): Unsubscribe {
  const replaceWith = (next: HelperProcess) => {
    helper.stop();
    helper = next;
    stopped = false;
  };
  replaceWith(
    new HelperProcess(
      () => launch,
      () => ready.emit(),
    ),
  );
  return () => replaceWith(new HelperProcess(launchScript, () => ready.emit()));
}

export function startWinContext(): void {
  stopped = false;
  if (isWindows()) helper.start();
}

export function stopWinContext(): void {
  stopped = true;
  helper.stop();
}

export function isContextAvailable(): boolean {
  return isWindows() && helper.ready;
}

export function winContextDegraded(): boolean {
  return helper.degraded;
}

/** For a caller that must tell a request that never left from one that got no answer. */
export async function exchange(
  command: HelperCommand,
  argument = '',
  timeoutMs = HELPER_COMMANDS[command].timeoutMs,
): Promise<Exchange> {
  if (stopped || !isWindows()) return NOT_SENT;
  const send = () => helper.request(command, argument, timeoutMs);
  const plan = injectionPlan(command, argument, timeoutMs);
  return plan ? whileInjecting(plan, send) : send();
}

/** The reply within the command's own time-out; null when the helper is absent, slow, dead or garbled. */
export async function query(
  command: HelperCommand,
  argument?: string,
  timeoutMs?: number,
): Promise<UnknownRecord | null> {
  return (await exchange(command, argument, timeoutMs)).reply;
}

/** For the commands that have no operation of their own. Free text goes through `encodeHelperArg`. */
export function helperQuery(
  command: HelperCommand,
  argument = '',
  timeoutMs = HELPER_QUERY_TIMEOUT_MS,
): Promise<UnknownRecord | null> {
  return query(command, argument, timeoutMs);
}
