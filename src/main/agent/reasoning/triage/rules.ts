// Places most requests without a model. When in doubt a request is "multi", which keeps the full loop.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { either, openingWords, wholeWords } from '../../../../shared/text/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { withoutNames } from '../goal/names.ts';
import { ordersIn } from '../goal/orders.ts';
import { readArabicRequest } from './clauses-in-arabic.ts';
import { tidyRequest } from './fillers.ts';
import { resolveLocally, type LocalResolution } from './resolver.ts';
import { triageSlots } from './slots.ts';

const MAX_RULED_CHARS = 400;
const MAX_ONE_VERB_WORDS = 12;
/** «عاصمة بيرو» wants an answer without a word that asks. Whoever says more than that tells what is to be done. */
const MAX_ARABIC_TOPIC_WORDS = 6;

export interface ShapeVerdict {
  shape: 'single' | 'question' | 'multi' | 'resolved';
  /** The name of the rule that decided. */
  rule: string;
  why: string;
  /** The local resolver's plan, for the shape "resolved". */
  resolved?: LocalResolution;
}

/** In "open your settings and turn the sounds off", the opening is no second thing to do. */
const OPENS_SETTINGS = openingWords(
  "(?:open|go to|go into) (?:your|dorvane'?s?|the) settings(?:,? (?:and then|and|then))?",
);
const JOINS_TWO = wholeWords('and|then|after that|afterwards|also|plus|as well as|followed by');
const BEYOND_THE_APP = wholeWords(
  'e-?mail|emails|reply|replies|respond|forward|publish|tweet|buy|purchase|pay|checkout|book|invite',
  'subscribe|unsubscribe|transfer|withdraw|deploy|merge|commit|refund|log out|sign out',
  String.raw`push(?![\s-]*to[\s-]*talk)`,
);

const OUTWARD = wholeWords(
  'sends?|sending|e-?mail|emails|reply|replies|replying|respond|forward|messages?|dm',
  String.raw`text (?:her|him|them|\w+ (?:about|that))`,
  'posts?|posting|publish|publishes|publishing|tweet|shares?|sharing|submits?',
  'orders?|buys?|buying|purchase|pays?|paying|checkout|books?|booking|schedule|invites?',
  'subscribe|unsubscribe|transfer|withdraw|deposit',
  'deletes?|deleting|removes?|removing|erase|wipe|uninstall|overwrite|rename|move',
  'deploys?|merges?|push|commit|archive|cancels?|refund|apply|sign up|log out',
);
/** Too common to decide by, but enough to overrule a model that saw nothing outward. */
const SOFTLY_OUTWARD = wholeWords(
  'ping|call|phone|ring|notify|inform|escalate|assign|upload|print|charge|spend|mail|invoice|bill',
  String.raw`tell(?! me\b)|let \w+ know|remind (?!me\b)\w+`,
);

const SEVERAL_WORDS = either(
  'and|then|afterwards|after that|next|also|plus|as well as|followed by|first|second|third|finally',
  'each|every|all of|both|compare|research|review|summari[sz]e|draft|organi[sz]e|plan|work out|figure out',
);
/** Not the year in "What happened in 2015. And after?" */
const NUMBERED_ITEM = String.raw`(?<!\S)\d\s*[).]\s`;
const SEVERAL_THINGS = new RegExp(String.raw`\b${SEVERAL_WORDS}\b|;|${NUMBERED_ITEM}`, 'i');

const LEAD_IN = String.raw`(?:(?:hey|ok|okay|so|and|now|please)[,\s]+)*`;
const ASKING = either(
  '(?:can|could|would|will) you(?: please)?|please',
  "i(?: want| need| would like|'?d like)(?: you)? to|i wanna|let'?s|go ahead and|help me",
);
const ACTION_VERB = either(
  'open|close|play|pause|resume|watch|listen|start|launch|run|search|find|look up|go to|navigate|show me',
  'send|write|type|reply|email|message|call|book|buy|order|delete|remove|uninstall|install|download|upload',
  'move|copy|rename|create|make|add|set|turn|switch|click|press|fill|sign|log|post|share|schedule|join',
  'record|save|print|edit|fix|change|update|clean',
);
const WANTS_ACTION = openingWords(`${LEAD_IN}${ASKING} ${ACTION_VERB}`);
const ACTS = either(
  ACTION_VERB,
  'put|respond|forward|publish|pay|text|tell (?!me|us)|remind (?:me|us)(?! (?:what|who|when|where|how|why))',
);
const IS_ORDER_TO_ACT = new RegExp(String.raw`^${ACTS}\b`, 'i');
/** "The capital of Peru", "my next flight": words that begin with a thing have no verb to begin with. */
const BEGINS_WITH_A_THING = openingWords(
  'the|an?|my|our|your|his|her|their|this|that|these|those|any|some|\\d+',
);
const actsAtOnce = (order: string) => IS_ORDER_TO_ACT.test(order) || OUTWARD.exec(order)?.index === 0;
/** These always write or change something, and so need no model to say that it is work. */
const MAKES_THINGS = openingWords(
  'write|rewrite|create|edit|sort|collect|gather|prepare|put together|fill (?:in|out)|turn .{1,60} into',
  '(?:make|build) (?:me |us )?(?:an?|some)',
);
const JOINS_AN_ORDER = new RegExp(String.raw`\b(?:and|then)\s+${LEAD_IN}${ACTS}\b`, 'i');
/** "How do I copy and paste?": these verbs have a doer of their own. */
const ASKS_WHAT_ONE_DOES =
  /^(?:what|who|when|where|which|how|why)(?:\s+\S+)?\s+(?:do|does|did|can|could|should|would|will)\s+\S+\s+[^.?!;]*\??$/i;
