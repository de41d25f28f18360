// One call's way to its service. A failed request ends the tool in words that the model can act on.
import { isConnectorService, type ServiceId, SERVICES } from '../../../../shared/connections/catalogue.ts';
import {
  type ConnectorRequest,
  serviceCall,
  type ServiceCallResult,
} from '../../connections/calls/service-call.ts';
import { notConnectedText } from '../../connections/services/not-connected.ts';
import { failedWith, Stop } from './outcomes.ts';

function reasonOf({ status, message }: ServiceCallResult, label: string): string {
  if (status === 404) return `${label} says there is no such thing, or this account cannot see it`;
  if (status === 403) return `${label} refused it${message ? `: ${message}` : ''}`;
  if (status === 429) return `${label} is rate-limiting Dorvane right now; try again in a minute`;
  return message || `${label} answered ${status || 'nothing'}`;
}

export class Service {
  readonly #id: ServiceId;
  readonly #signal: AbortSignal;
  readonly #onlyReads: boolean;

  constructor(id: ServiceId, signal: AbortSignal, onlyReads = false) {
    this.#id = id;
    this.#signal = signal;
    this.#onlyReads = onlyReads;
  }

  /** Gives the answer of a request that succeeded. `what` names the step to the user. */
  async ask(request: ConnectorRequest, what: string): Promise<ServiceCallResult> {
    const answer = await this.#call(request);
    const { label } = SERVICES[this.#id];
    if (answer.notConnected) throw new Stop({ ok: false, text: notConnectedText(this.#id) });
    if (!answer.ok) failedWith(`${what}: ${reasonOf(answer, label)}`);
    if (answer.truncated && typeof answer.body === 'string')
      failedWith(
        `${what}: ${label}'s answer was too large to read in one go. Ask for less — a smaller range, fewer results, or a narrower search.`,
      );
    return answer;
  }

  /** For read-backs and details, whose failure never fails the tool. Null when no answer came. */
  async peek(request: ConnectorRequest): Promise<ServiceCallResult | null> {
    return this.#call(request).catch(() => null);
  }

  #call(request: ConnectorRequest): Promise<ServiceCallResult> {
    const service = isConnectorService(this.#id) ? this.#id : 'google';
    return serviceCall(service, request, this.#signal, this.#onlyReads);
  }
}

/** Ends the tool at its first request. So its arguments are read, and nothing is done. */
export class NoService extends Service {
  override async ask(): Promise<never> {
    throw new Stop({ ok: false, text: 'nothing was asked of the service' });
  }

  override async peek(): Promise<never> {
    return this.ask();
  }
}
