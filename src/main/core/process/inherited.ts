// What every program that works for us finds in its environment.
import { setOwnVariable } from '../../../platform/own-environment.ts';
import { isWindows } from '../machine/os.ts';

/** Whoever made a folder could put a "git.exe" into it, and Windows would start that when git is called there. */
export const ONLY_SEARCH_PATH = ['NoDefaultCurrentDirectoryInExePath', '1'] as const;

export function prepareEnvironment(env = process.env): void {
  // The library that runs the speech models would tell Microsoft of each one that it loads.
  setOwnVariable('ORT_DISABLE_TELEMETRY', '1', env);
  if (!isWindows()) return;
  // A PowerShell 7 that started this program has named its own modules here. Windows PowerShell would find those first and
  // load none of them, and so lack its commonest commands. Unnamed, each version finds its own.
  delete env.PSModulePath;
  // Into a pipe Python writes in the system's old code page, and fails at the first letter that is not in it.
  setOwnVariable('PYTHONIOENCODING', 'utf-8', env);
  setOwnVariable(...ONLY_SEARCH_PATH, env);
}
