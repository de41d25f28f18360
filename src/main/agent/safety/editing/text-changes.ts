// What a step does to the text and the selection of the document that it acts on.
import { phrases } from '../../../../shared/agent/safety/phrases.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';

const COMMAND = String.raw`(?:ctrl|control|cmd|command|meta)\+`;
const SELECT_ALL = new RegExp(`^${COMMAND}a$`);
const MOVES_OR_LEAVES =
  /^(?:shift\+)?(?:(?:ctrl|control|cmd)\+)?(?:(?:arrow)?(?:left|right|up|down)|home|end|pageup|pagedown|escape|esc)$/;
const PASTE_OR_CUT = String.raw`${COMMAND}(?:v|x|shift\+v)|shift\+insert`;
const WRITING_KEY = String.raw`backspace|delete|del|enter|return|tab|space|(?:shift\+)?.`;
/** Every other shortcut (copy, bold, save, undo ...) leaves the words as they are. */
const CHANGING_KEYS = new RegExp(`^(?:${PASTE_OR_CUT}|${WRITING_KEY})$`, 'u');

const INSERTING_CONTROL = phrases([
  'table|insert|image|picture|drawing|chart|equation|horizontal line|break|paste|delete|cut|replace|clear',
  'template|building blocks?|smart chips?|dropdown|checklist|bulleted|numbered|columns?',
  String.raw`heading ?\d|title|subtitle|normal text`,
]);
const SELECT_ALL_CONTROL = phrases(['select all']);
const KEEPS_SELECTION = /format|bold|italic|underline|font|size|colou?r|align|style|menu|edit|view|copy/i;

function comboOf(args: UnknownRecord): string {
  const written = [args.combo, args.keys, args.key].map(toText).find(Boolean) ?? '';
  return written.toLowerCase().replace(/\s/g, '');
}

function clickLabel(args: UnknownRecord): string {
  return [args.text, args.target, args.name, args.label, args.role, args.selector].map(toText).join(' ');
}

/** How a step acts on what is in front of it. */
function actionOf(tool: string, args: UnknownRecord): 'types' | 'presses keys' | 'clicks' | null {
  const sends = factsOf(tool)?.sends;
  // A control that takes a value may be a text field, and then loses what it held.
  if (sends === 'types' || tool === 'screen.set') return 'types';
  if (sends !== 'presses') return null;
  return comboOf(args) ? 'presses keys' : 'clicks';
}

export function changesText(tool: string, args: UnknownRecord = {}): boolean {
  const action = actionOf(tool, args);
  if (action === 'presses keys') return CHANGING_KEYS.test(comboOf(args));
  if (action === 'clicks') return INSERTING_CONTROL.test(clickLabel(args));
  return action === 'types';
}

/** Whether everything is selected after a step that succeeded, given whether it was before. */
export function allSelectedAfter(tool: string, args: UnknownRecord, before: boolean): boolean {
  const action = actionOf(tool, args);
  if (action === 'presses keys') {
    const combo = comboOf(args);
    return SELECT_ALL.test(combo) || (before && !MOVES_OR_LEAVES.test(combo) && !CHANGING_KEYS.test(combo));
  }
  if (action === 'clicks') {
    const label = clickLabel(args);
    return SELECT_ALL_CONTROL.test(label) || (before && KEEPS_SELECTION.test(label));
  }
  return before && action !== 'types';
}
