// Nothing calls it yet: whether a dictation calls the agent by name, at its start or at its end.
import { countWords } from '../../text/letters.ts';
import { anyOf } from '../../text/word-sets.ts';
import { BRAND_AR, BRAND_EN, CONTINUES, PAUSE_MARKS, SEPARATOR, tidy } from './agent-name.ts';

export interface AgentAddress {
  /** The request without the name. */
  task: string;
  cue: string;
  at: 'start' | 'end';
}

const AGENT_EN = 'agent';
const AGENT_AR = '(?:ال)?(?:وكيل|[اإأ]يجنت)';
const NAME = String.raw`${BRAND_EN}s?(?:\s+${AGENT_EN})?|${BRAND_AR}(?:\s+${AGENT_AR})?|${AGENT_EN}|${AGENT_AR}`;
const BARE_NAME = new RegExp(`^(?:${AGENT_EN}|${AGENT_AR})$`, 'i');
const NAME_ENDS = String.raw`(?![\p{L}\p{N}_]|\.[\p{L}\p{N}])`;
const FILLER = `um+|uh+|${anyOf('so, okay, ok, hey, hi, yo, right, alright, يا, ايوه, طيب, اه')}`;

const LEAD = new RegExp(
  String.raw`^((?:(?:${FILLER})[,،\s]+){0,2})(${NAME})${NAME_ENDS}(${SEPARATOR})`,
  'iu',
);
const TAIL = new RegExp(
  String.raw`([${PAUSE_MARKS}]+\s*|\s+)((?:hey|okay|ok|yo|يا)\s+)?(?:${NAME})[\s.!?…"'”»)]*$`,
  'iu',
);
const VOCATIVE = /\b(?:hey|hi|ok|okay|yo)\b|(?:^|[,،\s])يا[,،\s]/i;
const PAUSE = new RegExp(`[${PAUSE_MARKS}]`);

/** The name is the object of the words before it. */
const OBJECT_OF = new RegExp(
  String.raw`(?:^|\s)${anyOf(`the, a, an, my, our, your, his, her, their, this, that, to, with, of, about, from, for, in,
    on, at, by, into, use, using, try, trying, tried, download, install, open, called, named, and, or, like, than, via,
    اسمه, اسمها, بتاع, بتاعة, بتاعنا, على, عن, من, مع, في, و`)}[,،]?\s*$`,
  'i',
);

/** The name signs a message. */
const SIGN_OFF = new RegExp(
  String.raw`${anyOf(`thanks, thank you, regards, best, cheers, sincerely, love, yours, from, signed, team, شكرا, شكراً,
    مع تحياتي, تحياتي`)}[\s,،.!]*$`,
  'i',
);

const LEAD_IN_EN = anyOf(`please, pls, can you, could you, would you, will you, i want you to, i need you to,
  i'd like you to, go and, just, now, quickly, also`);
const REQUEST_EN = new RegExp(
  String.raw`^(?:${LEAD_IN_EN}[, ]+)*${anyOf(`open, play, pause, resume, stop, send, write, email, e-mail, message, text,
    call, find, search, look up, look for, google, create, make, set, remind, schedule, book, turn, go to, launch, start,
    close, download, install, translate, summarise, summarize, read, show, tell me, tell, check, draft, reply, respond,
    answer, post, publish, delete, remove, add, put, move, copy, rename, order, buy, pay, chase, follow up, fill, sign,
    upload, attach, share, save, export, print, plan, research, compare, list, get, grab, fetch, pull, prepare, clean,
    organise, organize, sort, fix, update, edit, rewrite, explain, teach, study, quiz, help, join, record, transcribe,
    watch, what's, what is, what are, what was, what were, what time, who, where, when, why, how much, how many, how do,
    how does, how did, how to, how long, how is, how are, do, is there, are there, did, have i, has`)}\b`,
  'i',
);

const LEAD_IN_AR = anyOf('لو سمحت, من فضلك, ممكن, عايزك, عاوزك, محتاجك, اريدك, يلا, بسرعة');
const REQUEST_AR = new RegExp(
  String.raw`^(?:${LEAD_IN_AR}\s+)*${anyOf(`افتح, ابعت, ابعث, ارسل, شغل, شغّل, دور, دوّر, ابحث, اكتب, رد, ردّ, لخص, لخّص,
    ترجم, اعمل, هات, قول, قولي, ذكرني, فكرني, حط, ضيف, اضف, احذف, امسح, شوف, اقرا, اقرأ, جهز, حضر, نظم, رتب, كلم, اتصل,
    احجز, اشتري, ادفع, علمني, علّمني, اشرح, اشرحلي, ذاكر, اختبرني, عايز, عاوز, محتاج, اريد, ممكن, ايه, امتى, امتي, فين,
    مين, كام, ازاي, ليه, هل, ما هو, ما هي, كم`)}(?:\s|$)`,
);

function looksLikeRequest(words: string): boolean {
  const text = tidy(words);
  return REQUEST_EN.test(text) || REQUEST_AR.test(text.replace(/(?<!\S)[إأ]/g, 'ا'));
}

/** The name is one more item of a list. */
function endsAList(text: string): boolean {
  const [last = '', ...before] = text.split(/[,،]/).reverse();
  return before.length > 0 && countWords(last) <= 3 && !looksLikeRequest(last);
}

function addressAtStart(text: string): AgentAddress | null {
  const [cue, fillers = '', name = '', separator = ''] = LEAD.exec(text) ?? [];
  if (!cue) return null;
  const task = tidy(text.slice(cue.length));
  const request = looksLikeRequest(task);
  if (!request && countWords(task) < 2) return null;

  const address: AgentAddress = { task, cue: cue.trim(), at: 'start' };
  if (VOCATIVE.test(fillers)) return address;
  if (PAUSE.test(separator) || separator.includes('!')) {
    const isClear = !BARE_NAME.test(name) || request || countWords(task) >= 3;
    return isClear && !CONTINUES.test(task) ? address : null;
  }
  return request && (/[.?]/.test(separator) || !CONTINUES.test(task)) ? address : null;
}

function addressAtEnd(text: string): AgentAddress | null {
  const match = TAIL.exec(text);
  if (!match) return null;
  const [cue, separator = '', vocative] = match;
  const before = text.slice(0, match.index);
  const task = tidy(before);
  const isCalled =
    PAUSE.test(separator) && !OBJECT_OF.test(before) && !SIGN_OFF.test(task) && !endsAList(task);
  return countWords(task) >= 2 && (vocative || isCalled) ? { task, cue: cue.trim(), at: 'end' } : null;
}

/** @public Nothing calls it yet */
export function readAgentAddress(words: string): AgentAddress | null {
  const text = words.trim();
  return addressAtStart(text) ?? addressAtEnd(text);
}
