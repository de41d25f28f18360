// Words a failed transcription for the user, and says whether the same audio may succeed later.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asRecord, asString } from '../../../shared/basics/records.ts';
import { fillPlaceholders, joined, type Said, said, type Sayable } from '../../../shared/language/said.ts';
import { providersNow } from '../../core/account/local-api/providers-now.ts';
import { providerProblem } from '../../core/account/local-api/provider-address.ts';

const NETWORK_WORDS =
  /fetch failed|network|enotfound|eai_again|econnreset|econnrefused|etimedout|socket|dns|offline|certificate/i;

const QUOTED_BODY_CHARS = 300;
/** The local API's answer when it could not reach the provider. */
const UNREACHABLE = 502;

/** The service gave an answer that is no transcript. */
export class ClipRefused extends Error {
  override readonly name = 'ClipRefused';
  readonly status: number;
  /** What the user has to mend or wait for, in a sentence; or the empty text. */
  readonly problem: Sayable;

  constructor(status: number, body: string) {
    const problem = providerProblem(status, body);
    super(`transcription ${status}: ${fillPlaceholders(problem) || body.slice(0, QUOTED_BODY_CHARS)}`);
    this.status = status;
    this.problem = problem;
  }
}

function silentProvider(): Said {
  const host = URL.parse(providersNow()?.speech?.url ?? '')?.host;
  return host
    ? said('The speech provider at {host} does not answer.', { host })
    : said('The speech provider does not answer.');
}

/** The service gave no answer in time. */
export class ClipUnanswered extends Error {
  override readonly name = 'ClipUnanswered';
  readonly problem = silentProvider();

  constructor() {
    super('the transcription stalled');
  }
}

/** What keeps the provider from answering, in a sentence for the user, or the empty text. */
export function speechProblem(error: unknown): Sayable {
  return error instanceof ClipRefused || error instanceof ClipUnanswered ? error.problem : '';
}

/** A provider that is only out of reach may be back in a moment. A refused key, or an empty account, waits for the user. */
export function waitsForUser(error: unknown): boolean {
  return error instanceof ClipRefused && error.problem !== '' && error.status !== UNREACHABLE;
}

export interface TranscribeFailure {
  /** A full sentence for the user. */
  message: Said;
  /** A clause without a full stop, for logs and for the caller's own sentences. */
  reason: Sayable;
  /** When false, the recovery of kept dictations drops the audio for good. */
  retryable: boolean;
}

interface Wording extends Omit<TranscribeFailure, 'message'> {
  kept: Said;
  /** Where a note's words go elsewhere than a dictation's. */
  keptNote?: Said;
  lost: Said;
}

const NO_CONNECTION: Wording = {
  kept: said(
    'No connection — your recording is saved. It will be transcribed and copied to your clipboard as soon as you are back online.',
  ),
  keptNote: said(
    'No connection — your recording is saved. It will be transcribed and saved among your notes as soon as you are back online.',
  ),
  lost: said(
    'No connection to the transcription service. Nothing was captured — check your network and try again.',
  ),
  reason: said('there was no connection to the transcription service'),
  retryable: true,
};

const UNEXPLAINED: Wording = {
  kept: said('That did not transcribe. Your recording is saved and will be retried.'),
  lost: said('That did not transcribe, and nothing was captured. Try saying it again.'),
  reason: said('it did not transcribe'),
  retryable: true,
};

const REJECTED: Wording = {
  kept: said('That piece would not transcribe. Your recording is saved and the rest is still going through.'),
  lost: said('The transcription service rejected that recording. Nothing was captured.'),
  reason: said('the transcription service rejected the recording'),
  retryable: false,
};

const BY_STATUS: Partial<Record<number, Wording>> = {
  400: REJECTED,
  413: {
    kept: said(
      'That recording was too long to accept in one piece. It is saved, and the pieces that will go through are still being transcribed.',
    ),
    lost: said('That recording was too long for the transcription service to accept in one piece.'),
    reason: said('the recording was too long for the transcription service'),
    retryable: false,
  },
  422: REJECTED,
  426: {
    kept: said("Dorvane needs an update. Your recording is saved and will go through once it's updated."),
    lost: said(
      'Dorvane needs an update before it can transcribe. Update it from the window that just opened.',
    ),
    reason: said('Dorvane needs an update'),
    retryable: true,
  },
  429: {
    kept: said(
      'The transcription service is rate-limiting this key. Your recording is saved and will go through shortly.',
    ),
    lost: said('The transcription service is rate-limiting this key. Wait a few seconds and try again.'),
    reason: said('the transcription service is rate-limiting this key'),
    retryable: true,
  },
  // The local API's answer while no provider is set, or while it refuses the key.
  501: {
    kept: said('Speech-to-text is not set up yet. Your recording is saved and will go through when it is.'),
    lost: said('Speech-to-text is not set up. Check the speech provider in Settings, then Agent.'),
    reason: said('speech-to-text is not set up'),
    retryable: true,
  },
};

function serviceDown(status: number): Wording {
  return {
    kept: said(
      'The transcription service is down ({status}). Your recording is saved and will go through when it is back.',
      { status },
    ),
    lost: said(
      'The transcription service is down ({status}). Nothing was captured — this is at their end, not yours.',
      { status },
    ),
    reason: said('the transcription service is down ({status})', { status }),
    retryable: true,
  };
}

/** Nothing here blames the audio, and the user is promised another try. */
function refused(status: number): Wording {
  return {
    kept: said(
      'The transcription service refused that recording ({status}). It is saved and will be retried.',
      { status },
    ),
    lost: said('The transcription service refused that recording ({status}). Nothing was captured.', {
      status,
    }),
    reason: said('the transcription service refused the recording ({status})', { status }),
    retryable: true,
  };
}

function explained(reason: Sayable): Wording {
  return {
    // The bar has room for two lines, and what matters most comes first.
    kept: joined([said('Your recording is saved.'), reason]),
    lost: joined([reason, said('Nothing was captured.')]),
    reason,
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
  const problem = speechProblem(error);
  if (problem) return explained(problem);
  const status = statusOf(error);
  if (status === null) return looksLikeNetworkFailure(error) ? NO_CONNECTION : UNEXPLAINED;
  return BY_STATUS[status] ?? (status >= 500 ? serviceDown(status) : refused(status));
}

/** `kept` says that the recording has been saved for a later attempt, as a dictation's or as a note's. */
export function describeTranscribeFailure(
  error: unknown,
  options: { kept?: 'dictation' | 'note' } = {},
): TranscribeFailure {
  const { kept, keptNote = kept, lost, reason, retryable } = wordingOf(error);
  const messages = { dictation: kept, note: keptNote };
  return { message: options.kept ? messages[options.kept] : lost, reason, retryable };
}
