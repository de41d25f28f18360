// The system prompt. Its beginning is the same for every turn of every run, so the model's cache can serve it.
import { answerOr } from '../../../../shared/basics/attempt.ts';
import { capabilityOn } from '../../../core/machine/capabilities.ts';
import { routeSentinel, serverPrompt } from '../../../core/routes/server-prompts.ts';
import { toolIndex } from '../../tools/prompt/catalogue.ts';
import { promptSources } from '../links.ts';

const RULES = serverPrompt('agent-rules', 5);
const RULES_LINUX = serverPrompt('agent-rules-linux', 5);
/** The model route puts the skills that fit the request here. */
const SKILLS_SENTINEL = routeSentinel('skills');
const PERSONA_SENTINEL = routeSentinel('persona');

function rulesFor(uiAutomation: boolean): string {
  return uiAutomation ? RULES : RULES_LINUX;
}

export function agentSystemPrompt(): string {
  const builtIn = `${rulesFor(capabilityOn('ui-automation'))}\n\n${toolIndex()}\n`;
  return `${builtIn}${promptSources.mcpCatalogue.current?.() ?? ''}\n${SKILLS_SENTINEL}`;
}

/** For the end of the memory block. */
export function personaSentinelFor(): string {
  return answerOr(() => promptSources.personaReady.current?.(), false) ? `\n\n${PERSONA_SENTINEL}` : '';
}
