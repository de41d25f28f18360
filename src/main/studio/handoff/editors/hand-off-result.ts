// How far an edit got in its editor.
import type { Said } from '../../../../shared/language/said.ts';
import { startDetached } from '../../../core/process/run-program.ts';
import type { ScriptReceipt } from './receipt.ts';

export interface HandOffResult {
  /** "handed": the package is ready, and the agent finishes in the editor's own windows. */
  status: 'built' | 'failed' | 'handed';
  receipt?: ScriptReceipt;
  /** For the agent, with what to do next. */
  text: string;
}

export interface RunnerOptions {
  signal?: AbortSignal;
  progress?: (status: Said) => void;
}

/** Opens an editor, which outlives us. One that does not start is told of by what follows. */
export async function launch(program: string, args: readonly string[] = []): Promise<void> {
  await startDetached(program, args, { visible: true }).catch(() => {});
}
