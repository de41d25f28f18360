// Which services have refused the credentials that are set for them. A new value, or a call that succeeds, ends it,
// and time does, as a service can be mistaken.
import { asRecord, asString, toText } from '../../src/shared/basics/records.ts';
import { MINUTE_MS } from '../../src/shared/basics/time.ts';
import type { Connector, ConnectorCall, ServiceAnswer } from './connector.ts';

/** Slack answers 200, whatever it thinks of the token. */
const SLACK_REFUSALS = ['invalid_auth', 'token_revoked', 'token_expired', 'account_inactive'];

export function refusesCredentials({ status, body }: ServiceAnswer): boolean {
  const { ok, error } = asRecord(body);
  if (ok === false && SLACK_REFUSALS.includes(asString(error))) return true;
  // Trello answers so as well where the account only lacks the right to a board.
  return (
    status === 401 && !/permission/i.test(typeof body === 'string' ? body : toText(asRecord(body).message))
  );
}

const BELIEVED_MS = 30 * MINUTE_MS;

type Read = ConnectorCall['read'];

const valuesOf = ({ variables }: Connector, read: Read) => variables.map(read).join('\n');

export class RefusedCredentials {
  readonly #refusals = new Map<string, { values: string; until: number }>();

  note(id: string, connector: Connector, read: Read, isRefused: boolean): void {
    if (!isRefused) this.#refusals.delete(id);
    else this.#refusals.set(id, { values: valuesOf(connector, read), until: Date.now() + BELIEVED_MS });
  }

  has(id: string, connector: Connector, read: Read): boolean {
    const refusal = this.#refusals.get(id);
    return (
      refusal !== undefined && Date.now() < refusal.until && refusal.values === valuesOf(connector, read)
    );
  }
}
