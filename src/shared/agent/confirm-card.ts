// The card that waits for the person's yes or no, and the message it shows when a step is about to send one.
import { asRecord, asString } from '../basics/records.ts';
import { changeValues, joined, readSaid, type Said, type Sayable } from '../language/said.ts';

const DIRECTION_MARKS = /[\u061C\u200E\u200F\u202A-\u202E\u2066-\u2069]/g;

/** A value as it is, without the marks and the blank space that would turn it round or push its end out of sight. */
export function inPlainSight(text: string): string {
  return text
    .replace(DIRECTION_MARKS, '')
    .replace(/\r\n?|[\v\f\u2028\u2029]/g, '\n')
    .replace(/\n(?:[^\S\n]*\n){2,}/g, '\n\n')
    .replace(/[^\S\n]{20,}/g, ' ');
}

/** With `change` made to what was put into a sentence of the program's own. A plain text is one whole value. */
function saidWith(given: Sayable, change: (text: string) => string): Said {
  if (typeof given === 'string') return joined([change(given)]);
  const { text, values = {} } = given;
  const changed = (value: string | number | Said) => {
    if (typeof value === 'object') return saidWith(value, change);
    return typeof value === 'string' ? change(value) : value;
  };
  return { text, values: changeValues(values, changed) };
}

export const saidInPlainSight = (given: Sayable): Said => saidWith(given, inPlainSight);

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
  /** What the program itself says of the steps beyond the title. Nothing that the model writes gets in there. */
  list?: string;
  /** Where the program itself worded both: the same for a page, which puts it into the user's language. */
  said?: { title: Said; detail: Said };
  /** The program's own word, whatever the model would call it. */
  confirmLabel: string;
  /** What is said aloud, where that is not the title. */
  spoken?: string;
  /** The agent's own words for it, by which a job knows the same action again. */
  agent?: { title: string; detail: string };
  /** Raised by the approval rules, not asked for by the model or by the keep-going check. */
  automatic: boolean;
  send?: SendPreview;
  /** Tells apart automatic cards that read alike ("Allow: press keys") and stand for different steps. */
  stepsKey?: string;
}

/** With `change` made to all that it says. The message that goes out stays whole. */
export function cardWithTexts(card: ConfirmCard, change: (text: string) => string): ConfirmCard {
  const { title, detail, list, spoken, said, agent } = card;
  return {
    ...card,
    title: change(title),
    detail: change(detail),
    ...(list !== undefined && { list: change(list) }),
    ...(spoken !== undefined && { spoken: change(spoken) }),
    ...(said && { said: { title: saidWith(said.title, change), detail: saidWith(said.detail, change) } }),
    ...(agent && { agent: { title: change(agent.title), detail: change(agent.detail) } }),
  };
}

/** What a card asks, and why. The words of a model, or of a step that it wants to take, stay as they are. */
export function questionOf(
  { said, title, detail, automatic }: ConfirmCard,
  t: (text: Sayable) => string,
): Record<'title' | 'detail', string> {
  if (said) return { title: t(said.title), detail: t(said.detail) };
  return automatic ? { title, detail } : { title: t(title), detail: t(detail) };
}

/** The detail and the list, with the message that goes out ahead of them, for where that has no sheet of its own. */
export function wholeDetail({
  title = '',
  send,
  detail,
  list,
}: Pick<ConfirmCard, 'send' | 'detail' | 'list'> & { title?: string }): string {
  const { to, toDetail, subject, text } = send ?? {};
  const recipient = [to, toDetail].filter(Boolean).join(' ');
  const message = [!title.includes(recipient) && `→ ${recipient}`, subject, text].filter(
    (part) => part && !detail.includes(part),
  );
  return [...message, detail, list].filter(Boolean).join('\n\n');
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
  const list = asString(card.list);
  const said = asRecord(card.said);
  const [title, detail] = [readSaid(said.title), readSaid(said.detail)];
  return {
    id,
    title: asString(card.title, 'Confirm this?'),
    detail: asString(card.detail),
    confirmLabel: asString(card.confirmLabel, 'Go ahead'),
    automatic: card.automatic === true,
    ...(list && { list }),
    ...(send && { send }),
    ...(title && detail && { said: { title, detail } }),
  };
}
