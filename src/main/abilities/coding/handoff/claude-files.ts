// Where Claude Code keeps its session transcripts and the locks of the editors that it is connected to. They are that
// program's own, and only ever read.
import { join } from 'node:path';
import { homeFolder } from '../../../core/files/known-folders.ts';

export function claudeHome(env = process.env): string {
  return env.CLAUDE_CONFIG_DIR?.trim() || join(homeFolder(), '.claude');
}

/** The name under which it files a project's folder. */
function projectKey(folder: string): string {
  return folder.replace(/[^a-z\d]/gi, '-');
}

/** The folder of a project's transcripts. */
export function sessionDir(folder: string, home = claudeHome()): string {
  return join(home, 'projects', projectKey(folder));
}
