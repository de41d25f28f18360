// The card that waits for the person's yes or no, and the message it shows when a step is about to send one.
import { asRecord, asString } from '../basics/records.ts';

export interface SendPreview {
  /** The id of the recognised app, or the empty text. */
  app: string;
  appName: string;
  to: string;
  /** The address part of a "Name <address>" recipient. */
  toDetail?: string;
  /** A public post with no recipient. */
  public?: boolean;
  subject?: string;
  text: string;
  /** The step of the batch, and its argument, that `text` came from and that an edit goes back into. */
  field: { step: number; key: string };
}

export interface ConfirmCard {
  id: string;
  title: string;
  detail: string;
  confirmLabel: string;
  /** Raised by the approval rules, not asked for by the model or by the keep-going check. */
  automatic: boolean;
  send?: SendPreview;
  /** Tells apart automatic cards that read alike ("Allow: press keys") and stand for different steps. */
  stepsKey?: string;
}

function readSendPreview(value: unknown): SendPreview | null {
  const send = asRecord(value);
  const { step, key } = asRecord(send.field);
  if (typeof send.text !== 'string' || typeof step !== 'number' || typeof key !== 'string') return null;
  const toDetail = asString(send.toDetail);
  const subject = asString(send.subject);
  return {
    app: asString(send.app),
    appName: asString(send.appName),
    to: asString(send.to),
    ...(toDetail && { toDetail }),
    ...(send.public === true && { public: true }),
    ...(subject && { subject }),
    text: send.text,
    field: { step, key },
  };
}

export function readConfirmCard(value: unknown): ConfirmCard | null {
  const card = asRecord(value);
  const id = asString(card.id);
  if (!id) return null;
  const send = readSendPreview(card.send);
  return {
    id,
    title: asString(card.title, 'Confirm this?'),
    detail: asString(card.detail),
    confirmLabel: asString(card.confirmLabel, 'Go ahead'),
    automatic: card.automatic === true,
    ...(send && { send }),
  };
}
