// Requests to hand the work to a coding agent: "ask Codex to add tests".
import { either } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';

export interface CodeHandoff {
  /** In lower case; empty for the user's default agent. */
  agent: string;
  brief: string;
}

/** Names that can mean nothing else, so that "…using Codex" is enough. */
const STRICT_AGENTS = String.raw`claude[\s-]?code|codex|gemini cli|aider|copilot cli|grok cli|cursor[\s-]?agent|(?:the|my|your) coding agent`;
const STRICT_AGENT = `(?<agent>${either(STRICT_AGENTS)})`;
const AGENT = String.raw`(?<agent>${either(STRICT_AGENTS, 'claude|gemini|(?:github )?copilot(?: cli)?|grok')})\b`;
const ARABIC_AGENT = `(?<agent>${either('كلود كود|كلود|كودكس|جيميناي|جمناي|وكيل البرمجة')})`;
const THE_DEFAULT_AGENT = /coding\s+agent|وكيل\s+البرمجة/;

const HAND = '(?:hand|give|send|pass)';
const IT = '(?:it|this|that)';
const BY_MEANS_OF = '(?:with|using|via)';
const MARK = String.raw`[\s,،:;.–—-]`;
const BRIEF = '(?<brief>.+)';
const BRIEF_FIRST = String.raw`(?<brief>.+?)[,.;]?\s+`;

const HANDOFFS = [
  String.raw`(?:please\s+)?${HAND}\s+(?:${IT}\s+)?(?:over\s+)?to\s+${AGENT}${MARK}*(?:to\s+)?${BRIEF}`,
  String.raw`(?:please\s+)?(?:ask|tell|have|get|let)\s+${AGENT}${MARK}+(?:to\s+)?${BRIEF}`,
  String.raw`${BY_MEANS_OF}\s+${AGENT}${MARK}*${BRIEF}`,
  String.raw`${BRIEF_FIRST}(?:and\s+)?${HAND}\s+${IT}\s+(?:over\s+)?to\s+${AGENT}[.!]?`,
  String.raw`${BRIEF_FIRST}${BY_MEANS_OF}\s+${STRICT_AGENT}[.!]?`,
  String.raw`${either('خلي|خلّي|اطلب من|قول ل|(?:اعط|اعطي|اعطها|اعطيها) (?:ل|إلى)')}\s*${ARABIC_AGENT}${MARK}+${BRIEF}`,
].map((source) => new RegExp(`^${source}$`, 'is'));

const LEADING_MARKS = new RegExp(`^${MARK}+`);

export function readCodeHandoff(text: string): CodeHandoff | null {
  for (const handoff of HANDOFFS) {
    const said = handoff.exec(text.trim())?.groups;
    const brief = said?.brief?.replace(LEADING_MARKS, '').trimEnd() ?? '';
    const agent = said?.agent?.toLowerCase() ?? '';
    if (splitWords(brief).length >= 2) return { agent: THE_DEFAULT_AGENT.test(agent) ? '' : agent, brief };
  }
  return null;
}
