// Why a connection failed, as the end of a sentence. `isOffline` looks for "the internet connection" in it.
import { errorCode, errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord } from '../../../../shared/basics/records.ts';

const REASONS: readonly [codes: RegExp, reason: string][] = [
  [
    /^(?:ENOTFOUND|EAI_AGAIN)$/,
    'its address could not be looked up — the internet connection seems to be down.',
  ],
  [
    /^(?:ENETUNREACH|ENETDOWN|EHOSTUNREACH|UND_ERR_CONNECT_TIMEOUT)$/,
    'the internet connection seems to be down.',
  ],
  [/^ECONNREFUSED$/, 'the connection was refused.'],
  [/^(?:ECONNRESET|EPIPE)$/, 'the connection was cut part way through.'],
  [/^ETIMEDOUT$/, 'the connection timed out.'],
  [
    /^(?:CERT_HAS_EXPIRED|UNABLE_TO_VERIFY_LEAF_SIGNATURE|UNABLE_TO_GET_ISSUER_CERT\w*|SELF_SIGNED_CERT_IN_CHAIN)$/,
    'its certificate could not be verified. A proxy or antivirus may be inspecting the connection.',
  ],
];

export function networkReason(error: unknown): string {
  const { cause } = asRecord(error);
  const code = errorCode(cause) || errorCode(error);
  const known = REASONS.find(([codes]) => codes.test(code));
  if (known) return known[1];
  const message = errorMessage(cause) || errorMessage(error);
  return message && message !== 'fetch failed' ? message : 'the connection failed. Check the network.';
}
