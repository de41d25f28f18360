// What every program that we start on Windows finds in its environment.
import { isWindows } from '../machine/os.ts';

export function prepareEnvironment(env = process.env): void {
  if (!isWindows()) return;
  // A PowerShell 7 that started this program has named its own modules here. Windows PowerShell would find those first and
  // load none of them, and so lack its commonest commands. Unnamed, each version finds its own.
  delete env.PSModulePath;
  // Into a pipe Python writes in the system's old code page, and fails at the first letter that is not in it.
  env.PYTHONIOENCODING ??= 'utf-8';
  // Whoever made a folder could put a "git.exe" into it, and Windows would start that when git is called there.
  env.NoDefaultCurrentDirectoryInExePath = '1';
}
