// Why a connection failed, as the end of a sentence.
import { errorCode, errorMessage } from '../../../shared/basics/errors.ts';
import { asRecord } from '../../../shared/basics/records.ts';
import { said, type Said, type Sayable } from '../../../shared/language/said.ts';

const OFFLINE =
  /^(?:ENOTFOUND|EAI_AGAIN|ENETUNREACH|ENETDOWN|EHOSTUNREACH|ETIMEOUT|UND_ERR_CONNECT_TIMEOUT)$/;

const CERTIFICATE =
  /^(?:CERT_HAS_EXPIRED|CERT_NOT_YET_VALID|UNABLE_TO_VERIFY_LEAF_SIGNATURE|UNABLE_TO_GET_ISSUER_CERT\w*|\w*SELF_SIGNED_CERT\w*|ERR_TLS_CERT_ALTNAME_INVALID)$/;

/** Follows the reason when something was asked for and its answer never came. Failures are told by these words. */
export const SAID_MAYBE_DONE = said(
  'It may have gone through all the same: look for it before you do it again.',
);
export const MAYBE_DONE = SAID_MAYBE_DONE.text;

const REASONS: readonly [codes: RegExp, reason: Said][] = [
  [OFFLINE, said('the internet connection seems to be down.')],
  [/^ECONNREFUSED$/, said('the connection was refused.')],
  [/^(?:ECONNRESET|EPIPE|UND_ERR_SOCKET)$/, said('the connection was cut part way through.')],
  [/^ETIMEDOUT$/, said('the connection timed out.')],
  [
    /^(?:CERT_HAS_EXPIRED|CERT_NOT_YET_VALID)$/,
    said('its certificate is not valid on this date. Check that the date of this computer is right.'),
  ],
  [
    CERTIFICATE,
    said(
      'its certificate could not be verified. This network may want you to sign in, or a proxy or antivirus inspects the connection.',
    ),
  ],
];

function codeOf(error: unknown): string {
  return errorCode(asRecord(error).cause) || errorCode(error);
}

export function isOfflineFault(error: unknown): boolean {
  return OFFLINE.test(codeOf(error));
}

/** A plain text is the system's own. */
export function networkReason(error: unknown): Sayable {
  const known = REASONS.find(([codes]) => codes.test(codeOf(error)));
  if (known) return known[1];
  const message = errorMessage(asRecord(error).cause) || errorMessage(error);
  return message && message !== 'fetch failed' ? message : said('the connection failed. Check the network.');
}

/** A service that breaks down over a request may have done it before, and so may the one behind a gateway. */
export function isLostAnswer(status: number): boolean {
  return status >= 500;
}

/** Whether the connection broke after the request may have arrived. */
export function mayHaveArrived(error: unknown): boolean {
  const code = codeOf(error);
  return !OFFLINE.test(code) && !CERTIFICATE.test(code) && code !== 'ECONNREFUSED';
}