/** "Summarise the report as a PDF" */
const MAKES_A_FILE = wholeWords(
  '(?:in|into|as|to) an? (?:[^\\s.?!]+ ){0,3}(?:file|document|doc|pdf|note|table|sheet|spreadsheet|presentation|email|mail)',
  '(?:into|to) \\S+\\.[a-z]{2,4}',
);

/** "When is it due?", but not "when you are done, close it". */
const ASKS_WHEN = String.raw`(?:when|where|why)(?:'s|(?= (?:to|else|exactly|in|on|${either(
  "(?:is|are|was|were|do|does|did|has|have|had|can|could|should|would|will|might)(?:n't)?",
  "am|may|must|won't",
)})(?![\\w'])))`;

/** Whatever it speaks of is only told: "What did I pay for the tickets and the hotel?", "summarise every mail from Sara". */
const ASKS_FOR_FACTS = openingWords(
  "(?:what|who|whose|which|how)(?:'s)?(?! (?:if|about)\\b)",
  ASKS_WHEN,
  'summari[sz]e|describe|explain|count|tell me|read(?: me)?|list (?:all|every|each|the)',
  'compare|find out|look up|check (?:if|whether|what|who|which|how|when|where)',
);

/**
 * "Is the second one cheaper?", but not "Is it possible to book one?" Somebody who speaks says no question mark, and "do I
 * have time" needs none.
 */
