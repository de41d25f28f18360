// A real git repository for one test.
import { execFileSync } from 'node:child_process';
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';

const WHO = ['-c', 'user.name=Test', '-c', 'user.email=test@example.com'];

export interface GitProject {
  folder: string;
  /** Runs git in it, and gives what it printed. */
  git(...args: string[]): string;
}

/** Creates the folder, with these files committed. */
export function gitProject(folder: string, files: Record<string, string>): GitProject {
  const env = { ...process.env, GIT_CONFIG_GLOBAL: '/dev/null', GIT_CONFIG_SYSTEM: '/dev/null' };
  const git = (...args: string[]) =>
    execFileSync('git', [...WHO, ...args], { cwd: folder, env, encoding: 'utf8' });
  for (const [name, text] of Object.entries(files)) {
    const file = path.join(folder, name);
    mkdirSync(path.dirname(file), { recursive: true });
    writeFileSync(file, text);
  }
  git('init', '-q', '-b', 'main');
  git('add', '-A');
  git('commit', '-qm', 'Begin');
  return { folder, git };
}
