// Hands a page of the studio its port, and carries the port's records over a socket of its own.
import { VIDEO_PORT } from '../../../shared/video-render/port-messages.ts';
import { PORT_CHANNEL } from '../pages/page-protocol.ts';
import { connect } from './bridge-socket.ts';

/** What came over the socket belongs to nobody else, so it is handed on rather than copied. */
function buffersIn(record: unknown): Transferable[] {
  const values = typeof record === 'object' && record !== null ? Object.values(record) : [];
  return values.flatMap((value: unknown) => (value instanceof Uint8Array ? [value.buffer] : []));
}

export function offerPort(secret: string): void {
  const { port1, port2 } = new MessageChannel();
  const transport = connect(secret);
  transport.subscribe(PORT_CHANNEL, ([record]) => port1.postMessage(record, buffersIn(record)));
  port1.addEventListener('message', ({ data }) => transport.send(PORT_CHANNEL, [data]));
  port1.start();
  window.postMessage(VIDEO_PORT, '*', [port2]);
}
