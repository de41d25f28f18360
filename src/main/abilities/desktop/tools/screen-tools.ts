// The tools that look at the screen, and those that read and work the controls of other apps.
import { basename } from 'node:path';
import { STAYS_ON } from '../../../../shared/agent/safety/press.ts';
import { naming, quoting } from '../../../../shared/agent/step-words.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { failingUnlessFound, verifiedBy } from '../../../agent/tools/checked.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolContext, type ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { getFieldInfo, getFocusContext } from '../../../core/win32/focus.ts';
import { captureSelection } from '../../../shell/delivery/selection.ts';
import { filesNamed, pickFile, pickingAsks } from '../controls/file-dialog.ts';
import { fillControl, pressControl, readControls } from '../controls/press-control.ts';
import { setControl } from '../controls/set-control.ts';
import { captureScreenFrame } from '../screen/capture.ts';
import { placeToSave } from '../screen/capture-paths.ts';
import { saveCapture } from '../screen/save-capture.ts';
import { captureWindowTool } from '../screen/window-capture.ts';
import { asksByName, pressedInWindow } from './pressed.ts';

const LOOKS = {
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'screen-read',
  timeoutMs: 20 * SECOND_MS,
} as const;
const ACTS = { actionClass: 'write', lane: 'foreground' } as const;

const HOW_TO_AIM =
  'cursor.click, cursor.move, cursor.hold and cursor.drag take x,y IN THIS PICTURE — 0,0 is its top-left corner. Read the coordinate straight off the image; do not convert it to anything. These coordinates stop being valid the moment something changes the screen: after any action that reports the screen changed, take a fresh screen.capture before aiming again — aiming at a stale one is refused. Only a tick in a box leaves them valid.';

async function runCapture({ window, save }: UnknownRecord, { runId }: ToolContext): Promise<ToolResult> {
  if (typeof window === 'string' && window.trim()) return captureWindowTool(window, save, runId);
  const frame = await captureScreenFrame();
  if (!frame) return failed('the screen could not be captured');
  const { dataUrl, width, height } = frame;
  const result: ToolResult = {
    ok: true,
    text: `screenshot of the desktop, ${width}x${height}. ${HOW_TO_AIM}`,
    images: [{ dataUrl, detail: 'high' }],
  };
  if (save !== true && !(typeof save === 'string' && save.trim())) return result;

  const saved = await saveCapture(dataUrl, save, { runId, kind: 'screen' });
  if (!saved.ok) return failed(saved.text);
  return {
    ...result,
    text: `${result.text} SAVED as a file: ${saved.path} — attach it with page.attach or send it with telegram.me { "action": "send", "file": that path }.`,
    file: saved.file,
  };
}

async function runFocus(): Promise<ToolResult> {
  const [focus, field] = await Promise.all([getFocusContext(), getFieldInfo()]);
  if (!focus) return failed('Windows would not say what is focused');
  const fieldName = field?.fieldName || focus.fieldName || 'none';
  return succeeded(`app: ${focus.process}\nwindow: ${focus.title}\nfield: ${fieldName}\nkind: ${focus.kind}`);
}

async function runSelection(): Promise<ToolResult> {
  const selected = await captureSelection();
  return succeeded(selected.trim() ? `selected text:\n${clip(selected)}` : 'nothing is selected');
}

export const screenTools: readonly Tool[] = [
  {
    name: 'screen.capture',
    summary: serverPrompt('tool.screen.capture', 2),
    args: String.raw`{ "save"?: true | "C:\Users\me\Desktop\shot.png", "window"?: "Outlook" }`,
    step: 'look at the screen',
    ...LOOKS,
    paths: placeToSave,
    ...KEEPS_TO_ITSELF,
    run: runCapture,
  },
  {
    name: 'screen.state',
    summary: serverPrompt('tool.screen.state', 1),
    args: '{ } or { "app": "Spotify", "background": true }',
    step: quoting('look at {name}', 'look at this window', 'app'),
    counts: null,
    needs: 'ui-automation',
    ...LOOKS,
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    showsChat: true,
    run: (args) => readControls(str(args.app).trim(), args.background === true),
  },
  {
    name: 'screen.selection',
    summary: serverPrompt('tool.screen.selection', 1),
    args: '{}',
    step: 'look at this window',
    answers: 'content',
    actionClass: 'read',
    verifier: ONLY_READS,
    lane: 'foreground',
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: runSelection,
  },
  {
    name: 'screen.focus',
    summary: serverPrompt('tool.screen.focus', 1),
    args: '{}',
    step: 'look at this window',
    needs: 'ui-automation',
    ...ACTS,
    verifier: ONLY_READS,
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    run: runFocus,
  },
  {
    name: 'screen.click',
    summary: serverPrompt('tool.screen.click', 1),
    args: '{ "ref": 7 }',
    step: quoting('click "{name}"', 'click in the window', 'label', 'text'),
    needs: 'ui-automation',
    ...ACTS,
    verifier: unverified('the control took the press, but only a new reading shows what it did'),
    paths: 'none',
    lock: 'none',
    app: 'none',
    sends: 'presses',
    pressed: pressedInWindow,
    asks: asksByName,
    run: (args, { signal }) => pressControl(num(args.ref, 0), signal),
  },
  {
    name: 'screen.fill',
    summary: serverPrompt('tool.screen.fill', 1),
    args: '{ "ref": 3, "text": "hello" }',
    step: 'type in the window',
    words: 'written',
    needs: 'ui-automation',
    ...ACTS,
    verifier: unverified('the control took the text, but only a new reading shows that it kept it'),
    paths: 'none',
    lock: 'none',
    app: 'none',
    sends: 'types',
    run: (args) => fillControl(num(args.ref, 0), str(args.text)),
  },
  {
    name: 'screen.set',
    summary: serverPrompt('tool.screen.set', 1),
    args: '{ "name": "Volume", "value": "40%" } or { "ref": 12, "value": 30 }, plus optional "app": "Spotify" to reach a window in the background',
    step: quoting('change "{name}" in the window', 'type in the window', 'name'),
    needs: 'ui-automation',
    ...ACTS,
    paths: 'none',
    ...KEEPS_TO_ITSELF,
    pressed: async ({ name, control }) => ({ label: str(name ?? control).trim(), hints: STAYS_ON }),
    ...verifiedBy("the control's value is read back", failingUnlessFound(setControl)),
  },
  {
    name: 'screen.pickfile',
    summary: serverPrompt('tool.screen.pickfile', 1),
    args: String.raw`{ "path": "C:\\Users\\me\\Desktop\\report.pdf" } or { "paths": ["...a.jpg", "...b.jpg"] }, plus optional "mode": "open" or "save", "overwrite": true`,
    step: (args) => {
      const files = filesNamed(args).map((path) => basename(path));
      return naming('choose "{name}" in the window', files.join(', '), 'choose a file in the window');
    },
    needs: 'ui-automation',
    ...ACTS,
    asks: pickingAsks,
    paths: ['paths', 'path', 'file'],
    ...KEEPS_TO_ITSELF,
    ...verifiedBy(
      'the dialog is seen to close, and a saved file is found on disk',
      failingUnlessFound(pickFile),
    ),
  },
];
