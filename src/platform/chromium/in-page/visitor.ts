// The page in the user's own browser, when there is no display. Besides the bridge, it hears what only it can show.
import {
  DISCONNECTED_ATTRIBUTE,
  DISCONNECTED_EVENT,
  type Disconnection,
  NOTICE_ANSWER_EVENT,
  NOTICE_EVENT,
  type NoticeAnswer,
  SHOWS_NOTICES_EVENT,
} from '../../../shared/bridge/visitor.ts';
import type { PageTransport } from '../../../shared/bridge/page-bridge.ts';
import { REPLACED_CODE } from '../pages/page-protocol.ts';
import { connect } from './bridge-socket.ts';

export function connectAsVisitor(secret: string): PageTransport {
  const { socket, post, ...transport } = connect(
    secret,
    (detail) => void dispatchEvent(new CustomEvent(NOTICE_EVENT, { detail })),
  );
  let otherwise: Disconnection = 'refused';
  let isLeaving = false;
  socket.addEventListener('open', () => (otherwise = 'ended'));
  socket.addEventListener('close', ({ code }) => {
    if (isLeaving) return;
    const how = code === REPLACED_CODE ? 'elsewhere' : otherwise;
    document.documentElement.setAttribute(DISCONNECTED_ATTRIBUTE, how);
    dispatchEvent(new Event(DISCONNECTED_EVENT));
  });
  // A reload closes the socket too.
  addEventListener('pagehide', () => (isLeaving = true));
  addEventListener(SHOWS_NOTICES_EVENT, () => post(['shows-notices']));
  addEventListener(NOTICE_ANSWER_EVENT, (event) => {
    const answer: NoticeAnswer = Reflect.get(event, 'detail');
    post(['notice-answer', answer]);
  });
  return transport;
}
