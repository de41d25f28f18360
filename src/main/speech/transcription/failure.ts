// Words a failed transcription for the user, and says whether the same audio may succeed later.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { fillPlaceholders } from '../../../shared/language/whole-sentences.ts';
import { providerProblem } from '../../core/account/local-api/provider-address.ts';

const NETWORK_WORDS =
  /fetch failed|network|enotfound|eai_again|econnreset|econnrefused|etimedout|socket|dns|offline|certificate/i;

const QUOTED_BODY_CHARS = 300;

/** The service gave an answer that is no transcript. */
export class ClipRefused extends Error {
  override readonly name = 'ClipRefused';
  readonly status: number;
  /** What the user has to mend or wait for, in a sentence; or the empty text. */
  readonly problem: string;

  constructor(status: number, body: string) {
    super(`transcription ${status}: ${body.slice(0, QUOTED_BODY_CHARS)}`);
    this.status = status;
    this.problem = fillPlaceholders(providerProblem(status, body));
  }
}

export interface TranscribeFailure {
  /** A full sentence for the user. */
  message: string;
  /** A clause without a full stop, for logs and for the caller's own sentences. */
  reason: string;
  /** When false, the recovery of kept dictations drops the audio for good. */
  retryable: boolean;
}

interface Wording extends Omit<TranscribeFailure, 'message'> {
  kept: string;
  lost: string;
}

const NO_CONNECTION: Wording = {
  kept: 'No connection — your recording is saved. It will be transcribed and copied to your clipboard as soon as you are back online.',
  lost: 'No connection to the transcription service. Nothing was captured — check your network and try again.',
  reason: 'there was no connection to the transcription service',
  retryable: true,
};

const UNEXPLAINED: Wording = {
  kept: 'That did not transcribe. Your recording is saved and will be retried.',
  lost: 'That did not transcribe, and nothing was captured. Try saying it again.',
  reason: 'it did not transcribe',
  retryable: true,
};

const REJECTED: Wording = {
  kept: 'That piece would not transcribe. Your recording is saved and the rest is still going through.',
  lost: 'The transcription service rejected that recording. Nothing was captured.',
  reason: 'the transcription service rejected the recording',
  retryable: false,
};

const BY_STATUS: Partial<Record<number, Wording>> = {
  400: REJECTED,
  413: {
    kept: 'That recording was too long to accept in one piece. It is saved, and the pieces that will go through are still being transcribed.',
    lost: 'That recording was too long for the transcription service to accept in one piece.',
    reason: 'the recording was too long for the transcription service',
    retryable: false,
  },
  422: REJECTED,
  426: {
    kept: "Dorvane needs an update. Your recording is saved and will go through once it's updated.",
    lost: 'Dorvane needs an update before it can transcribe. Update it from the window that just opened.',
    reason: 'Dorvane needs an update',
    retryable: true,
  },
  429: {
    kept: 'The transcription service is rate-limiting this key. Your recording is saved and will go through shortly.',
    lost: 'The transcription service is rate-limiting this key. Wait a few seconds and try again.',
    reason: 'the transcription service is rate-limiting this key',
    retryable: true,
  },
  // The local API's answer while no provider is set, or while it refuses the key.
  501: {
    kept: 'Speech-to-text is not set up yet. Your recording is saved and will go through when it is.',
    lost: 'Speech-to-text is not set up. Check the speech provider in Settings, then Agent.',
    reason: 'speech-to-text is not set up',
    retryable: true,
  },
};

function serviceDown(status: number): Wording {
  return {
    kept: `The transcription service is down (${status}). Your recording is saved and will go through when it is back.`,
    lost: `The transcription service is down (${status}). Nothing was captured — this is at their end, not yours.`,
    reason: `the transcription service is down (${status})`,
    retryable: true,
  };
}

/** Nothing here blames the audio, and the user is promised another try. */
function refused(status: number): Wording {
  return {
    kept: `The transcription service refused that recording (${status}). It is saved and will be retried.`,
    lost: `The transcription service refused that recording (${status}). Nothing was captured.`,
    reason: `the transcription service refused the recording (${status})`,
    retryable: true,
  };
}

function explained(reason: string): Wording {
  return {
    // The bar has room for two lines, and what matters most comes first.
    kept: `Your recording is saved. ${reason}`,
    lost: `${reason} Nothing was captured.`,
    reason: reason.replace(/\.$/, ''),
    retryable: true,
  };
}

function isHttpStatus(value: unknown): value is number {
  return typeof value === 'number' && value >= 100 && value <= 599;
}

/** The HTTP status in an error's `status` field, else in its message. */
function statusOf(error: unknown): number | null {
  const { status, message } = asRecord(error);
  const inMessage = Number(/\b\d{3}\b/.exec(asString(message))?.[0]);
  return [status, inMessage].find(isHttpStatus) ?? null;
}

function looksLikeNetworkFailure(error: unknown): boolean {
  return statusOf(error) === null && NETWORK_WORDS.test(errorMessage(error));
}

function wordingOf(error: unknown): Wording {
  if (error instanceof ClipRefused && error.problem) return explained(error.problem);
  const status = statusOf(error);
  if (status === null) return looksLikeNetworkFailure(error) ? NO_CONNECTION : UNEXPLAINED;
  return BY_STATUS[status] ?? (status >= 500 ? serviceDown(status) : refused(status));
}

/** `kept` says that the recording has been saved for a later attempt. */
export function describeTranscribeFailure(
  error: unknown,
  options: { kept?: boolean } = {},
): TranscribeFailure {
  const { kept, lost, reason, retryable } = wordingOf(error);
  return { message: options.kept ? kept : lost, reason, retryable };
}
