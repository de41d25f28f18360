// A tool's work that is loaded when the tool is first called.
import type { Tool } from '../../../agent/tools/tool.ts';
import type { Call } from './target.ts';

type Run = (call: Call) => ReturnType<Tool['run']>;

/** `load` gives the tool's work. */
export const loadedRun =
  (tool: string, load: () => Promise<Run>): Tool['run'] =>
  async (args, context) => {
    const { answerCall } = await import('./target.ts');
    return answerCall({ tool, args, context }, await load());
  };
