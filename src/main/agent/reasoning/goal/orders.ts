// What a request tells the agent to do now. An order is a clause that begins with its verb, as in "make the photo and
// send it". Nobody has asked the agent for what somebody else does ("I'll send it off myself"), for what is denied, or
// for what only describes something ("before you send things", "a photo to send").
import { either, wholeWords } from '../../../../shared/text/phrases.ts';

const SENTENCE_END = /[.!?](?=\s|$)|[;\n]/;
/** Where a clause ends within its sentence. Splitting keeps them. */
const JOINT = /([,:)](?=\s)|\s[-–—(]\s?|\b(?:and|then|or|but|also|plus|so)\b)/i;
const JOINS_VERBS = /^(?:and|then|or)$/i;

/** What can stand before the verb of an order. */
const LEAD_IN = either(
  'um+|uh+|hey|hi|ok|okay|yes|yeah|great|dorvane|please|just|kindly|quickly|actually|maybe|directly',
  'now|next|first|second|finally|afterwards|after that|when (?:done|ready|finished)|go ahead',
  "(?:can|could|would|will) you|(?:i|we)(?: want| need| would like|['’]?d like)(?: you)? to|i wanna|let['’]?s",
  // The agent is told what it will do.
  "you(?:['’]?re| are) going to|you(?:['’]ll| will)",
  "help me(?: to)?|make sure (?:you|to)|be sure to|(?:don['’]?t|do not) forget to|remember to|try to|start|begin",
  // "I need this sent to Sam"
  '(?:i|we)(?= need| want)',
  String.raw`use (?:[^\s,]+ ){1,4}to`,
);
const LEAD_INS = new RegExp(String.raw`^[\s\-–—*•"'“”]*(?:${LEAD_IN}(?![\w'’])\s*)*`, 'i');

const MODAL = either('will|would|can|could|should|must|may|might|has to|have to|needs? to|wants? to');
/** The clause names who does it, or says that nobody is to. */
const HAS_DOER = new RegExp(
  `^${either(
    "(?:i|we|you|he|she|they|it|there|who|whose|what|which|how|where|why|that|let me)(?:['’]\\w+)?",
    "don['’]?t|do not|never|no need|without",
    `(?:(?:the|my|our|his|her|their|a) )?[\\w'’-]+ ${MODAL}`,
    // "Submit is greyed out", "download speeds are bad"
    "[\\w'’-]+ (?:(?!(?:it|what|who|which|that|this|how|whatever) )[\\w'’-]+ )?(?:is|are|was|were)",
  )}(?![\\w'’])`,
  'i',
);
/** "Send nothing yet", "write to nobody" */
const IS_TO_BE_LEFT = /^\w+ (?:to )?(?:nothing|nobody|none|no)\b/i;
/** "I'll print it, sign it and post it": the verbs of such a list have one doer. */
const BEGINS_LIST = new RegExp(String.raw`^(?:\S+['’]ll|(?:\S+\s+){1,2}${MODAL})(?![\w'’])`, 'i');
/** "When you can, send it": the main clause comes behind the comma. */
const BESIDE = /^(?:when|if|once|after|before|while|until|as soon as|because|since|unless)\b/i;

/** No order says what it wants later than this. What goes on is a list or a table that was pasted along. */
const LONGEST_ORDER = 1000;

interface Clause {
  /** Without what leads up to its verb. */
  text: string;
  /** From its verb to the end of the sentence. */
  toEnd: string;
  joint: string;
  next: string;
}

function clausesOf(sentence: string): Clause[] {
  const pieces = sentence.split(JOINT);
  const clauses: Clause[] = [];
  let end = 0;
  for (let at = 0; at < pieces.length; at += 2) {
    const [piece = '', next = ''] = pieces.slice(at, at + 2);
    const text = piece.replace(LEAD_INS, '');
    end += piece.length;
    if (text.trim())
      clauses.push({
        text,
        toEnd: text + sentence.slice(end, end + LONGEST_ORDER),
        joint: pieces[at - 1] ?? '',
        next,
      });
    end += next.length;
  }
  return clauses;
}

interface Statement extends Clause {
  isOrder: boolean;
}

function statementsIn(request: string): Statement[] {
  return request.split(SENTENCE_END).flatMap((sentence) => {
    let isOthers = false;
    let isList = false;
    return clausesOf(sentence).map((clause) => {
      const { text, joint, next } = clause;
      const goesOn = JOINS_VERBS.test(joint) || (isList && joint === ',' && JOINS_VERBS.test(next));
      const isBeside = BESIDE.test(text);
      isList = !isBeside && (BEGINS_LIST.test(text) || (isList && goesOn));
      isOthers = isBeside || HAS_DOER.test(text) || (isOthers && goesOn);
      return { ...clause, isOrder: !isOthers && !IS_TO_BE_LEFT.test(text) };
    });
  });
}

/** Each order, from its verb to the end of the sentence. */
export function ordersIn(request: string): string[] {
  return statementsIn(request).flatMap(({ isOrder, toEnd }) => (isOrder ? toEnd : []));
}

/** "It", "that one", and an answer, which belongs to what was spoken of before. */
const POINTS_BACK = wholeWords('it|that|this|them|those|these|(?:an|the) (?:answer|reply)');

/** Each clause alone, without those behind it. One that points back has what was said before it, too. */
function clauses(request: string): { text: string; isOrder: boolean }[] {
  return statementsIn(request).map(({ isOrder, text }, at, all) => ({
    isOrder,
    text: POINTS_BACK.test(text) ? `${text} ${all[at - 1]?.text ?? ''}` : text,
  }));
}

export const orderClauses = (request: string): string[] =>
  clauses(request).flatMap(({ isOrder, text }) => (isOrder ? text : []));

/** Also those that ask, want or tell something. */
export const allClauses = (request: string): string[] => clauses(request).map(({ text }) => text);
