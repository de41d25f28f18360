// The agent's tool that takes an edit on into a desktop editor.
import { pathsAmong } from '../../../shared/agent/tool-facts.ts';
import { HOUR_MS } from '../../../shared/basics/time.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';

/** An editor may render for three hours, after the graphics were drawn here. */
const TIMEOUT_MS = 4 * HOUR_MS;

export const interchangeToolSpecs: readonly Tool[] = [
  {
    name: 'footage.send-to-app',
    summary: serverPrompt('tool.footage.send-to-app', 1),
    args: '{ "app": "davinci|capcut|premiere|aftereffects|express", "id": "edit id (default: the latest edit)", "render": false }',
    step: 'hand the edit to your video editor',
    actionClass: 'write',
    verifier: unverified('only some editors tell whether they built the edit'),
    lane: 'present',
    timeoutMs: TIMEOUT_MS,
    paths: pathsAmong('path'),
    ...KEEPS_TO_ITSELF,
    async run(args, context) {
      const { runSendToApp } = await import('./run-send-to-app.ts');
      return runSendToApp({ tool: 'footage.send-to-app', args, context });
    },
  },
];
