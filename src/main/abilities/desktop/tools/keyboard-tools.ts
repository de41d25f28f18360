// The tools that press keys and type into whatever has the keyboard.
import { quoting } from '../../../../shared/agent/step-words.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { Tool, ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { key, paste, type } from '../input/actions.ts';
import { describeWindow, effectOf, notCompared, nothingHappened } from '../input/report.ts';
import { prepareTypingTarget, withPastedText } from '../input/typing-target.ts';
import { REAL_INPUT } from './pointer-tools.ts';
import { asksByName, isEditor, pressedByKey, typedInto } from './pressed.ts';

const MAX_REPEAT = 20;

async function runPress(args: UnknownRecord): Promise<ToolResult> {
  const combo = str(args.combo).trim();
  const { ok, note } = await prepareTypingTarget('', str(args.app));
  if (!ok) return failed(note);
  const record = await key(combo, clamp(num(args.repeat, 1), 1, MAX_REPEAT));
  if (!record.ok) return failed(`could not press ${combo}`);
  const effects = {
    changed: ' and the screen changed',
    unchanged:
      ' — real keystroke delivered, but NOTHING ON SCREEN CHANGED. If that key was supposed to do something (send, submit, open, close), it did not. Take a screen.capture and look before assuming it worked.',
    unknown: `. ${notCompared(record)}`,
  };
  return succeeded(`${note && `${note}; `}pressed ${combo}${effects[effectOf(record)]}`);
}

async function runType(args: UnknownRecord): Promise<ToolResult> {
  const text = str(args.text);
  if (!text) return failed('nothing to type');
  const { ok, note, how, process } = await prepareTypingTarget(text, str(args.app));
  if (!ok) return failed(note);
  if (isEditor(str(args.app)) && !isEditor(process))
    return failed(`${str(args.app)} is not in front, so nothing was typed. Bring it there with app.focus.`);
  const record = await (how === 'paste' ? withPastedText(text, () => paste(text)) : type(text));
  if (!record.ok) return failed(record.error ?? 'could not type');

  const pasted = how === 'paste' ? `pasted into ${process} as one piece (nothing is sent until Enter); ` : '';
  const lead = `${note && `${note}; `}${pasted}`;
  const typed = `${lead}typed ${text.length} characters`;
  const effect = effectOf(record);
  if (effect === 'changed')
    return succeeded(`${typed} and the screen changed — check it landed where you meant`);
  if (effect === 'unknown') return succeeded(`${typed}. ${notCompared(record)}`);
  return nothingHappened(
    `sent ${text.length} characters as real keystrokes and NOTHING ON SCREEN CHANGED. They did not go into a text field. Focus was ${describeWindow(record.windowBefore)}.`,
    'click the field first and check the caret is in it, then type (pass "app" with the app\'s name so the keyboard goes there). In VS Code: the terminal is focused with ctrl+` and the Claude Code chat box with a click on it. Do not send the text again until the caret is in it.',
    lead,
  );
}

export const keyboardTools: readonly Tool[] = [
  {
    name: 'keys.press',
    summary: serverPrompt('tool.keys.press', 1),
    args: '{ "combo": "ctrl+t" | "enter" | "f5", "repeat": 1, "app"?: "Code" }',
    step: quoting('press {name}', 'press keys', 'combo'),
    needs: 'keyboard-injection',
    ...REAL_INPUT,
    paths: 'none',
    lock: 'none',
    app: 'none',
    sends: 'presses',
    pressed: pressedByKey,
    asks: asksByName,
    run: runPress,
  },
  {
    name: 'text.type',
    summary: serverPrompt('tool.text.type', 1),
    args: '{ "text": "hello", "app"?: "Code" }',
    step: 'type this text',
    words: 'written',
    needs: 'keyboard-injection',
    ...REAL_INPUT,
    pressed: typedInto,
    asks: ({ app, leave }) => !leave || !isEditor(str(app)),
    paths: 'none',
    lock: 'none',
    app: 'none',
    sends: 'types',
    run: runType,
  },
];
