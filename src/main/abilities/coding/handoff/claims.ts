// Keeps an answer from saying that a coding agent has the job when nothing shows it. Pure.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import type { Handoff } from './ledger.ts';

const MAX_CLAIM = 200;

const AGENTS = phrases([
  'claude(?: code)?|codex|cursor(?: agent)?|gemini(?: cli)?|aider|copilot(?: cli)?|grok(?: cli)?',
  '(?:the|your) coding agent',
]);
const HANDED = splitWords(`
  started starting launched launching handed handing gave given sent passed passing prompted prompting asked asking
  told`);
const WORKED = splitWords(`
  running ran wrote written built implemented made added created changed edited fixed finished completed done`);
const AT_WORK = 'working|writing|building|implementing|making|editing|fixing|creating|on it';
const WORKING = phrases([...WORKED, 'work(?:ed|ing) on', `(?:is|are|was)(?: now)? (?:${AT_WORK})`]);
const HANDING = phrases([...HANDED, 'kicked off']);
const IS_AT_WORK = new RegExp(
  String.raw`['’]s(?:\s+now)?\s+(?:${AT_WORK.replace(' ', String.raw`\s+`)})\b`,
  'i',
);
const DENIED = phrases(["not|never|didn't|couldn't|could not|wasn't|isn't|failed|unable|no sign|nothing"]);

/** Without one of them, a "cursor" that was made larger is the mouse's, and "Claude" a colleague. */
const HANDING_TOOLS = wordSet('code.build code.claude code.start code.terminal');

/** The first sentence that says a coding agent took or did the work; empty when none does. Once its job was started, that may be said. */
export function handoffClaim(answer: string, isStarted = false): string {
  const claim = answer
    .split(/(?<=[.!?])\s+|[\r\n]+/)
    .map((sentence) => sentence.trim())
    .find(
      (sentence) =>
        AGENTS.test(sentence) &&
        ((!isStarted && HANDING.test(sentence)) || WORKING.test(sentence) || IS_AT_WORK.test(sentence)) &&
        !sentence.endsWith('?') &&
        !DENIED.test(sentence),
    );
  if (!claim) return '';
  return claim.length > MAX_CLAIM ? `${claim.slice(0, MAX_CLAIM - 3)}…` : claim;
}

/** The text that sends such an answer back, or null. `tools` are those that the run has called. */
export function unprovedHandoffClaim(
  answer: string,
  handoffs: readonly Handoff[],
  tools: readonly string[],
): string | null {
  const isStarted = handoffs.some(({ started }) => started);
  const claim = handoffClaim(answer, isStarted);
  const proved = handoffs.some(({ received }) => received);
  if (!claim || proved || !tools.some((tool) => HANDING_TOOLS.has(tool))) return null;
  const results = handoffs.map(({ agent, cwd, how }) => `${agent} in ${cwd}: not proved (${how})`).join('; ');
  const truth = isStarted
    ? 'say that it was started, and nothing about it working'
    : 'say plainly that the coding agent did not get the job (or that it could not be confirmed), what you did do, and nothing about it working, running or being started';
  return `NOT PROVED. Your answer says: "${claim}". Nothing in this run shows a coding agent received the job — ${results || 'no coding tool in this run finished a hand-off'}. A process list, a launched window or a started command is not proof. Rewrite the answer in the user's language: ${truth}.`;
}
