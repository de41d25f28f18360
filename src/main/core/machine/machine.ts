// The running machine: what had to be probed is asked once and remembered.
import fs from 'node:fs';
import path from 'node:path';
import type { LinuxTools, MachineFacts } from '../../../shared/machine/facts.ts';
import { runProgram } from '../process/run-program.ts';
import { agentShell, machineFacts, machineLine, waylandLimits, type AgentShell } from './facts.ts';
import { isLinux, isWindows, runningOs } from './os.ts';

const TOOL_NAMES = ['xdotool', 'ydotool', 'wtype'] as const;
const PROBE_TIMEOUT_MS = 3000;
const PASTE_TIMEOUT_MS = 2000;

/** Linux input event codes: let go of both Shifts and both Alts, which the hotkey may still hold; then Ctrl+V. */
const PASTE_EVENTS = ['42:0', '54:0', '56:0', '100:0', '29:1', '47:1', '47:0', '29:0'];
const ENTER_EVENTS = ['28:1', '28:0'];

interface Machine {
  env: NodeJS.ProcessEnv;
  run(
    program: string,
    args: string[],
    options: { timeoutMs: number; env: NodeJS.ProcessEnv },
  ): Promise<{ ok: boolean; stdout: string }>;
  hasBash?: boolean;
}

let machine: Machine & { probe?: Promise<LinuxTools>; tools?: LinuxTools } = {
  env: process.env,
  run: runProgram,
};

/** Forgets what was probed, and describes another machine where `parts` say so. The system is the host's. */
export function resetMachine(parts: Partial<Machine> = {}): void {
  machine = { env: process.env, run: runProgram, ...parts };
}

function hasBash(): boolean {
  return (machine.hasBash ??= !isWindows() && fs.existsSync('/bin/bash'));
}

async function probeTools(probed: typeof machine): Promise<LinuxTools> {
  const script = TOOL_NAMES.map((name) => `command -v ${name} || true`).join('; ');
  const { ok, stdout } = await probed.run('/bin/sh', ['-c', script], {
    timeoutMs: PROBE_TIMEOUT_MS,
    env: probed.env,
  });
  const found = ok ? stdout.split('\n').map((line) => path.posix.basename(line.trim())) : [];
  probed.tools = Object.fromEntries(TOOL_NAMES.map((name) => [name, found.includes(name)]));
  return probed.tools;
}

export function detectLinuxTools(): Promise<LinuxTools> {
  return isLinux() ? (machine.probe ??= probeTools(machine)) : Promise.resolve({});
}

/** Reports no tools until `detectLinuxTools` has ended. */
export function currentMachine(): MachineFacts {
  return machineFacts(runningOs(), machine.env, machine.tools ?? {}, hasBash());
}

export function shellForAgent(): AgentShell {
  return agentShell(runningOs(), hasBash());
}

export function agentMachineLine(): string {
  return machineLine(currentMachine());
}

/** Where keys that are pressed for the user reach only some programs. */
export function isOnWayland(): boolean {
  return waylandLimits(currentMachine()) !== null;
}

/** Whether text delivery should try `ydotoolPaste` first. */
export function pasteThroughYdotool(): boolean {
  return waylandLimits(currentMachine())?.paste === 'ydotool';
}

/** Older versions of ydotool take a chord's name instead of event codes. */
async function ydotoolPress(events: string[], chord: string): Promise<boolean> {
  if (!(await detectLinuxTools()).ydotool) return false;
  const press = async (keys: string[]) =>
    (await machine.run('ydotool', ['key', ...keys], { timeoutMs: PASTE_TIMEOUT_MS, env: machine.env })).ok;
  return (await press(events)) || press([chord]);
}

/** Presses Ctrl+V; true when that worked. */
export function ydotoolPaste(): Promise<boolean> {
  return ydotoolPress(PASTE_EVENTS, 'ctrl+v');
}

export function ydotoolEnter(): Promise<boolean> {
  return ydotoolPress(ENTER_EVENTS, 'enter');
}
