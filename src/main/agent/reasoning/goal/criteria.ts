// Reads from a request the few outcomes that can be proved by watching the computer. English only: a request in
// another language gets its conditions from the model.
import type { CriterionProof, GoalPhase, ProofKind } from '../../../../shared/agent/proof.ts';
import { blankOut, wholeWords } from '../../../../shared/text/phrases.ts';
import {
  asksForGoogleDoc,
  asksToDownload,
  GOOGLE_DOC,
  receiverIn,
  thingToAttach,
  thingToFetch,
  thingToPlay,
  WORD_DOCUMENT,
} from './asks.ts';
import { namesFile, withoutSources } from './file-match.ts';
import { QUOTED } from './names.ts';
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
const PATH =
  /https?:\/\/\S+|(?<![\p{L}\p{N}_-])(?:[a-z]:|~|\.{1,2})?(?:[\\/]|[\p{L}\p{N}_-]+[\\/](?=\S*\.\w))\S+/giu;

const CONDITION = /\b(?:if|unless|in case)\b/i;
const BEFORE_A_CLAUSE = [',', ';', ' and ', ' then '];

/** "If it is in stock, send Sara the link": whether that is to happen shows only on the way. */
function withoutWhatDepends(text: string): string {
  return text.replace(/[^.!?\n]+/g, (sentence) => {
    const at = sentence.search(CONDITION);
    if (at < 0) return sentence;
    return sentence.slice(0, Math.max(0, ...BEFORE_A_CLAUSE.map((mark) => sentence.lastIndexOf(mark, at))));
  });
}

/** "The last photos", but not "the address" or a title such as "Roses". */
const isPlural = (object: string) => /(?<![\p{L}\p{N}])\p{Ll}+[^\P{Ll}siu]s$/u.test(object);

/** The conditions that a request implies, in the order file, attached, sent, doc, playing. */
export function criteriaFor(request: string): RequestCriterion[] {
  const text = withoutWhatDepends([LISTED_FILE, PATH, QUOTED].reduce(blankOut, request)).trim();
  const criteria: RequestCriterion[] = [];
  const add = (kind: ProofKind, condition: string) =>
    criteria.push({ text: condition, proof: { kind }, phase: phaseFor({ kind }) });

  const thing = thingIn(text) || 'file';
  const fetched = thingToFetch(text);
  const attached = thingToAttach(text);
  const played = thingToPlay(text);
  const receiver = receiverIn(text);

  if (fetched !== null) {
    const object = fetched || thing;
    const got = asksToDownload(text) ? 'downloaded' : 'saved';
    const [was, is] = isPlural(object) ? ['were', 'are'] : ['was', 'is'];
    add('file', `the ${object} ${was} actually ${got} and ${is} on this machine`);
  }
  if (attached !== null) {
    const object = attached || thing;
    const is = isPlural(object) ? 'are' : 'is';
    add('attached', `the ${object} ${is} really attached, not just chosen in a dialog`);
  } else if (fetched !== null && receiver !== null) {
    const is = isPlural(thing) ? 'are' : 'is';
    add('attached', `the downloaded ${thing} ${is} really attached to what is about to be sent`);
  }
  if (receiver !== null) add('sent', `it was actually sent${receiver && ` to ${receiver}`}`);
  if (asksForGoogleDoc(text)) add('doc', "it is really in the Google Doc, read back by the doc's id");
  if (played !== null) {
    const object = played || 'something';
    add('playing', `${object} ${isPlural(object) ? 'are' : 'is'} actually playing`);
  }
  return criteria;
}

const NAMES_GOOGLE_DOC = wholeWords(GOOGLE_DOC);
const SAYS_SENT = wholeWords(
  '(?<!(?:should|must|can|could|would|to) )send|sent|posted|published|replied|delivered|submitted|shared|forwarded|tweeted|went out|outgoing',
);
const SAYS_IN_DOC = wholeWords('saved|created|written|added|appended|exists?|contains?|holds?|is in|are in');
const NAMES_FILE = wholeWords(
  'file|download|downloaded|saved|disk|folder|attachment|pdf|image|screenshot|photo|picture',
);
const SAYS_PRESENT = wholeWords('exists?|downloaded|saved|present|on (?:this )?(?:machine|disk|computer)');
const SAYS_WRITTEN = wholeWords(
  'exists?|downloaded|saved|present|written|created|filled|made|on (?:this |the |my |your )?(?:machine|disk|computer|desktop)',
  'in (?:the |my |your )?(?:documents|downloads|desktop|pictures|videos|music|folder)',
);
const SAYS_ATTACHED = wholeWords('attached|uploaded|enclosed|staged|in the (?:composer|draft|message)');
/** What is heard now. "Soft music plays under the voice" tells of a thing that is made. */
const SAYS_PLAYING = wholeWords('playing|playback');

/** "The letter says that he should send someone": what a text says has not happened. */
const WHAT_IT_SAYS = /\b(?:says?|saying|asks?|asking|tells?|telling|mentions?|reads?|explains?)\b.*$/is;
/** What was there before, and is to stay, is proved by nothing that happens. */
const STAYS = wholeWords(
  'still|unchanged|untouched|not changed|as (?:it|they) (?:was|were)|no other|nothing else',
);

/** "The letter is ready to be sent", "nothing was posted": it is to have happened later, or never. */
const NOT_TO_HAPPEN = wholeWords(
  "to be|can be|could be|before|unless|not|never|nothing|nobody|no one|without|isn['’]?t|wasn['’]?t|hasn['’]?t|aren['’]?t",
);

/** One that was sent says nothing of the others. */
const OF_SEVERAL = wholeWords('each|every|everyone|everybody|all|both');

/** The proof that a condition written in words implies; null when only the model can judge it. */
export function proofFor(written: string): CriterionProof | null {
  if (STAYS.test(written)) return null;
  const condition = [QUOTED, WHAT_IT_SAYS].reduce(blankOut, withoutSources(written));
  if (namesFile(condition) && SAYS_WRITTEN.test(condition)) return { kind: 'file' };
  if (NAMES_GOOGLE_DOC.test(condition) && !WORD_DOCUMENT.test(condition)) {
    if (SAYS_SENT.test(condition)) return { kind: 'sent' };
    if (SAYS_IN_DOC.test(condition)) return { kind: 'doc' };
  }
  if (NAMES_FILE.test(condition) && SAYS_PRESENT.test(condition)) return { kind: 'file' };
  if (NOT_TO_HAPPEN.test(condition)) return null;
  if (SAYS_SENT.test(condition)) return OF_SEVERAL.test(condition) ? null : { kind: 'sent' };
  if (SAYS_ATTACHED.test(condition)) return { kind: 'attached' };
  return SAYS_PLAYING.test(condition) ? { kind: 'playing' } : null;
}
