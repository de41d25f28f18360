// Carries out one step of a plan.
import { said, type Sayable } from '../../../../shared/language/said.ts';
import { platform } from '../../../../platform/current.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import type { ActionStep } from '../../../../shared/commands/action-plan.ts';
import { MAX_WAIT_MS } from '../../../../shared/commands/voice-shortcuts.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import { findTool } from '../../../agent/tools/registry.ts';
import { contextOutsideRun } from '../../../agent/tools/tool.ts';
import { startMeeting } from '../../../personal/meetings/session/start.ts';
import { stopMeeting } from '../../../personal/meetings/session/stop.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { saveQuickNote } from '../../../personal/notes/quick/quick-note.ts';
import { handleSpokenAlarm } from '../../../personal/notes/spoken-alarms/run.ts';
import { readData } from '../../../core/store/data/data-file.ts';
import { isContextAvailable } from '../../../core/win32/helper.ts';
import { typeText } from '../../../core/win32/keys.ts';
import { focusApp, launchTarget } from '../../../core/win32/launch.ts';
import { openDorvanePage } from '../../../core/windows/main-window.ts';
import { IN_FIELD, NOWHERE, pasteText } from '../../../shell/delivery/deliver-text.ts';
import { sendChord } from '../../../shell/delivery/keys/keystrokes.ts';
import { focusedOwnWindow, isOutsideFields } from '../../../shell/delivery/own-field.ts';
import { copySelection } from '../../../shell/delivery/selection.ts';
import { placeInFront, setApart, whileWriting } from '../../../shell/delivery/set-apart.ts';
import { deleteThat, undoLast } from '../../../shell/delivery/take-back.ts';

const log = logger('action');

const DEFAULT_WAIT_MS = 120;
const TOOL_DEADLINE_MS = 20_000;
const MAX_FAILURE_CHARS = 160;

export interface StepOutcome {
  ok: boolean;
  /** A failure's own reason. */
  error?: Sayable;
  /** The process that a focus step brought to the front. */
  process?: string;
  /** What a note became, which only saving it shows. */
  label?: string;
}

const DONE = { ok: true };
const FAILED = { ok: false };

async function focus({ target }: ActionStep): Promise<StepOutcome> {
  if (!target) return FAILED;
  const { ok, running, process } = await focusApp(target);
  return { ok: ok && running, process };
}

async function launch({ target, args }: ActionStep): Promise<StepOutcome> {
  if (!target) return FAILED;
  const { ok, via } = await launchTarget(target, args);
  if (ok) log.info(`launched "${target}" via ${via ?? 'the helper'}`);
  return { ok };
}

function showPage({ target = '' }: ActionStep): StepOutcome {
  openDorvanePage(`/${target.replace(/^\//, '')}`);
  return DONE;
}

async function openLink({ target = '' }: ActionStep): Promise<StepOutcome> {
  const link = target.trim();
  if (!isWebLink(link) || /\s/.test(link))
    return { ok: false, error: said('that link does not start with https://') };
  return { ok: (await launchTarget(link)).ok };
}

async function press({ combo, repeat, until }: ActionStep): Promise<StepOutcome> {
  if (!combo) return FAILED;
  if (combo === 'ctrl+z' && !repeat) return { ok: await undoLast() };
  if (until === 'deleted') return { ok: await deleteThat() };
  if (until !== 'copied') return { ok: await sendChord(combo, repeat) };
  return (await copySelection(combo)) ? DONE : { ok: false, error: said('nothing was copied') };
}

/** Where there is no helper to type, the text is pasted, as a dictation is. */
async function type(said = '', follows = false): Promise<StepOutcome> {
  if (!said) return DONE;
  // A page of ours that was just opened has the keys, and no field for them.
  const ownWindow = focusedOwnWindow();
  if (ownWindow && (await isOutsideFields(ownWindow))) return FAILED;
  const place = await placeInFront();
  const text = follows ? await setApart(place, said, place) : said;
  const { ok, clipboardOnly } = await whileWriting(place, text, async () => {
    if (await typeText(text)) return IN_FIELD;
    if (isContextAvailable()) return NOWHERE;
    return pasteText(text, null, { restoreClipboard: true, allowOwnWindow: true });
  });
  return { ok: ok && !clipboardOnly };
}

async function typeSnippet({ target }: ActionStep): Promise<StepOutcome> {
  const snippet = readData().snippets.find(({ id }) => id === target);
  return snippet ? type(snippet.expansionText) : { ok: false, error: said('that snippet has been deleted') };
}

async function saveNote({ text = '', heard }: ActionStep): Promise<StepOutcome> {
  if (!text.trim()) return FAILED;
  const { ok, label } = await saveQuickNote(text, { ...(heard && { heard }) });
  if (ok) return { ok, label };
  return { ok, ...(isIncognito() && { error: said('notes are read-only in Incognito') }) };
}

function commandAlarm({ text = '' }: ActionStep): StepOutcome {
  const result = handleSpokenAlarm(text);
  if (!result) return { ok: false, error: said('it is not clear which alarm you mean') };
  logger('alarm').info(`voice command: ${result.text}`);
  return result.ok ? DONE : { ok: false, error: result.text };
}

function switchMeeting({ target }: ActionStep): StepOutcome {
  void (target === 'stop' ? stopMeeting('the user said so') : startMeeting());
  return DONE;
}

/** A text written for the model, cut down to a reason for a person. */
function toolFailure(text: string): string {
  const [sentence = ''] = text.replace(/^[A-Z][A-Z ]+:\s*/, '').split(/\.\s/);
  return cutText(sentence.replace(/\.$/, '').trim(), MAX_FAILURE_CHARS) || 'the tool did not do it';
}

async function runTool({ tool: name = '', toolArgs }: ActionStep): Promise<StepOutcome> {
  const tool = findTool(name);
  if (!tool) return { ok: false, error: `there is no tool called ${name}` };
  const startedAt = Date.now();
  const elapsedMs = () => Date.now() - startedAt;
  const context = { ...contextOutsideRun(), signal: AbortSignal.timeout(TOOL_DEADLINE_MS), elapsedMs };
  const { ok, text } = await tool.run({ ...toolArgs }, context);
  log.info(`tool ${name} ${ok ? 'ok' : 'failed'} in ${elapsedMs()}ms`);
  return ok ? DONE : { ok, error: toolFailure(text) };
}

const STEP_RUNNERS: Record<ActionStep['kind'], (step: ActionStep) => StepOutcome | Promise<StepOutcome>> = {
  focus,
  launch,
  page: showPage,
  url: openLink,
  keys: press,
  text: ({ text, follows }) => type(text, follows),
  snippet: typeSnippet,
  wait: ({ ms = DEFAULT_WAIT_MS }) => sleep(clamp(ms, 0, MAX_WAIT_MS)).then(() => DONE),
  clipboard: ({ text = '' }) =>
    platform()
      .clipboard.writeText(text)
      .then(() => DONE),
  note: saveNote,
  alarm: commandAlarm,
  meet: switchMeeting,
  tool: runTool,
};

export async function runStep(step: ActionStep): Promise<StepOutcome> {
  return STEP_RUNNERS[step.kind](step);
}
