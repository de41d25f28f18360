// What is asked and told about precedents: the question for the web, and the blocks for the model.
import { cutText } from '../../../../shared/text/cut.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import type { Category, ReplicateIntent } from './intent.ts';

const MAX_LEADS_CHARS = 6000;

const LEADS_PROMPT = serverPrompt('agent-replicate-leads', 1);
const PLAN_PROMPT = serverPrompt('agent-replicate-plan', 1);

const WHAT_THEY_DID: Record<Category, string> = {
  outreach: 'won their first clients with cold email and outreach sequences',
  pitch: 'pitched investors with a deck that raised money',
  landing: 'wrote a landing or pricing page that converted',
  onboarding: 'onboarded new customers with an email sequence',
  ads: 'ran ads that paid off',
  launch: 'launched',
  social: 'built an audience and won customers',
  content: 'grew with a content strategy',
  sales: 'built a sales sequence that closed deals',
  growth: 'promoted themselves and got their first customers',
};

function withArticle(kind: string): string {
  return `${/^(?:[aeio]|u(?!ni|se|su))/i.test(kind) ? 'an' : 'a'} ${kind}`;
}

function channelWords({ channel, category }: ReplicateIntent): string {
  if (channel !== 'email') return channel ? ` on ${channel}` : '';
  return WHAT_THEY_DID[category].includes('email') ? '' : ' by email';
}

/** Names the kind of business, and never the business itself. */
export function precedentQuery(intent: ReplicateIntent): string {
  const { kind, category, market } = intent;
  const who = kind ? `${withArticle(kind)} or a similar business` : 'businesses like this one';
  const where = channelWords(intent) + (market ? ` (in ${market} first, then anywhere)` : '');
  return `Who did this best: real, named examples of how ${who} ${WHAT_THEY_DID[category]}${where}. For each: exactly what they did step by step (channel, sequence, timing, offer), what their actual posts, emails, pages or ads looked like, and the results they reported, with links to the sources.`;
}

export function replicateBrief(intent: ReplicateIntent): string {
  const { category, channel, business, kind, market, language, resultOnly } = intent;
  const parts = [
    `outcome: ${category}${channel ? ` (${channel})` : ''}`,
    business && `business: ${business}${kind && kind !== business ? ` (${kind})` : ''}`,
    market && `market: ${market}`,
    `answer in: ${language === 'ar' ? 'Arabic' : 'English'}`,
    `format: ${resultOnly ? 'assets first, precedents as a footnote' : 'who did this best, your version, the assets'}`,
  ];
  return `\n\nREPLICATE — ${parts.filter(Boolean).join('; ')}.`;
}

/** The empty text when nothing was found. */
export function replicateLeadsBlock(question: string, found: string): string {
  const leads = cutText(found.trim(), MAX_LEADS_CHARS);
  return leads && `\n\nPRECEDENT LEADS — a first search ("${question}"):\n${leads}\n\n${LEADS_PROMPT}`;
}

export function replicatePlanLine(): string {
  return PLAN_PROMPT;
}
