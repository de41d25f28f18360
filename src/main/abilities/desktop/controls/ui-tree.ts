// A window's controls as the model reads them. The state-transition check reads these lines back, so their form is fixed.
import { clip } from '../../../agent/tools/observation.ts';
import { getUiTree, type UiElement, type UiReading } from '../../../core/win32/controls.ts';

const NO_CONTROLS =
  '(this window exposes no controls to Windows — use screen.capture and keys.press instead)';
const MORE_CONTROLS = '…(the window has more controls than are listed here)';
const ABOUT_REFS =
  'Only use a ref that you have read, and re-read the window after anything that changes it — each reading gives new numbers, and an older one fails once its control is gone.';

function elementLine({ ref, role, name, value, disabled, checked, focused }: UiElement): string {
  const flags = [
    disabled && 'disabled',
    checked === true && 'checked',
    checked === false && 'unchecked',
    focused && 'focused',
  ].filter(Boolean);
  const held = value ? ` = ${JSON.stringify(value)}` : '';
  return `[${ref}] ${role} "${name}"${held}${flags.length > 0 ? ` (${flags.join(', ')})` : ''}`;
}

export function renderUiTree({ title, process, elements, truncated }: UiReading): string {
  const lines = [
    `window: ${title || '(untitled)'} — ${process || '?'}`,
    ...(elements.length > 0 ? elements.map(elementLine) : [NO_CONTROLS]),
    ...(truncated ? [MORE_CONTROLS] : []),
    ABOUT_REFS,
  ];
  return clip(lines.join('\n'));
}

/** Only for telling whether the window in front has changed. */
export async function fingerprintForeground(): Promise<string | null> {
  const tree = await getUiTree();
  if (tree.error !== undefined) return null;
  // Each reading gives new numbers.
  return renderUiTree({ ...tree, elements: tree.elements.map((element) => ({ ...element, ref: 0 })) });
}
