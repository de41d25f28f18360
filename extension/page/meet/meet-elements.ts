// Where Google Meet keeps what a meeting needs. Its class names change with every release, so things are found by
// their role, their accessible name in English or Arabic, or a data attribute. What is not found is not guessed.
import { BUTTON } from '../elements/dom.ts';
import type { KnownElement } from '../elements/known-elements.ts';

const HEADING = 'h1, h2, [role=heading]';
const REGION = '[role=region]';
const LIST = '[role=list]';
const FIELD = 'textarea, [role=textbox]';

export const MEET = {
  /** Before the call, and while somebody must let the user in. */
  join: {
    selector: BUTTON,
    name: /^(?:join now|ask to join|join anyway|join here too|switch here|الانضمام الآن|طلب الانضمام)$/i,
  },
  waiting: { selector: HEADING, name: /^(?:asking to (?:join|be let in)|you'll join the call when)/i },
  rejoin: { selector: BUTTON, name: /^(?:rejoin|return to home screen|إعادة الانضمام)$/i },
  leave: { selector: BUTTON, name: /^(?:leave call|مغادرة المكالمة)$/i },

  title: { selector: '[data-meeting-title]' },
  people: { selector: BUTTON, name: /^(?:people|participants|show everyone|الأشخاص|المشاركون)(?!\p{L})/iu },
  participants: { selector: LIST, name: /^(?:participants|المشاركون)$/i },
  tile: { selector: '[data-participant-id]' },

  captions: { selector: REGION, name: /^(?:captions|الترجمة والشرح)$/i },
  captionsOff: { selector: BUTTON, name: /^(?:turn off captions|إيقاف الترجمة والشرح)/i },

  chat: { selector: BUTTON, name: /^(?:chat with everyone|open chat|chat|الدردشة مع الجميع)$/i },
  message: { selector: FIELD, name: /^(?:send a message|message everyone|إرسال رسالة)/i },
  send: { selector: BUTTON, name: /^(?:send|send (?:a )?message|إرسال|إرسال رسالة)$/i },
} satisfies Record<string, KnownElement>;
