// A step in everyday words, for the step list, confirmation cards and the status line. A tool's record says them.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { isMcpTool, mcpParts, mcpWords } from '../../../../shared/agent/safety/mcp-reach.ts';
import { sayStep, type StepPhrase, type StepText } from '../../../../shared/agent/step-texts.ts';
import { phraseOf } from '../../../../shared/agent/step-words.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';

const UNNAMED: StepText = 'do one more step';

/** "mcp.stockroom.put_aside" is "put aside", with Stockroom. */
function serverStep({ tool }: ToolCall): StepPhrase | null {
  if (!isMcpTool(tool)) return null;
  const parts = mcpParts(tool);
  const server = upperFirst(mcpWords(parts.server).join(' '));
  return { text: 'do "{tool}" with {server}', values: { server, tool: mcpWords(parts.tool).join(' ') } };
}

export function stepPhrase(step: ToolCall): StepPhrase {
  const words = factsOf(step.tool)?.step;
  return words ? phraseOf(words, step.args) : (serverStep(step) ?? { text: UNNAMED });
}

export function describeStep(step: ToolCall, language?: UiLanguage): string {
  return sayStep(stepPhrase(step), language);
}

/** False for a step that has no words of its own. */
export function isNamedStep(tool: string): boolean {
  return stepPhrase({ tool, args: {} }).text !== UNNAMED;
}

export function stepStatus(step: ToolCall, language?: UiLanguage): string {
  return upperFirst(describeStep(step, language));
}
