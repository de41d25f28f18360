// `footage.edit` and `footage.shorts`: a request in words is carried out whole, up to the finished files.
import path from 'node:path';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asNumber, asRecord, isFiniteNumber, isOneOf } from '../../../../shared/basics/records.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { fillPlaceholders, said, type Said } from '../../../../shared/language/said.ts';
import type { EDL } from '../../../../shared/video/footage/edl.ts';
import { unknownArgument } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { stamp } from '../../media/transcript/clock.ts';
import { badArguments, pathArguments, textArgument } from '../../video-projects/tools/arguments.ts';
import { lackOf } from '../../video-render/export/status.ts';
import { withoutTwins } from '../edits/picture.ts';
import {
  exportEdit,
  failureOf,
  lackOfCaptions,
  loudnessOf,
  placesOf,
  shrunkSize,
} from '../export/export-edit.ts';
import { NO_TRANSCRIPT, resolveWithCaptions } from '../export/export-footage.ts';
import type { PlanResult } from '../plan/apply-plan.ts';
import { changesIn, type EditPlan, isEmptyPlan } from '../request/edit-plan.ts';
import { parseRequest } from '../request/parse-request.ts';
import { editorHandOff } from '../slots.ts';
import { saveChanged } from '../store/edl-store.ts';
import { carryOutPlan } from './carry-out.ts';
import { CHANGES } from './change-tools.ts';
import { CHANGE_FIELDS, CHANGE_NAMES } from './fields.ts';
import { LOOK, picturesOf } from './saved-pictures.ts';
import { type Call, findEditAndCache, holdToFolders, Refusal } from './target.ts';

/** It may quote whole sentences. */
const LONGEST_REQUEST = 4000;
const LONGEST_APP = 20;
const LONGEST_FORMAT = 12;

const UNDERSTOOD =
  'nothing in that request is an edit this understands. Say it as one of: captions (style plate/glossy/stroke/karaoke), ' +
  'cut the silences, cut the ums, vertical / square / 16:9, N shorts, split by chapter, lower third with "name", ' +
  'stats on screen, progress bar, end card, music (with a file in "media"), louder/quieter, ' +
  'keep or cut "from 0:10 to 0:40". Or list the changes by their fields in "edits". Or use footage.describe for what is in it.';

export const fileAt = (file: string) => ({ path: file, name: path.basename(file), bytes: sizeOf(file) });

async function handOff(
  app: string,
  { context }: Call,
  carryOut: () => Promise<PlanResult>,
): Promise<ToolResult> {
  const handOver = editorHandOff.current;
  if (!handOver)
    return failed(
      'an edit cannot be handed to other editors here. Without "app" it is made in Dorvane itself',
    );
  const key = handOver.appKeyOf(app);
  if (!key) return failed(`unknown app "${app}" (davinci | capcut | premiere | aftereffects | express)`);
  try {
    const { edl } = await carryOut();
    return await handOver.sendToApp(edl, key, context);
  } catch (error) {
    return failed(`handing it to ${app} failed: ${errorMessage(error)}`);
  }
}

/** One after the other. The card plays the last one. */
async function exportAll(edls: readonly EDL[], { context }: Call) {
  const { signal, runId, progress } = context;
  const saved: string[] = [];
  const reasons: string[] = [];
  const notes = new Set<string>();
  const images: NonNullable<ToolResult['images']> = [];
  for (const [at, edl] of edls.entries()) {
    if (signal.aborted) break;
    const onProgress = (line: Said) =>
      progress(
        edls.length > 1
          ? said('Saving {n} of {total}: {line}', { n: at + 1, total: edls.length, line })
          : said('Saving: {line}', { line }),
      );
    const open = at === edls.length - 1;
    const made = await exportEdit(edl, { signal, runId, open, onProgress });
    const { ok, result } = made;
    notes
      .add(shrunkSize(made))
      .add(lackOfCaptions(made))
      .add(placesOf(made))
      .add(loudnessOf(result))
      .add(fillPlaceholders(lackOf(result) ?? ''));
    images.push(...(await picturesOf(made, edls.length)));
    if (ok && result.outputPath) saved.push(result.outputPath);
    else reasons.push(failureOf(result));
  }
  return { saved, notes, images, reasons: reasons.length > 0 || saved.length > 0 ? reasons : ['stopped'] };
}

/** Less comes from whole frames. */
const LEAST_CHANGE_MS = 100;

/** Where a change has made it shorter or longer, a closing card after the footage included. */
function newLength(before: EDL, after: EDL): string {
  const [old, length] = [resolveWithCaptions(before).durationMs, resolveWithCaptions(after).durationMs];
  return Math.abs(length - old) < LEAST_CHANGE_MS ? '' : `It is ${stamp(length)} long now.`;
}

const lengthOf = (edl: EDL) => stamp(resolveWithCaptions(edl).durationMs);

