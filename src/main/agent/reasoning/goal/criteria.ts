// Reads from a request the few outcomes that can be proved by watching the computer. English only: a request in
// another language gets its conditions from the model.
import type { CriterionProof, GoalPhase, ProofKind } from '../../../../shared/agent/proof.ts';
import { wholeWords } from '../../../../shared/text/phrases.ts';
import {
  asksForGoogleDoc,
  asksToSendOn,
  GOOGLE_DOC,
  receiverIn,
  thingToAttach,
  thingToFetch,
  thingToPlay,
  WORD_DOCUMENT,
} from './asks.ts';
import { thingIn } from './request-phrases.ts';

export interface RequestCriterion {
  text: string;
  proof: CriterionProof;
  phase: GoalPhase;
}

const PHASES: Partial<Record<ProofKind, GoalPhase>> = {
  file: 'ACQUIRE',
  attached: 'PREPARE',
  sent: 'EXECUTE',
  playing: 'EXECUTE',
  doc: 'EXECUTE',
  text: 'VERIFY',
};

export function phaseFor(proof: CriterionProof | null | undefined): GoalPhase {
  return (proof && PHASES[proof.kind]) ?? 'PREPARE';
}

/** A file that came with the request. Its folders may be called anything, "Downloads" among them. */
const LISTED_FILE = /^- (?:[a-z]:)?[\\/~].*$/gim;

/** The conditions that a request implies, in the order file, attached, sent, doc, playing. */
export function criteriaFor(request: string): RequestCriterion[] {
  const text = request.replace(LISTED_FILE, '').trim();
  const criteria: RequestCriterion[] = [];
  const add = (kind: ProofKind, condition: string) =>
    criteria.push({ text: condition, proof: { kind }, phase: phaseFor({ kind }) });

  const thing = thingIn(text) || 'file';
  const fetched = thingToFetch(text);
  const attached = thingToAttach(text);
  const played = thingToPlay(text);
  const sends = asksToSendOn(text);

  if (fetched !== null) add('file', `the ${fetched || thing} was actually downloaded and is on this machine`);
  if (attached !== null)
    add('attached', `the ${attached || thing} is really attached, not just chosen in a dialog`);
  else if (fetched !== null && sends)
    add('attached', `the downloaded ${thing} is really attached to what is about to be sent`);
  if (sends) {
    const receiver = receiverIn(text);
    add('sent', `it was actually sent${receiver && ` to ${receiver}`}, and the screen showed it afterwards`);
  }
  if (asksForGoogleDoc(text)) add('doc', "it is really in the Google Doc, read back by the doc's id");
  if (played !== null) add('playing', `${played || 'something'} is actually playing`);
  return criteria;
}

const NAMES_GOOGLE_DOC = wholeWords(GOOGLE_DOC);
const SAYS_SENT = wholeWords(
  'sent|send|posted|published|replied|delivered|submitted|shared|forwarded|tweeted|went out|outgoing',
);
const SAYS_IN_DOC = wholeWords('saved|created|written|added|appended|exists?|contains?|holds?|is in|are in');
const NAMES_FILE = wholeWords(
  'file|download|downloaded|saved|disk|folder|attachment|pdf|image|screenshot|photo|picture',
);
const SAYS_PRESENT = wholeWords('exists?|downloaded|saved|present|on (?:this )?(?:machine|disk|computer)');
const SAYS_ATTACHED = wholeWords('attached|uploaded|enclosed|staged|in the (?:composer|draft|message)');
const SAYS_PLAYING = wholeWords('playing|plays|playback');

/** The proof that a condition written in words implies; null when only the model can judge it. */
export function proofFor(condition: string): CriterionProof | null {
  if (NAMES_GOOGLE_DOC.test(condition) && !WORD_DOCUMENT.test(condition)) {
    if (SAYS_SENT.test(condition)) return { kind: 'sent' };
    if (SAYS_IN_DOC.test(condition)) return { kind: 'doc' };
  }
  if (NAMES_FILE.test(condition) && SAYS_PRESENT.test(condition)) return { kind: 'file' };
  if (SAYS_SENT.test(condition)) return { kind: 'sent' };
  if (SAYS_ATTACHED.test(condition)) return { kind: 'attached' };
  return SAYS_PLAYING.test(condition) ? { kind: 'playing' } : null;
}