const ASKS_WHETHER =
  /^(?:(?:is|are|was|were|does|did|has)(?:n['’]t)?\b(?=.*\?$)|(?:am i|(?:do|have|should|must) (?:i|we|they))\b)(?!.*\b(?:you|possible)\b)/is;

const sentencesOf = (text: string) => text.split(/(?<=[.?!;])\s+/);
const asks = (sentence: string) => ASKS_FOR_FACTS.test(sentence) || ASKS_WHETHER.test(sentence);

/** "Who is coming and email them" */
const asksAndActs = (sentence: string) =>
  asks(sentence) && !ASKS_WHAT_ONE_DOES.test(sentence) && JOINS_AN_ORDER.test(sentence);

/** How many things a request has done, one after the other. Only English tells. */
export function ordersToAct(request: string): number {
  return hasArabic(request) ? Infinity : ordersIn(request).filter(actsAtOnce).length;
}

/** Whether the words tell the agent to do something, whatever that is. */
export function givesOrder(request: string): boolean {
  if (hasArabic(request)) {
    const kind = readArabicRequest(request);
    return kind === 'orders' || (kind === null && splitWords(request).length > MAX_ARABIC_TOPIC_WORDS);
  }
  return ordersIn(request).some((order) => !BEGINS_WITH_A_THING.test(order) && !ASKS_WHETHER.test(order));
}

/** "Who is coming? Put the names into a file", but not "I call a lot and travel". */
function goesOnToAct(text: string): boolean {
  const [first = '', ...later] = sentencesOf(text);
  return asksAndActs(first) || later.flatMap(ordersIn).some(actsAtOnce);
}

/** One sentence asks, and no other gives an order: "My dentist has to move my appointment. Which times can I make?" */
function onlyAsks(text: string): boolean {
  const sentences = sentencesOf(text);
  const asking = sentences.filter(asks);
  const telling = sentences.filter((sentence) => !asks(sentence));
  if (asking.length === 0 || asking.some((sentence) => asksAndActs(sentence) || MAKES_A_FILE.test(sentence)))
    return false;
  return !telling.flatMap(ordersIn).some(actsAtOnce);
}

const QUESTION = openingWords(
  "what|what'?s|how|who|whose|which|is|are|was|were|does|do|did|has|have",
  ASKS_WHEN,
  'can|could|should|would|will|am|any|anything|tell me|explain',
  'remind me (?:what|when|who|where|how)|show me (?:what|how)|find out|look up|search for|google',
);
const endsAsking = (text: string) => text.endsWith('?') && ordersToAct(text) === 0;
/** "Can you set the brightness to 50%?" ends like a question, and is none. */
const ASKS_POLITELY = wholeWords('(?:can|could|would|will) (?:you|we)');
const ONLY_LOOKS = openingWords(
  'open|show|read|look|view|see|find|search|play|watch|listen|go to|print|let me (?:know|see|hear)',
  "i(?:'d like| want| need) to (?:know|see|read|hear)|is|are|was|were|does|did|has",
);
/** "shorten the second chapter", "sort it" */
const HAS_OBJECT =
  /^(?!(?:the|an?|my|our|your|his|her|their|this|that|these|those) )[a-z]+ (?:it|them|all|the|an?|my|our|your|his|her|their|this|that|these|those)\b/;
const looksOrAsks = (clause: string) => ONLY_LOOKS.test(clause) || asks(clause);

function hasChanged(sentence: string, isPolite: boolean): boolean {
  // "Read me my letter and my notes" wants to see two things, and has nothing done with the second.
  const isThing = (order: string, at: number) => at > 0 && !actsAtOnce(order) && !HAS_OBJECT.test(order);
  const orders = ordersIn(sentence).filter((order, at) => !looksOrAsks(order) && !isThing(order, at));
  if (!sentence.endsWith('?') || isPolite) return orders.length > 0;
  return !ASKS_WHAT_ONE_DOES.test(sentence) && orders.some(actsAtOnce);
}

/** Whether something may be changed for these words. What a question mentions, or is to be shown, stays as it is. */
export function asksForChange(request: string): boolean {
  const text = tidyRequest(request);
  if (hasArabic(text)) return readArabicRequest(text) !== 'asks';
  const sentences = sentencesOf(text);
  const isPolite = ASKS_POLITELY.test(request);
  if (sentences.some((sentence) => hasChanged(sentence, isPolite))) return true;
  return !sentences.some((sentence) => sentence.endsWith('?') || looksOrAsks(sentence));
}

const ONE_VERB = openingWords(
  'open|close|quit|exit|launch|start|run|focus|switch to|show me|minimi[sz]e|maximi[sz]e',
  'play|pause|resume|unpause|stop|mute|unmute|skip|scroll|refresh|reload|read|look at|screenshot|copy',
  '(?:turn|switch) (?:it |the \\S+ )?(?:on|off|up|down)|dim|set the (?:brightness|volume)',
);

export const multi = (rule: string, why: string): ShapeVerdict => ({ shape: 'multi', rule, why });
export const WANTS_ACTION_VERDICT = multi(
  'wants-action',
  'it asks for something to be done, however it is phrased',
);

export function mayReachOutside(request: string): boolean {
  const text = withoutNames(request);
  return OUTWARD.test(text) || SOFTLY_OUTWARD.test(text);
}

function aboutTheApp(text: string): ShapeVerdict | null {
  const intent = triageSlots.dorvaneIntent.current?.(text);
  if (!intent || intent.kind === 'account') return null;
  if (JOINS_TWO.test(text.replace(OPENS_SETTINGS, '')) || text.includes(';') || BEYOND_THE_APP.test(text))
    return null;
  const about = `about Dorvane itself (${intent.why})`;
  return intent.kind === 'help'
    ? { shape: 'question', rule: 'dorvane', why: `${about} — its feature map answers it` }
    : { shape: 'single', rule: 'dorvane', why: `${about} — one call to its own tools` };
}

function byResolver(request: string): ShapeVerdict | null {
  const resolved = FLAGS.resolver ? resolveLocally(request) : null;
  if (!resolved) return null;
  return {
    shape: 'resolved',
    rule: 'resolver',
    why: `the resolver matched ${resolved.rule} and needs no model`,
    resolved,
  };
}

function byWords(text: string, request: string): ShapeVerdict | null {
  const unnamed = withoutNames(text);
  const found = (pattern: RegExp) => pattern.exec(unnamed)?.[0].trim().toLowerCase();
  const outward = found(OUTWARD);
  if (hasArabic(text) ? readArabicRequest(text) === 'asks' : onlyAsks(text))
    return { shape: 'question', rule: 'question', why: 'it asks for an answer rather than a change' };
  if (outward) return multi('outward', `"${outward}" reaches outside this app, so it keeps the full loop`);
  const marker = found(SEVERAL_THINGS);
  if (marker) return multi('multi-marker', `"${marker}" means there is more than one thing here`);
  if (WANTS_ACTION.test(text) || MAKES_THINGS.test(text) || goesOnToAct(text)) return WANTS_ACTION_VERDICT;
  if (QUESTION.test(text) || (endsAsking(text) && !ASKS_POLITELY.test(request))) {
    return { shape: 'question', rule: 'question', why: 'it asks for an answer rather than a change' };
  }
  if (ONE_VERB.test(text) && splitWords(text).length <= MAX_ONE_VERB_WORDS) {
    return { shape: 'single', rule: 'single-verb', why: 'one reversible action on this machine' };
  }
  return null;
}

/** Null when no rule can place the request. */
export function classifyByRules(request: string): ShapeVerdict | null {
  const text = tidyRequest(request);
  if (!text) return multi('empty', 'nothing was said, so nothing is claimed about it');
  if (text.length > MAX_RULED_CHARS)
    return multi('too-long', `${text.length} characters is a brief, not an instruction`);
  return aboutTheApp(text) ?? byResolver(request) ?? byWords(text, request);
}
