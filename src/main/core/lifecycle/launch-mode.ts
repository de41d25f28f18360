// Worker mode: a launch that only works for a workspace, with nobody at the keyboard.
import { platform } from '../../../platform/current.ts';

export interface WorkerMode {
  enabled: boolean;
  workspaceId: string | null;
  /** What the mode leaves out, for the log. */
  off: string[];
}

const WORKSPACE_SWITCH = '--workspace=';
const SWITCHED_ON = /^(1|true|yes|on)$/i;

export function parseWorkerMode(args: readonly string[], env: NodeJS.ProcessEnv): WorkerMode {
  const enabled = args.includes('--worker') || SWITCHED_ON.test(env.DORVANE_WORKER_MODE ?? '');
  if (!enabled) return { enabled, workspaceId: null, off: [] };
  const named = args.find((arg) => arg.startsWith(WORKSPACE_SWITCH))?.slice(WORKSPACE_SWITCH.length);
  return {
    enabled,
    workspaceId: (named ?? env.DORVANE_WORKSPACE_ID)?.trim() || null,
    off: ['dictation hotkeys and the keyboard hook', 'the wake word', 'the main window at launch'],
  };
}

export function workerMode(): WorkerMode {
  return parseWorkerMode(platform().app.args, process.env);
}
