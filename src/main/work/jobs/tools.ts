// The agent's two tools for work that outlasts its run: handing off a wait, and managing automations.
import { boundsForWritten } from '../../../shared/agent/safety/run-bounds.ts';
import { textsOf } from '../../../shared/agent/tool-facts.ts';
import { naming } from '../../../shared/agent/step-words.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { shortId } from '../../agent/loop/channels.ts';
import { deskEntry } from '../../agent/runs/desk/desk.ts';
import { unverified } from '../../agent/reasoning/goal/coverage.ts';
import { failed } from '../../agent/tools/failure.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../../agent/tools/tool.ts';
import {
  endedBy,
  eventPhrase,
  filesToWrite,
  keptByAutomation,
  readAutomationRequest,
} from './automations/tool-request.ts';
import { type HandoffAnswer, handOffRun, readHandoffWait } from './host/handoff.ts';
import type { JobHost } from './host/job-host.ts';
import { INSTRUCTION_CHARS, oneLine } from './record/text.ts';

const WHAT_CHARS = 160;

const NOT_RUNNING: HandoffAnswer = { ok: false, why: 'background jobs are not running in this session' };
const NOT_LOADED =
  "Dorvane's automations are not loaded yet (the app is still starting). Try again in a moment.";

function handOff(host: JobHost | undefined, args: UnknownRecord, context: ToolContext): ToolResult {
  const what = oneLine(asString(args.what), WHAT_CHARS);
  const followUp = oneLine(asString(args.then), INSTRUCTION_CHARS);
  if (!what) return failed('say what is being waited on in "what" (e.g. "the Blender render")');
  if (!followUp) return failed('say what to do once it has finished in "then"');
  const { trigger, why } = readHandoffWait(args.wait);
  if (!trigger) return failed(why);

  const { runId = '', task: said = what, userWords } = context;
  // "My budget is 1000 now" says nothing without what it was said to.
  const follows = deskEntry(runId)?.request.follows;
  const isOwn = follows && !follows.wordsGrantNothing && !said.startsWith(follows.task);
  const task = isOwn ? `${follows.task}\n${said}` : said;
  // A task that the person has not given themselves may tell what was found on the way.
  const bounds = userWords === undefined ? boundsForWritten(context.bounds) : (context.bounds ?? {});
  const answer = host ? handOffRun(host, { runId, task, what, followUp, trigger, bounds }) : NOT_RUNNING;
  if (!answer.ok) return failed(`not handed off — ${answer.why}. Carry on in this run.`);
  return {
    ok: true,
    text: `Handed off. Dorvane now waits for ${answer.waitingOn} without looking at the screen or spending anything, and runs "${followUp}" when it happens. This run ends here; do nothing more. Should the person no longer want it: dorvane.automations {"action": "delete", "id": "${shortId(answer.jobId)}"}.`,
  };
}

/** `host` gives the job host while it is running. */
export function jobTools(host: () => JobHost | undefined): Tool[] {
  return [
    {
      name: 'job.handoff',
      summary: serverPrompt('tool.job.handoff', 1),
      args: String.raw`{ "what": "the Blender render", "wait": { "kind": "file", "path": "D:\\renders\\final.mp4", "change": true }, "then": "check the video plays, then tell the user where it is" }`,
      step: 'go on with this later',
      actionClass: 'unknown',
      verifier: unverified('the job that it makes proves its own milestone later'),
      lane: 'no-screen-in-background',
      paths: ({ wait }) => [asRecord(wait).path],
      ...KEEPS_TO_ITSELF,
      run: async (args, context) => handOff(host(), args, context),
    },
    {
      name: 'dorvane.automations',
      summary: serverPrompt('tool.dorvane.automations', 1),
      args: '{ "action": "list" } | { "action": "create", "when": { "kind": "notification", "app": "WhatsApp", "match": "Dalrin" }, "then": "draft a reply to Dalrin and show it to me", "writes"?: ["~/Documents/log.txt"] } | { "action": "update", "id": "3f2a…", "when"?: {…}, "then"?: "…" } | { "action": "pause" | "resume" | "delete", "id": "3f2a… or words from it" } | { "action": "undo" } — when.kind: notification {app?, match?}, file {path, change?}, page {url, match?}, email-reply {thread: its subject, from?}. For a time ("every day at 9") use task.schedule.',
      step: (args) => {
        const name = host()?.automationActions.called(endedBy(args));
        return naming('stop doing this by itself: {name}', name, 'set up an automation');
      },
      actionClass: 'unknown',
      verifier: unverified("it changes only Dorvane's own list of automations"),
      lane: 'quiet',
      // What it may write while nobody is there is allowed now, by whoever sees the files named.
      asks: (args) => filesToWrite(args).length > 0,
      paths: ({ when, writes }) => [asRecord(when).path, ...textsOf(writes)],
      ...KEEPS_TO_ITSELF,
      inPlainWords: ({ when }) => ({ when: eventPhrase(when), action: null, id: null }),
      changesOwn(args) {
        const request = readAutomationRequest(args, Date.now());
        return typeof request === 'object' && 'ref' in request;
      },
      keeps: (args) => keptByAutomation(args, host()?.automations.all() ?? []),
      async run(args, { bounds }) {
        const isWritten = [args.then, args.task, args.do].some((words) => words !== undefined);
        const held = isWritten ? boundsForWritten(bounds) : bounds;
        return host()?.automationActions.run(args, held) ?? failed(NOT_LOADED);
      },
    },
  ];
}
