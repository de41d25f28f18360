// Which services have refused the credentials that are set for them. A new value, or a call that succeeds, ends it.
import { asRecord, asString, toText } from '../../src/shared/basics/records.ts';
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

type Read = ConnectorCall['read'];

const valuesOf = ({ variables }: Connector, read: Read) => variables.map(read).join('\n');

export class RefusedCredentials {
  readonly #values = new Map<string, string>();

  note(id: string, connector: Connector, read: Read, isRefused: boolean): void {
    if (isRefused) this.#values.set(id, valuesOf(connector, read));
    else this.#values.delete(id);
  }

  has(id: string, connector: Connector, read: Read): boolean {
    return this.#values.get(id) === valuesOf(connector, read);
  }
}
