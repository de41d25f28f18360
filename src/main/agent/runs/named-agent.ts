// The limits of a named agent, as its runs are held to them.
import { cleanScopes } from '../../../shared/agent/safety/scopes.ts';
import type { RunScopes } from '../../../shared/agent/safety/run-bounds.ts';
import { folderPaths } from './slots.ts';

/** A folder that does not exist, or cannot be found now, is not open to it. */
export async function limitsOf(value: unknown): Promise<RunScopes> {
  const scopes = cleanScopes(value);
  const found = await folderPaths.current?.(scopes.folders).catch(() => []);
  return { scopes, folderPaths: found ?? [] };
}
