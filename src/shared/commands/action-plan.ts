// A spoken command as steps on the desktop, and what came of running them.
import { fillPlaceholders, type Said, type Sayable } from '../language/said.ts';

export interface ActionStep {
  kind:
    | 'focus'
    | 'launch'
    | 'page'
    | 'keys'
    | 'text'
    | 'wait'
    | 'note'
    | 'alarm'
    | 'url'
    | 'clipboard'
    | 'snippet'
    | 'meet'
    | 'tool';
  /** An app, a path or a link; the route of a page of ours; a snippet's id; or what to do with an alarm or a meeting. */
  target?: string;
  args?: string;
  /** Shared by the focus and launch steps that are alternatives for one destination. */
  group?: number;
  /** Lower-case key names joined by "+". */
  combo?: string;
  repeat?: number;
  text?: string;
  /** The whole sentence as it came from the recogniser, for a note. */
  heard?: string;
  /** For a text that follows on what was said before, and is set apart from it. */
  follows?: boolean;
  ms?: number;
  /**
   * Makes a wait last until the opened window is in front, keys fail that leave nothing new on the clipboard, and Delete
   * take what was said last when nothing is selected.
   */
  until?: 'window' | 'copied' | 'deleted';
  tool?: string;
  toolArgs?: Record<string, unknown>;
}

export interface ActionPlan {
  kind:
    | 'open'
    | 'new-tab'
    | 'search'
    | 'seek'
    | 'media'
    | 'submit'
    | 'shortcut'
    | 'note'
    | 'alarm'
    | 'custom';
  /** For the bar and the history, usually in the past tense. */
  label: string;
  /** The label where it is a text of the program, and not the user's or the model's. */
  words?: Said;
  steps: ActionStep[];
  /** The words to type before the steps run. */
  precedingText: string;
  reason: string;
}

export interface ActionResult {
  ok: boolean;
  label: string;
  words?: Said;
  kind: ActionPlan['kind'];
  /** How many steps succeeded. */
  completed: number;
  /** A short lower-case reason, to be put into a sentence. */
  error?: Sayable;
  ms: number;
}

export function rulePlan(
  kind: ActionPlan['kind'],
  label: Sayable,
  steps: ActionStep[],
  reason: string,
): ActionPlan {
  const words = typeof label === 'object' ? { words: label } : {};
  return { kind, label: fillPlaceholders(label), ...words, steps, precedingText: '', reason };
}

export function keysStep(combo: string, repeat?: number): ActionStep {
  return repeat === undefined ? { kind: 'keys', combo } : { kind: 'keys', combo, repeat };
}

export function isOpenStep({ kind }: ActionStep): boolean {
  return kind === 'focus' || kind === 'launch' || kind === 'page';
}

const TYPES_INTO_WINDOW: readonly ActionStep['kind'][] = ['keys', 'text', 'snippet'];

export function typesIntoWindow({ kind }: ActionStep): boolean {
  return TYPES_INTO_WINDOW.includes(kind);
}
