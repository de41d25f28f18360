// The record of one input, and its two tellings: a diagnostic for the log, and an answer for the model.
import type { ForegroundWindow } from '../../../../shared/focus/focus-context.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';
import { fail, failed, renderError } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { pointText } from '../pointer/coordinates.ts';
import type { ChangeVerdict } from '../screen/change.ts';
import type { CoordinateTrace } from '../screen/frame.ts';

interface ActionPhase {
  phase:
    | 'TARGET_FOUND'
    | 'WINDOW_FOCUSED'
    | 'CURSOR_MOVED'
    | 'INPUT_SENT'
    | 'INPUT_OBSERVED'
    | 'RESULT_VERIFIED';
  ok: boolean;
  detail?: string;
}

type FocusedWindow = Pick<ForegroundWindow, 'hwnd' | 'process' | 'title'>;

export interface ActionRecord {
  action: string;
  phases: ActionPhase[];
  coordinates?: CoordinateTrace;
  cursorBefore?: Point;
  cursorAfter?: Point;
  windowBefore?: FocusedWindow | null;
  windowAfter?: FocusedWindow | null;
  verification?: ChangeVerdict;
  /** The input was delivered. It does not mean that anything changed. */
  ok: boolean;
  error?: string;
  ms: number;
}

export function describeWindow(window: FocusedWindow | null | undefined): string {
  return window ? `${window.process} — "${window.title}"` : 'not reported';
}

export function describeTrace({ frame, frameSize, frameBounds, desktop, display }: CoordinateTrace): string {
  const picture = `${frameSize.width}x${frameSize.height} picture of ${frameBounds.width}x${frameBounds.height} at ${pointText(frameBounds)}`;
  return `${pointText(frame)} in a ${picture} -> desktop ${pointText(desktop)} on display ${display.id} (${display.scaleFactor}x)`;
}

function deltas({ frameDelta, localDelta }: ChangeVerdict): string {
  return `(screen ${frameDelta}, around the target ${localDelta ?? 'n/a'})`;
}

function describeVerdict(verdict: ChangeVerdict): string {
  if (verdict.unavailable) return `not available — ${verdict.unavailable}`;
  return `${verdict.changed ? 'the screen changed' : 'NOTHING CHANGED'} ${deltas(verdict)}`;
}

export function describeAction(record: ActionRecord): string {
  const { coordinates, windowBefore, windowAfter, cursorBefore, cursorAfter, verification, error } = record;
  const focusMoved = windowBefore && windowAfter && windowBefore.hwnd !== windowAfter.hwnd;
  const lines = [
    `${record.action} — ${record.ok ? 'input delivered' : 'FAILED'} in ${record.ms}ms`,
    coordinates && `coordinates: ${describeTrace(coordinates)}`,
    windowBefore && `window before: ${windowBefore.process} "${windowBefore.title}"`,
    cursorBefore && cursorAfter && `cursor: ${pointText(cursorBefore)} -> ${pointText(cursorAfter)}`,
    ...record.phases.map(
      ({ phase, ok, detail }) => `${ok ? '✓' : '✗'} ${phase}${detail ? ` — ${detail}` : ''}`,
    ),
    verification && `verification: ${describeVerdict(verification)}`,
    focusMoved && `window after: ${windowAfter.process} "${windowAfter.title}" (focus moved)`,
    error && `error: ${error}`,
  ];
  return lines.filter(Boolean).join('\n  ');
}

/** What a delivered input did to the screen, as far as anyone can tell. */
export function effectOf({ verification }: ActionRecord): 'changed' | 'unchanged' | 'unknown' {
  if (!verification || verification.unavailable) return 'unknown';
  return verification.changed ? 'changed' : 'unchanged';
}

/** The sentence for an input whose effect is unknown. */
export function notCompared({ verification }: ActionRecord): string {
  const why = verification?.unavailable ?? 'no comparison was made';
  return `The screen could not be compared (${why}), so this is NOT confirmation that anything happened — take a screen.capture and check.`;
}

export function nothingHappened(message: string, hint: string, lead = ''): ToolResult {
  const error = fail('NOTHING_HAPPENED', message, hint);
  return { ok: false, text: lead + renderError(error), error };
}

export function reportAction(record: ActionRecord): ToolResult {
  const { action, coordinates, verification } = record;
  if (!record.ok)
    return failed(`${record.error ?? 'the input could not be delivered'}\n${describeAction(record)}`);
  const at = coordinates ? ` at ${pointText(coordinates.frame)}` : '';
  if (!verification || verification.unavailable) {
    return { ok: true, text: `${action} delivered${at}. ${notCompared(record)}` };
  }
  if (!verification.changed) {
    return nothingHappened(
      `the ${action} was delivered${at} and NOTHING ON SCREEN CHANGED. The input reached the machine; whatever is there ignored it. Focused window was ${describeWindow(record.windowBefore)}.`,
      'do not repeat the same action at the same place. Take a screen.capture and look — the target may have moved or be covered by something, the window may not be the one you meant, or it may be running as administrator, which receives no synthetic input at all. If it is elevated, say so rather than trying again.',
    );
  }
  return {
    ok: true,
    changedScreen: true,
    text: `${action} delivered${at} and the screen changed ${deltas(verification)}. Something happened — that is not the same as the right thing having happened. Take a screen.capture and confirm it is the state you wanted before going on.`,
  };
}
