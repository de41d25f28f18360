// Where finished text goes. Pure, so every rule can be tested as a row.
import type { DeliveryOrigin } from '../../../shared/focus/delivery.ts';
import type { FieldInfo } from '../../../shared/focus/focus-context.ts';

export interface DeliveryRoute {
  route: 'own-field' | 'paste' | 'clipboard';
  /** The window to paste into; null for wherever the focus is now. */
  hwnd: number | null;
  /** That window has to be brought back to the front first. */
  refocus: boolean;
  reason?: 'dorvane-has-focus';
  /** For the log. */
  why: string;
}

export interface FocusNow {
  ownWindowFocused: boolean;
  ownTextFieldFocused: boolean;
  allowOwnWindow: boolean;
}

const AT_THE_FOCUS = { hwnd: null, refocus: false };

export function decideDeliveryTarget(
  capture: { origin: DeliveryOrigin; hwnd: number | null | undefined },
  now: FocusNow,
  pasteTarget: 'start' | 'current',
): DeliveryRoute {
  const cameFromElsewhere = capture.origin === 'external' || capture.origin === 'own-window';
  const hwnd = cameFromElsewhere && capture.hwnd && capture.hwnd > 0 ? capture.hwnd : null;

  if (now.ownTextFieldFocused)
    return { ...AT_THE_FOCUS, route: 'own-field', why: 'a Dorvane text field has focus' };
  if (now.ownWindowFocused) {
    if (now.allowOwnWindow) return { ...AT_THE_FOCUS, route: 'paste', why: 'the practice box' };
    if (hwnd) {
      const why = 'a Dorvane window is in front — bringing back the window the dictation belongs to';
      return { route: 'paste', hwnd, refocus: true, why };
    }
    const why = 'a Dorvane window is in front and there is no window to bring back';
    return { ...AT_THE_FOCUS, route: 'clipboard', reason: 'dorvane-has-focus', why };
  }
  if (pasteTarget === 'start' && hwnd)
    return { route: 'paste', hwnd, refocus: false, why: 'where the dictation started' };
  return { ...AT_THE_FOCUS, route: 'paste', why: 'where the cursor is now' };
}

/**
 * "hold": nothing in front takes text. "offer": nobody can tell, so paste, and keep the text at hand as well. The field that
 * the dictation began in is trusted for as long as nothing speaks against it.
 */
export function deliveryAtEnd(
  field: Pick<FieldInfo, 'editable' | 'hasCaret'> | null | undefined,
  isWhereItBegan = false,
): 'type' | 'hold' | 'offer' {
  if (!field || field.editable === true || field.hasCaret) return 'type';
  if (field.editable === false) return 'hold';
  return isWhereItBegan ? 'type' : 'offer';
}
