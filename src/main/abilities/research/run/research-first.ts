// Whether a run first looks up how its task is done, and what it is told of the answer.
import { openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { wasStopped } from '../../../agent/reasoning/outcome/outcome.ts';
import { needsCodingAgent } from '../../../agent/reasoning/research/coding-task.ts';
import { unfamiliarApp } from '../../../agent/reasoning/research/unfamiliar-app.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';

const FOLLOW_PROMPT = serverPrompt('agent-research-follow', 1);

export interface ResearchFacts {
  task?: string;
  /** The request classifier's, such as "multi" for work of several steps. */
  shape?: string;
  followUp: boolean;
  resumed: boolean;
  browserConnected: boolean;
  recipes: readonly { proved?: boolean; result: string }[];
  /** Skill tags. */
  hints: readonly string[];
  skillsServed: boolean;
  /** A service that the person has connected covers the request. */
  connectedTask: boolean;
  /** The request is about Dorvane itself. */
  dorvaneTask: boolean;
  replicate: boolean;
}

export interface ResearchDecision {
  research: boolean;
  /** For the trace. */
  why: string;
}

/** The tags that stand for a skill which says how the work is done. */
const KNOWN_SKILL_TAGS = wordSet(`dorvane mail whatsapp calendar media excel documents pdf files terminal
  screen-recording research coding claude-code codex cursor gemini github photoshop illustrator indesign premiere
  after-effects acrobat lightroom audition adobe-express autocad blender vscode figma canva msexcel msword powerpoint
  presentation google-sheets google-docs google-slides google-drive notion-db capcut davinci obs git pr-review run-tests
  dev-setup api-testing asset-export brand-kit image-convert drafting editing-pass medium substack wordpress resume
  academic proposal invoicing crm client-onboarding meeting-followup scheduling esign outreach slack-admin status-update
  project-board video-meetings support-triage canned-replies refunds shopify x-twitter linkedin instagram facebook tiktok
  content-calendar`);

const QUESTION = openingWords(
  'what|who|when|where|which|why|how|is|are|does|do|did|can|could|should|would|will',
);

/** A thing that is named within so many characters. */
const soon = (chars: number, things: string) => String.raw`\b.{0,${chars}}\b(?:${things})`;

/** Words for work that has a procedure. */
const PROCEDURE = wholeWords(
  String.raw`set\s*up|configure|enable|disable|(?:turn|switch) (?:on|off)`,
  `change (?:my|the|its|their)${soon(30, 'settings?|password|name|headline|photo|picture|plan|domain|email|language|theme|billing|privacy')}`,
  'install|uninstall|export|import|integrate|migrate|automate|customi[sz]e|publish|deploy|register|verify',
  String.raw`upgrade|downgrade|(?:connect|link) \S+ (?:to|with)`,
  'cancel (?:my|the) (?:subscription|plan|account|membership|order)',
  `create (?:an?|my|the|new)${soon(30, 'account|page|site|store|campaign|workspace|channel|project|board|filter|rule|workflow|automation|webhook|form|survey|template|signature|label|group|playlist|api key|token|app password')}`,
  `add (?:an?|my|the|new)${soon(30, 'domain|user|member|integration|payment method|filter|rule|signature|webhook|widget|plugin|extension')}`,
  `schedule (?:an?|my|the)${soon(20, 'post|campaign|newsletter|broadcast')}`,
);

const yes = (why: string): ResearchDecision => ({ research: true, why });
const no = (why: string): ResearchDecision => ({ research: false, why });

export function wantsResearch(facts: ResearchFacts): ResearchDecision {
  const { shape = 'unclassified', recipes, hints } = facts;
  const task = facts.task?.trim() ?? '';
  if (!task) return no('no task');
  if (facts.dorvaneTask) return no('about Dorvane itself — its own settings tools do it');
  if (hints.includes('video-make')) return no('a video — video.make looks the topic up itself');
  if (facts.replicate) return no('a replication — who did this best is looked up instead of how to');
  if (!facts.browserConnected) return no('Chrome is not connected');
  if (facts.resumed) return no('a resumed run already has its approach');
  if (facts.followUp) return no('a follow-up continues work already done');
  if (facts.connectedTask) return no('a connected account covers it — its tools are the procedure');
  if (shape !== 'multi') return no(`the task is ${shape}, not multi-step work`);
  if (QUESTION.test(task)) return no('a question — answering it is the search');

  const proved = recipes.filter((recipe) => recipe.proved);
  const app = proved.length > 0 ? null : unfamiliarApp(task);
  if (app) return yes(`${app} has no skill yet — look up how it is done there`);
  if (needsCodingAgent(task)) return no('a coding job — it goes to the coding agent');
  if (proved.some(({ result }) => !wasStopped(result)))
    return no('a proved recipe from a previous run covers it');
  const skill = facts.skillsServed && hints.find((tag) => KNOWN_SKILL_TAGS.has(tag));
  if (skill) return no(`the "${skill}" skill covers it`);
  return PROCEDURE.test(task)
    ? yes('procedure work with no recipe or skill for it')
    : no('everyday work the agent already knows how to do');
}

/** The empty text when nothing was found. */
export function researchBlock(question: string, found: string): string {
  const answer = found.trim();
  return (
    answer &&
    `\n\nHOW THIS IS DONE — before starting, Dorvane looked it up ("${question}") so you can do it the way people actually do it:\n${answer}\n\n${FOLLOW_PROMPT}`
  );
}
