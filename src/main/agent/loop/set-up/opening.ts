// Begins the conversation: with the opening turn, or with what an interrupted run had saved.
import { withoutQuestions } from '../../../../shared/agent/answered-task.ts';
import { asRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { provisionalBriefing } from '../../model/start-up/early-start.ts';
import { looksMultiStep } from '../../model/thinking.ts';
import { withoutMaterial } from '../../reasoning/goal/names.ts';
import { planBriefing } from '../../reasoning/plan/plan-text.ts';
import { listRuns } from '../../store/runs.ts';
import { familyLines, isIndexed } from '../../tools/prompt/catalogue.ts';
import { ruleBlocksFor, rareToolsFor, toolsNeededFor } from '../../tools/prompt/subjects.ts';
import { browserLink } from '../../tools/surfaces/desktop-links.ts';
import { toolBlocksFor } from '../../tools/prompt/stored-choices.ts';
import { readinessBlock } from '../../tools/surfaces/readiness.ts';
import { joinNotes, setTodo, tellModel } from '../channels.ts';
import { resumeTurn, turnsAsRemembered } from '../checkpoints/resume-texts.ts';
import type { RunCheckpoint } from '../checkpoints/store.ts';
import { leftBehindBy } from '../finish/left-behind.ts';
import { goLong } from '../keeping.ts';
import { promptSources } from '../links.ts';
import { openTabsBlock } from '../prompt/open-tabs.ts';
import { openingTurn } from '../prompt/opening-turn.ts';
import { recentRunsBlock } from '../prompt/recent-runs.ts';
import { describeNow, planTools } from '../prompt/tool-details.ts';
import type { RunSession } from '../session.ts';
import type { AgentTask } from '../task.ts';
import { focusLine, mayUseBrowser, provedConditions } from '../standing.ts';
import { browserIsConnected } from './browser-tabs.ts';

const log = logger('agent');

/**
 * The last day's runs, without those of this conversation: the turn tells of them already. The run of a job, or of an
 * automation, is told all that it needs, and would do again what was said to set that up.
 */
function recentRuns({ id, follows, checkpoints }: AgentTask): string {
  if (!checkpoints) return '';
  const runs = listRuns();
  const threadOf = (runId = id) => runs.find((past) => past.id === runId)?.conversation ?? runId;
  const thread = follows?.conversation ?? threadOf(follows?.from);
  return recentRunsBlock(
    runs.filter((past) => threadOf(past.id) !== thread),
    Date.now(),
  );
}

/** "Make it blue" needs the tools of what it is said about, and so does "a bit darker" after it. */
function subjectOf({ about, follows }: AgentTask): string[] {
  const before = follows ? [...(follows.earlier ?? []).map(({ said }) => said), follows.task] : [];
  return [...before.map(withoutQuestions), about];
}

const workIn = ({ task }: RunSession) => subjectOf(task).map(withoutMaterial).join('\n');

function openingText(run: RunSession): string {
  const { settings, briefing } = run;
  const { task, about, quotes, screen, follows, retryOf, unattended, fromPhone, mode, spokenLanguage } =
    run.task;
  const browserConnected = browserIsConnected();
  const browserComesBack = browserLink.current?.browserReconnectExpected() ?? false;
  return openingTurn({
    ...briefing,
    task,
    about,
    now: new Date(run.startedAt),
    focus: focusLine(run),
    toolLines: familyLines(rareToolsFor(workIn(run), briefing.hints)),
    ruleBlocks: [
      ...ruleBlocksFor(withoutMaterial(about), briefing.hints),
      ...(quotes ? [] : toolBlocksFor(about)),
    ],
    recent: recentRuns(run.task),
    screen: screen?.summary,
    follows: follows && { ...follows, leftBehind: leftBehindBy(follows.from) },
    retryOf: retryOf && { ...retryOf, leftBehind: leftBehindBy(retryOf.from) },
    unattended,
    mayWrite: run.task.mayWrite,
    fromPhone,
    askOnly: mode === 'ask',
    browserConnected,
    browserComesBack,
    ownBrowser: isIndexed('background.open'),
    apps: run.facts.apps,
    owner: run.facts.owner,
    surfaces: readinessBlock(run.readiness),
    openTabs: mayUseBrowser(run) ? openTabsBlock(run.openTabs, subjectOf(run.task).join('\n')) : '',
    defaults: promptSources.defaultsLine.current?.(settings),
    picksPlans: settings.agentPlanSelection === 'auto',
    manner: settings.agentManner,
    length: settings.agentLength,
    reportToFile: settings.agentReportFile,
    spokenLanguage,
  });
}

function planNote(run: RunSession): string {
  const plan = run.plan.written;
  if (!plan) return describeNow(run, toolsNeededFor(workIn(run), run.briefing.hints));
  return joinNotes([
    plan.partial ? provisionalBriefing(plan) : planBriefing(plan),
    describeNow(run, planTools(run)),
  ]);
}

function restore(run: RunSession, checkpoint: RunCheckpoint): void {
  const saved = structuredClone(checkpoint);
  const { steps, notes, history, todo, goal, heard = [] } = saved;
  run.turns.push(...turnsAsRemembered(saved, run.briefing.memory), resumeTurn(checkpoint, Date.now()));
  run.steps.push(...steps);
  run.notes.push(...notes);
  run.heard.push(...heard);
  if (Array.isArray(history))
    run.history.push(...history.filter((entry) => typeof asRecord(entry).action === 'string'));
  if (todo.length > 0) setTodo(run, todo);
  if (!Array.isArray(goal?.criteria) || !Array.isArray(goal.evidence)) return;
  run.goal = { ...run.goal, ...goal, task: run.task.task };
  log.info(
    `resumed with ${provedConditions(run).length} of ${goal.criteria.length} conditions already proved`,
  );
}

export function openConversation(run: RunSession): void {
  const { resume, screen, long, about } = run.task;
  if (resume) restore(run, resume);
  const longNote = long?.shouldGoLong(0) ? goLong(run) : '';

  if (!resume) {
    const images = [screen?.closeUp, screen?.image].filter((image) => image !== undefined);
    const text = joinNotes([openingText(run), planNote(run), longNote]);
    run.turns.push({ role: 'user', text, ...(images.length > 0 && { images }) });
  } else if (longNote) {
    tellModel(run, longNote);
  }
  run.thinking.signals = {
    opening: true,
    multiStep: run.judgement?.classification.shape !== 'question' && looksMultiStep(about),
    planned: run.plan.written !== null,
  };
}
