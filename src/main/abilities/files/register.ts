// The agent's file tools, the guard on its shell, and the pages' way to dropped and made files.
import { platform } from '../../../platform/current.ts';
import { shellFileGuard } from '../../agent/tools/core/shell-tools.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { handle } from '../../core/bridge/handle.ts';
import { registerDropInIpc } from './arriving/drop-in.ts';
import { madeNames, madePath } from '../../agent/store/made-files.ts';
import { confirmShellFileEffects } from './changing/shell-effects.ts';
import { fileTools } from './tools/file-tools.ts';
import { readingTools } from './tools/reading-tools.ts';

async function openMade(runId: unknown, name: unknown, reveal: unknown): Promise<boolean> {
  const path = typeof runId === 'string' && typeof name === 'string' ? madePath(runId, name) : null;
  if (!path) return false;
  const { shell } = platform();
  const shown = reveal === true ? shell.showInFolder(path) : shell.openPath(path);
  return shown.then(
    () => true,
    () => false,
  );
}

export function registerFiles(): void {
  registerTools([...fileTools, ...readingTools]);
  shellFileGuard.fill(confirmShellFileEffects);
  registerDropInIpc();
  handle('agent:made', (runId: unknown) => (typeof runId === 'string' ? madeNames(runId) : []));
  handle('agent:open-made', openMade);
}
