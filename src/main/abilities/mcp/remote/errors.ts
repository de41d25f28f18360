// How an exchange with a remote tool server fails.
import { SaidError } from '../../../../shared/basics/failures.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { AuthChallenge } from '../oauth/challenge.ts';

/** The server answered 401 or 403. */
export class McpAuthRequired extends SaidError {
  readonly challenge: AuthChallenge | null;
  readonly status: number;
  /** The server's own words, which may be empty. */
  readonly detail: string;

  constructor(challenge: AuthChallenge | null, status = 401, detail = '') {
    super(
      status === 403
        ? said('The server refused this sign-in (it may need more permissions).')
        : said('The server needs you to sign in.'),
    );
    this.name = 'McpAuthRequired';
    this.challenge = challenge;
    this.status = status;
    this.detail = detail;
  }
}

/** The exchange failed at the level of HTTP, or its answer cannot be used. 408 is a time-out, 499 a cancel. */
export class McpHttpError extends SaidError {
  readonly status: number;

  constructor(status: number, message: Sayable) {
    super(message);
    this.name = 'McpHttpError';
    this.status = status;
  }
}

/** The server answered the request with an error of its own. */
export class McpRpcError extends SaidError {
  readonly code: number;
  readonly data: unknown;

  constructor(code: number, message: Sayable, data: unknown) {
    super(message);
    this.name = 'McpRpcError';
    this.code = code;
    this.data = data;
  }
}
