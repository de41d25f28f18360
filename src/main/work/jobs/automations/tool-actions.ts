// What the automation tool does and answers. Its last changes can be undone, one at a time and across runs.
import { isDeepStrictEqual } from 'node:util';
import { bothBounds, type RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { describeEvent, withoutBaseline } from '../../../../shared/jobs/trigger.ts';
import type { AutomationStatus } from '../../../../shared/jobs/views.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { shortId } from '../../../agent/loop/channels.ts';
import { section } from '../../../agent/reasoning/text-blocks.ts';
import { TASKS_READ_ONLY } from '../../../agent/store/agent-file.ts';
import { fail, failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import type { JobEngine } from '../engine/engine.ts';
import type { AutomationHost } from './automation-host.ts';
import { type Automation, type AutomationChange, isListed, isLive } from './automation.ts';
import { type Change, type OtherWork, otherWork } from './other-work.ts';
import {
  type AutomationRequest,
  namedAutomations,
  readAutomationRequest,
  resolveNamed,
} from './tool-request.ts';

const MAX_AUTOMATIONS = 25;
const UNDO_KEPT = 20;

const STATE_WORDS: Partial<Record<AutomationStatus, string>> = {
  paused: 'paused',
  proposed: 'suggested, not on',
};

const SWITCHES = {
  pause: { status: 'paused', already: 'Already paused', summary: 'paused', answer: 'Paused' },
  resume: { status: 'accepted', already: 'Already on', summary: 'resumed', answer: 'On again' },
} as const;

interface UndoEntry {
  summary: string;
  /** What that turns on again is held to `bounds`. */
  takeBack(bounds: RunBounds): unknown;
}

const NOT_KEPT = 'an automation is not saved in Incognito, so there can be none.';

type RequestOf<Action> = Extract<AutomationRequest, { action: Action }>;

const refused = (why: string) => failed(fail('REFUSED', why));

function automationLine({ id, status, when, then }: Automation): string {
  return `- ${shortId(id)} [${STATE_WORDS[status] ?? 'on'}] every time ${describeEvent(when)}: ${then}`;
}

function listText(all: readonly Automation[], others: readonly OtherWork[]): string {
  const listed = all.filter(isListed);
  const heading =
    listed.length === 0
      ? 'No automations yet. Create one with action "create", a "when" and a "then".'
      : `${counted(listed.length, 'automation')} (shown on Dorvane's Jobs page):`;
  return [
    heading,
    ...listed.map(automationLine),
    ...section(
      'Also at work, or to run later (shown on the Scheduled and Jobs pages):',
      others.map(({ line }) => line),
    ),
  ].join('\n');
}

export class AutomationActions {
  readonly #host: AutomationHost;
  readonly #engine: JobEngine;
  #undoStack: UndoEntry[] = [];

  constructor(host: AutomationHost, engine: JobEngine) {
    this.#host = host;
    this.#engine = engine;
  }

  /** Whatever a call makes or turns on is held to `bounds`, those of the run that calls. */
  run(args: UnknownRecord, bounds: RunBounds = {}, now = Date.now()): ToolResult {
    const request = readAutomationRequest(args, now);
    if (typeof request === 'string') return failed(fail('BAD_ARGS', request));
    if (request.action === 'list') return succeeded(this.#list());
    if (request.action === 'undo') return this.#undo(bounds);
    if (isIncognito() && (request.action === 'create' || request.action === 'update'))
      return refused(NOT_KEPT);
    if (request.action === 'create') return this.#create(request, bounds);

    const found = this.#find(request.ref);
    if (typeof found === 'string') return failed(found);
    if ('line' in found) return this.#changeOther(found, request.action, bounds);
    const before = structuredClone(found.automation);
    const held = bothBounds(before.bounds ?? {}, bounds);
    if (request.action === 'update') return this.#update(before, { ...request, bounds: held });
    return request.action === 'delete' ? this.#delete(before) : this.#switch(before, request.action, held);
  }

  /** For the card: what is done by the one that a call names. */
  called(ref: string): string {
    const found = this.#find(ref);
    return typeof found === 'string' ? '' : found.does;
  }

  #find(ref: string) {
    return resolveNamed([...namedAutomations(this.#host.all()), ...this.#others()], ref);
  }

  /** Without the jobs of automations, which end with these. */
  #others(): OtherWork[] {
    return otherWork(this.#engine).filter(({ id }) => !this.#host.automationJobs.has(id));
  }

  #list(): string {
    return listText(this.#host.all(), this.#others());
  }

  #changeOther(work: OtherWork, how: Change, bounds: RunBounds): ToolResult {
    if (isIncognito()) return refused(TASKS_READ_ONLY);
    const changed = work.change(how, bounds);
    if (typeof changed === 'string') return failed(changed);
    const { answer, takeBack } = changed;
    if (takeBack) this.#push({ summary: `the change to "${work.does}"`, takeBack });
    return succeeded(answer);
  }

  #push(entry: UndoEntry): void {
    this.#undoStack = [...this.#undoStack, entry].slice(-UNDO_KEPT);
  }

  #remember(verb: string, { id, then }: Automation, before: Automation | null): void {
    this.#push({
      summary: `${verb} "${then}"`,
      takeBack: (bounds) =>
        before
          ? this.#host.restore({ ...before, bounds: bothBounds(before.bounds ?? {}, bounds) })
          : this.#host.remove(id),
    });
  }

  /** Says why an automation that is on cannot fire yet. */
  #warned(text: string, { when, status }: Automation): ToolResult {
    const blocker = status === 'accepted' && this.#host.blocker(when);
    return succeeded(blocker ? `${text}\nNote: it cannot fire yet — ${fillPlaceholders(blocker)}` : text);
  }

  #undo(bounds: RunBounds): ToolResult {
    const entry = this.#undoStack.pop();
    if (!entry) return failed('there is no automation change to undo.');
    entry.takeBack(bounds);
    return succeeded(`Undone: ${entry.summary}.\n${this.#list()}`);
  }

  #create({ when, then, writes }: RequestOf<'create'>, bounds: RunBounds): ToolResult {
    const live = this.#host.all().filter(isLive);
    if (live.length >= MAX_AUTOMATIONS)
      return refused(`there are already ${MAX_AUTOMATIONS} automations. Delete or change one first.`);
    const twin = live.find(
      (other) =>
        other.then.toLowerCase() === then.toLowerCase() &&
        isDeepStrictEqual(withoutBaseline(other.when), when),
    );
    if (twin) return succeeded(`That automation already exists:\n${automationLine(twin)}`);

    const made = this.#host.create({ when, then, writes, bounds });
    if (!made) return refused('that automation could not be made.');
    this.#remember('made', made, null);
    return this.#warned(
      `Automation on. Every time ${describeEvent(when)}: ${then.replace(/\.$/, '')}. It is on Dorvane's Jobs page (id ${shortId(made.id)}), anything it would send still asks first, and "undo" takes it back.`,
      made,
    );
  }

  #update(before: Automation, change: AutomationChange): ToolResult {
    const changed = this.#host.update(before.id, change);
    if (!changed) return refused('that automation could not be changed.');
    this.#remember('changed', before, before);
    return this.#warned(`Changed:\n${automationLine(changed)}`, changed);
  }

  #switch(before: Automation, action: keyof typeof SWITCHES, held: RunBounds): ToolResult {
    const words = SWITCHES[action];
    if (before.status === 'proposed')
      return failed(
        'that one is only a suggestion and is not on. Create it, or turn it on from the Jobs page.',
      );
    if (before.status === words.status) return succeeded(`${words.already}:\n${automationLine(before)}`);
    const changed = this.#host.setStatus(before.id, words.status, held);
    if (!changed) return failed('that automation could not be changed.');
    this.#remember(words.summary, before, before);
    return this.#warned(`${words.answer}:\n${automationLine(changed)}`, changed);
  }

  #delete(before: Automation): ToolResult {
    if (!this.#host.remove(before.id)) return failed('that automation could not be deleted.');
    this.#remember('deleted', before, before);
    return succeeded(
      `Deleted: every time ${describeEvent(before.when)}: ${before.then.replace(/\.$/, '')}. "undo" puts it back.`,
    );
  }
}
