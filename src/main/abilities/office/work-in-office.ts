// The road that office.word and office.excel share, from the model's call to a report on what was read back.
import { basename, extname } from 'node:path';
import { said, type Said } from '../../../shared/language/said.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed } from '../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { makeFolderFor } from '../../core/files/folder-for.ts';
import { refuse, refuseChange } from '../../core/files/guard.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import { backupBeforeOverwrite, backupLine, noteWritten } from '../files/changing/backups.ts';
import { confirmed } from '../files/changing/change.ts';
import { measure, onVetted } from '../files/operation.ts';
import { officeAction, officeAsks, officeReads } from './actions.ts';
import { officeFailure, WHICH_FILE } from './outcomes.ts';
import { officeProbe } from './probe.ts';
import type { OfficeAnswer } from './script/answer.ts';
import { saveFormat } from './script/frame.ts';
import { runScript } from './script/run-script.ts';

export interface OfficeApp<Request> {
  id: 'word' | 'excel';
  /** As the person knows it. */
  name: string;
  /** What the person reads meanwhile. */
  reading: Said;
  endings: readonly string[];
  /** For any other file. */
  wrongFile: string;
  /** Throws for an action that is none, and for a target that may not be written. */
  request(action: string, path: string, args: UnknownRecord): Request;
  /** Completes a request by what stands in the document, which `look` reads. */
  settled?(request: Request, look: (request: Request) => Promise<OfficeAnswer>): Promise<Request>;
  /** Throws for a request that cannot be carried out. */
  script(request: Request, answerPath: string): string;
  /** Judges what was read back. `backup` tells where the version before the change is. */
  report(request: Request, answer: OfficeAnswer, backup: string): ToolResult | Promise<ToolResult>;
  /** Works on the file itself, where the program is missing. */
  withoutApp(action: string, path: string, args: UnknownRecord, context: ToolContext): Promise<ToolResult>;
}

interface OfficeRequest {
  action: string;
  as?: string;
}

function isSavable(target: string, app: 'word' | 'excel'): boolean {
  try {
    return Boolean(saveFormat(target, app));
  } catch {
    return false;
  }
}

/**
 * Before Office writes over a file that is there: asks the run, and keeps a copy. Gives the sentence about the copy, or
 * the answer when the person declines. A target that Office does not save to is left to the refusal of that.
 */
async function clearTarget(
  target: string,
  app: 'word' | 'excel',
  context: ToolContext,
): Promise<string | ToolResult> {
  if (!(await measure(target)) || !isSavable(target, app)) return '';
  const detail = said('Overwrite {path}.', { path: target });
  const declined = await confirmed({ action: 'write', path: target, detail }, context);
  return declined ?? backupLine(await backupBeforeOverwrite(target));
}

async function workInApp<Request extends OfficeRequest>(
  app: OfficeApp<Request>,
  path: string,
  args: UnknownRecord,
  context: ToolContext,
): Promise<ToolResult> {
  const tool = `office.${app.id}` as const;
  const action = officeAction(tool, args);
  if (action !== 'create' && !(await measure(path)))
    return failed(`${path} does not exist. To make it, use "action": "create".`);
  const run = (request: Request) =>
    runScript((answerPath) => app.script(request, answerPath), context.signal);
  const asked = app.request(action, path, args);
  const copy = !asked.as && officeAsks(tool, args) ? await backupBeforeOverwrite(path, context) : null;
  const backup = asked.as ? await clearTarget(asked.as, app.id, context) : backupLine(copy);
  if (typeof backup !== 'string') return backup;

  const isRead = officeReads(tool, args);
  // Office makes no folder by itself.
  if (!isRead) await makeFolderFor(asked.as ?? path);
  context.progress(isRead ? app.reading : said('working in {app}', { app: app.name }));
  const request = (await app.settled?.(asked, run)) ?? asked;
  const answer = await run(request);
  if (answer.ok) {
    noteWritten(path, copy, context.runId);
    return app.report(request, answer, backup);
  }
  const mayHaveChanged = ` It may have been changed all the same: read it before you try again.${backup}`;
  return officeFailure(
    `${app.name} could not ${action} ${basename(path)}`,
    answer,
    isRead ? '' : mayHaveChanged,
  );
}

export async function runOfficeTool<Request extends OfficeRequest>(
  app: OfficeApp<Request>,
  args: UnknownRecord,
  context: ToolContext,
): Promise<ToolResult> {
  const tool = `office.${app.id}` as const;
  const written = str(args.path);
  if (!resolvePath(written)) return failed(WHICH_FILE);
  async function work(path: string): Promise<ToolResult> {
    if (!app.endings.includes(extname(path).toLowerCase())) return failed(app.wrongFile);
    const installed = await officeProbe(context.signal);
    return installed[app.id]
      ? workInApp(app, path, args, context)
      : app.withoutApp(officeAction(tool, args), path, args, context);
  }
  return onVetted(written, undefined, work, officeReads(tool, args) ? refuse : refuseChange);
}
