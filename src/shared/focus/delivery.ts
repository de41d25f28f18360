// Where finished text is meant to go, and what became of it.

/** The field that had the focus when the dictation began. */
export interface DeliveryTarget {
  hwnd: number | null;
  process: string;
  fieldName: string;
  editable: boolean | null;
  isPassword: boolean;
}

/** Whose window that was. */
export type DeliveryOrigin = 'own-field' | 'own-window' | 'external' | 'unknown';

export type DeliveryReason =
  | 'empty'
  | 'password-field'
  | 'no-text-field'
  | 'dorvane-has-focus'
  | 'helper-silent'
  | 'focus-changed'
  | 'own-field-failed'
  | 'not-fetched'
  | 'nothing-held';

export interface DeliveryResult {
  /** The text was delivered, or was left on the clipboard on purpose. */
  ok: boolean;
  /** How it went: "clipboard", "held", or the name of the way that the keys took. */
  method: string;
  /** The text is on the clipboard and in no field. */
  clipboardOnly: boolean;
  /** The clipboard's earlier content is about to come back. */
  clipboardRestored: boolean;
  reason?: DeliveryReason;
  error?: string;
  /** The bar should offer its Paste button for the held text. */
  offerPaste?: boolean;
  ms: number;
}

export function needsClipboardNotice({ ok, clipboardOnly, reason }: DeliveryResult): boolean {
  return reason !== 'empty' && (!ok || clipboardOnly);
}
