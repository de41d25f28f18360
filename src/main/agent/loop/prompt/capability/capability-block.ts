// What this machine can and cannot do for a request, told to the model before it plans anything.
import { answerOr } from '../../../../../shared/basics/attempt.ts';
import { serverPrompt } from '../../../../core/routes/server-prompts.ts';
import { triageSlots } from '../../../reasoning/triage/slots.ts';
import { joinNotes } from '../../channels.ts';
import { promptSources } from '../../links.ts';
import { connectedBlock } from './connected.ts';
import { missingProgramsBlock } from './installed.ts';
import { ownAppsBlock } from './own-apps.ts';
import { reachBlock, type ReachSources } from './reach.ts';

const ABOUT_DORVANE = serverPrompt('agent-dorvane', 1);

/** Empty unless the request is about Dorvane itself. */
function dorvaneBlock(task: string): string {
  if (!triageSlots.dorvaneIntent.current?.(task)) return '';
  const state = answerOr(() => promptSources.dorvaneState.current?.(task), '');
  return state ? `${ABOUT_DORVANE}\n${state}` : ABOUT_DORVANE;
}

export function capabilityBlock({
  task,
  facts,
  found,
  people = answerOr(() => promptSources.people.current?.(), []),
}: ReachSources & { task: string }): string {
  return (
    dorvaneBlock(task) ||
    joinNotes([
      missingProgramsBlock(task),
      ownAppsBlock(task),
      connectedBlock(task, found),
      reachBlock(task, { people, facts, found }),
    ])
  );
}