async function saveResult(before: EDL, { edl, did, extra }: PlanResult, call: Call): Promise<ToolResult> {
  const summary = did.filter(Boolean).join('. ');
  const { saved, notes, images, reasons } = await exportAll(extra.length > 0 ? extra : [edl], call);
  const [first, ...others] = saved;
  if (!first) return failed(`${summary}. But saving failed: ${reasons.join('; ')}`);
  const length = extra.length > 0 ? `Length: ${extra.map(lengthOf).join(', ')}` : newLength(before, edl);
  const lines = [
    `${summary}. Saved and verified (playing now):`,
    ...saved.map((file) => `  ${file}`),
    ...(reasons.length > 0 ? [`Not saved: ${reasons.join('; ')}`] : []),
    ...[length, ...notes].filter(Boolean),
    ...(images.length > 0 ? [LOOK] : []),
  ];
  return {
    ok: true,
    text: lines.join('\n'),
    file: fileAt(first),
    moreFiles: others.map(fileAt),
    ...(images.length > 0 && { images }),
  };
}

const BY_FIELDS =
  'Give all of it by its fields instead, without "request": each change in "edits", the length in "seconds", the size in "max_mb", and shorts with footage.shorts. Tell the user what none of them can do.';
const NOT_YET = 'nothing was changed or saved yet';

/** Named before anything is drawn, which takes minutes. */
function refuseUnread(unread: readonly string[]): void {
  if (unread.length > 0)
    throw new Refusal(
      `${NOT_YET}: "request" asks for more than it can say (${quotedList(unread)}). ${BY_FIELDS}`,
    );
}

/** One after the other, each as the tool for such changes takes it: [{ "cut": { "words": "as I said" } }]. */
async function makeChanges(edl: EDL, call: Call): Promise<Pick<PlanResult, 'edl' | 'did'>> {
  let changed = edl;
  const did: string[] = [];
  for (const [at, entry] of changesIn(call.args).entries()) {
    const [[name, fields] = [''], ...others] = Object.entries(entry);
    const place = `${NOT_YET}, because of edit ${at + 1} in "edits"`;
    if (!isOneOf(name, CHANGE_NAMES) || others.length > 0)
      throw new Refusal(`${place}: each is one of ${CHANGE_NAMES.join(', ')}, with its fields`);
    const problem = unknownArgument(asRecord(fields), CHANGE_FIELDS[name], `"${name}"`);
    if (problem) throw new Refusal(`${place}: ${problem.message} ${problem.hint}`);
    const made = await CHANGES[name](changed, { ...call, args: asRecord(fields) }).catch((error: unknown) => {
      throw error instanceof Refusal ? new Refusal(`${place}: ${error.message}`, { cause: error }) : error;
    });
    if (made.isMissing) throw new Refusal(`${place}: ${made.did}`);
    changed = holdToFolders(made.edl, call);
    did.push(made.did);
  }
  return { edl: withoutTwins(edl, changed), did };
}

async function editBy(request: string, call: Call, given?: EditPlan): Promise<ToolResult> {
  const { args, context } = call;
  const { edl, cache } = await findEditAndCache(call, NO_TRANSCRIPT);
  const { plan: asked, unread } = given
    ? { plan: given, unread: [] }
    : parseRequest(request, pathArguments(args.media), cache.durationMs);
  const plan = {
    ...asked,
    ...(isFiniteNumber(args.max_mb) && args.max_mb > 0 && { maxMb: args.max_mb }),
    ...(!given && isFiniteNumber(args.seconds) && args.seconds > 0 && { maxSeconds: args.seconds }),
  };
  const hasChanges = changesIn(args).length > 0;
  const carryOut = async () => {
    const changed = await makeChanges(edl, call);
    // A song in "media" is there already, as loud as was asked for, where "edits" has it too.
    const { music, ...others } = plan;
    const isThere = hasChanges && music !== undefined && changed.edl.audio.music?.path === music;
    const left = isThere ? others : plan;
    const result = await carryOutPlan(changed.edl, cache, left, request, call, true);
    if (result.missing.length > 0)
      throw new Refusal([NOT_YET, ...result.missing, ...(request ? [BY_FIELDS] : [])].join('. '));
    const kept = saveChanged(withoutTwins(edl, result.edl));
    return { ...result, did: [...changed.did, ...result.did], edl: kept };
  };
  const app = textArgument(args.app, LONGEST_APP).toLowerCase();
  if (!isEmptyPlan(plan) && !plan.describe) refuseUnread(unread);
  if (app) return handOff(app, call, carryOut);
  if (isEmptyPlan(plan) && (request || !hasChanges)) return badArguments(UNDERSTOOD);

  context.progress(said('Editing'));
  const result = await carryOut();
  const { did, extra, ask, answer } = result;
  if (answer && did.length === 0 && extra.length === 0) return succeeded(answer);
  if (ask) return succeeded(`${did.map((sentence) => `${sentence}. `).join('')}ASK the user: ${ask}`);
  return saveResult(edl, result, call);
}

export function runEdit(call: Call): Promise<ToolResult> {
  const { args, context } = call;
  const task = changesIn(args).length > 0 || args.seconds !== undefined ? '' : context.task;
  const given = [args.request, args.change, task].map((text) => textArgument(text, LONGEST_REQUEST));
  return editBy(given.find(Boolean) ?? '', call);
}

export function runShorts(call: Call): Promise<ToolResult> {
  const { args } = call;
  const count = clamp(Math.round(asNumber(args.count, 3)), 1, 10);
  const seconds = clamp(Math.round(asNumber(args.seconds, 60)), 10, 180);
  const format = textArgument(args.format, LONGEST_FORMAT) || '9:16';
  const task = textArgument(call.context.task, LONGEST_REQUEST);
  return editBy(task, call, { shorts: { count, seconds }, format });
}
