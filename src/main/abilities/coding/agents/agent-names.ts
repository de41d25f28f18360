// Which coding agent a word or a phrase names.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { isCodingAgent } from '../catalogue/coding-tools.ts';

const NO_CHOICE = /^(?:auto|default|any)?$/i;

/** As they are said. The first that matches decides. */
const SPOKEN: readonly [id: string, words: RegExp][] = [
  ['claude', phrases(['claude(?: ?code|-code)?'], ['كلود'])],
  ['codex', phrases(['codex'], ['كودكس'])],
  ['gemini', phrases(['gemini(?: cli)?'], ['جيميناي|جمناي'])],
  ['cursor', phrases(['cursor(?: agent|-agent)?'], ['كيرسر'])],
  ['copilot', phrases(['(?:github )?copilot'], ['كوبايلوت'])],
  ['aider', phrases(['aider'])],
  ['grok', phrases(['grok|xai'], ['غروك|جروك'])],
];

export function agentNamed(text: string): string | null {
  const named = text.trim();
  if (NO_CHOICE.test(named)) return null;
  const id = named.toLowerCase();
  return isCodingAgent(id) ? id : (SPOKEN.find(([, words]) => words.test(named))?.[0] ?? null);
}

/** The agent that a job's label names; "command" for a command job, else "other". */
export function toolIdOf(label: string): string {
  const lower = label.toLowerCase();
  return SPOKEN.find(([id]) => lower.includes(id))?.[0] ?? (lower === 'command' ? 'command' : 'other');
}
