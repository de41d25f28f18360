// What the loop asks of features that stand above it, one slot for each. While a slot is empty the run simply
// goes without. See docs/agent/agent-loop.md.
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { Guard, Slot } from '../../../shared/basics/slot.ts';
import type { CommandResult } from '../../../shared/browser/protocol.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import type { SpeechStatistics } from '../model/cost/metrics-text.ts';
import type { RunSession } from './session.ts';

/** The person's browser. Whether it is connected is asked of `browserLink`. */
export interface PageLink {
  browserCommand(name: string, params?: UnknownRecord, timeoutMs?: number): Promise<CommandResult>;
}
export const pageLink = new Slot<PageLink>('pageLink');

export interface ServiceEntry {
  id: string;
  label: string;
  tools: readonly string[];
  /** Its web address. */
  browser: string;
  /** It has tools that work. */
  live: boolean;
}

/** The person's connected accounts. */
export interface ServicesLink {
  /** In the order of display. GitHub has its own sign-in and is not among them. */
  catalogue(): readonly ServiceEntry[];
  isConnected(id: string): boolean;
  freshIntegrationStatus(): Promise<void>;
  googleAccountsLine(): string;
  isGoogleDataTool(tool: string): boolean;
}
export const servicesLink = new Slot<ServicesLink>('servicesLink');

export interface ResearchLink {
  aiModeSearch(
    query: string,
    signal: AbortSignal | undefined,
    budgetMs: number,
  ): Promise<{ ok: true; text: string; sources: number } | { ok: false; why: string }>;
  /** What the run's searches have found, or the empty text. */
  foundSoFar(run: RunSession): string;
}
export const researchLink = new Slot<ResearchLink>('researchLink');

/** The library of procedures. */
export interface SkillsLink {
  /** The tags of the skills that a request calls for. */
  skillHints(task: string): string[];
}
export const skillsLink = new Slot<SkillsLink>('skillsLink');

/** A problem that a run got past, and how. */
export interface FoundFix {
  problem: string;
  tool: string;
  app: string;
  fix: string;
  query?: string;
  patchId?: string;
}

export interface PatchRequest {
  runId: string;
  task: string;
  skillIds: readonly string[];
  signature: string;
  error: string;
  observations: readonly string[];
  environment: string;
  research?: string;
  app?: string;
}

/** What earlier runs have taught, and the service that suggests fixes. */
export interface LearningLink {
  problemWords(text: string): string;
  /** The text without anything personal, within `limit` characters. */
  shareable(text: string, limit: number): string;
  recallConclusion(problem: string, tool: string, app: string): { id: string; fix: string } | null;
  noteConclusionUsed(id: string, helped: boolean): void;
  addConclusion(conclusion: FoundFix & { origin: 'research'; runId: string }): void;
  requestPatch(request: PatchRequest, signal?: AbortSignal): Promise<{ id?: string; hint?: string } | null>;
  reportPatch(patchId: string, helped: boolean): void;
}
/** A guard, because it decides what is fit to leave a run. */
export const learningLink = new Guard<LearningLink>('learningLink');

/** A run that has ended well, for what it teaches of the person. */
export interface LearnableRun {
  runId: string;
  /** The request, with the answers to the agent's questions. */
  task: string;
  /** Whether the person has told something about themselves that lasts. Of a job only its last run says so. */
  tells: boolean;
  /** Whom the run has written to, with their addresses where those are known. */
  reached: readonly string[];
  transcript: string;
}

/** Learns about the person from a run that has ended. Not waited for; the signal is the run's own. */
export const runLearning = new Slot<(run: LearnableRun, signal: AbortSignal) => unknown>('runLearning');

/** The agent's voice. */
export interface SpeechLink {
  /** `priority` makes waiting status lines obsolete; `drop` skips this line when others are waiting. */
  speak(text: string, voice: string | undefined, options: { priority?: boolean; drop?: boolean }): void;
  stopSpeaking(): void;
  isSpeaking(): boolean;
  trimForDetail(text: string, detail: Settings['agentVoiceDetail']): string;
  speechStats(): SpeechStatistics;
}
export const speechLink = new Slot<SpeechLink>('speechLink');

/** Whether the person's wallet holds a payment card. */
export const walletHasCard = new Slot<() => boolean>('walletHasCard');

/** Texts for the prompt that other features own. */
export const promptSources = {
  /** Empty, or beginning with its own blank line. */
  mcpCatalogue: new Slot<() => string>('promptSources.mcpCatalogue'),
  /** The sentence that names the person's default browser, mail, calendar and chat. */
  defaultsLine: new Slot<(settings: Settings) => string>('promptSources.defaultsLine'),
  /** The names of the people whom the person knows. */
  people: new Slot<() => readonly string[]>('promptSources.people'),
  /** What a request about Dorvane itself needs to know of its current state. */
  dorvaneState: new Slot<(task: string) => string>('promptSources.dorvaneState'),
  personaReady: new Slot<() => boolean>('promptSources.personaReady'),
};
