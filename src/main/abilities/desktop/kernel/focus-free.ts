// Nothing calls it yet: whether an app can be worked, or read, through UI Automation without its window taking the
// user's screen.
import { bareProcess } from '../apps/names.ts';

interface FocusFreeVerdict {
  application: string;
  acts: boolean;
  reads: boolean;
  readsMinimised: boolean;
  note: string;
}

const readOnly = (application: string, readsMinimised: boolean, note: string): FocusFreeVerdict => ({
  application,
  acts: false,
  reads: true,
  readsMinimised,
  note,
});

const MEASURED = [
  readOnly(
    'charmap',
    true,
    'classic Win32: SetValue activates the window; the tree stays readable minimised',
  ),
  readOnly('calculatorapp', false, 'packaged: Invoke activates the window; minimised it exposes no tree'),
  readOnly(
    'notepad',
    false,
    'Windows 11 Notepad: SetValue activates the window; minimised the document is not in the tree',
  ),
  readOnly(
    'explorer',
    false,
    'File Explorer: SelectionItem.Select activates the window; minimised it exposes no items',
  ),
];

const ALIASES = new Map([
  ['character map', 'charmap'],
  ['calculator', 'calculatorapp'],
  ['calc', 'calculatorapp'],
  ['file explorer', 'explorer'],
  ['windows explorer', 'explorer'],
]);

/**
 * Null for an app that nobody has tried.
 * @public Nothing calls it yet
 */
export function focusFreeVerdict(name: string): FocusFreeVerdict | null {
  const key = bareProcess(name);
  return MEASURED.find(({ application }) => application === (ALIASES.get(key) ?? key)) ?? null;
}

/** @public Nothing calls it yet */
export function measuredApps(): readonly FocusFreeVerdict[] {
  return MEASURED;
}
