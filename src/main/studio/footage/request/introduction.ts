// Whose name a request gives, and what they do: "My name is Sara Adel, editor, and add captions." What is said of a
// person asks for no edit, so a music teacher gets no music; and what asks for an edit is no role.
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { splitWords, upperFirst } from '../../../../shared/text/strings.ts';

export interface NameTitle {
  name: string;
  title?: string;
}

export interface Introduction {
  who: NameTitle;
  /** Whoever asks is named, and nobody else. */
  isOneself: boolean;
  /** The request without it. */
  rest: string;
}

/** "A video called Spring" and "with the name" speak of something else. */
const ONESELF = /^(?:my name is|[اأإ]سمي)/iu;

const LEAD = String.raw`(?:\b(?:my name is|with the name|with name|name|called)\b|(?<!\p{L})(?:[اأإ]سمي|باسم)(?!\p{L}))[:\s]+`;
/** "Put my name on screen" introduces nobody. */
const NO_NAME = String.raw`(?!(?:on|in|at|and|or|as|over|under|to|for|of|with|tag|title|card|here|there|when|على)(?!\p{L}))`;
const INTRODUCTION = new RegExp(`${LEAD}${NO_NAME}`, 'iu');

const END = /[!?؟\n]|(?<!(?<!\p{L})(?:\p{L}|dr|mr|ms|mrs|prof|eng|st))\.(?!\p{L})/iu;

const POLITE = '(?:(?:please|also|now|just|then|can you|could you) )*';
const ORDER =
  "add|put|make|cut|crop|trim|remove|delete|drop|take|turn|keep|show|use|give|create|split|save|export|send|caption|subtitle|write|burn|mute|find|choose|pick|bring|fit|do not|don['’]?t";
export const ORDER_AR = '(?:ضيف|حط|شيل|قص|زود|خلي|[اأ]ضف|اعمل|اكتب|احذف|اقطع)(?:ي|لي|يلي|ه|ها)?(?!\\p{L})';
/** Not at the start of a name, and only as it is written within a sentence. */
export const ORDERS = new RegExp(String.raw`^${POLITE}(?:${ORDER})\b|^و?${ORDER_AR}`, 'u');
/** What parts a name, a role and what follows them. */
const JOINT = new RegExp(
  String.raw`\s*[,،;؛]\s*(?:and )?|\s+[-–—]\s+|\s+(?:and|as)\s+|\s+(?=${POLITE}(?:${ORDER})\b|و?${ORDER_AR})`,
  'u',
);

const NAME = /^\p{L}[\p{L}' .-]{1,40}$/u;
const ROLE = /^\p{L}[\p{L}\p{N}' &.-]+$/u;
const ROLE_LEAD =
  /^(?:my (?:title|role|job) is|(?:i['’]?m|i am|i work as)(?= an? | the ))\s+|^(?:an?|the)\s+/iu;
const OWN_VERB = /^i\s+(?!am\b)(\p{L}+)/iu;

/** "I run a school" is written of somebody as "Runs a school". */
function ofSomebody(role: string): string {
  return role.replace(OWN_VERB, (_, verb: string) => {
    if (/^have$/i.test(verb)) return 'Has';
    const ending = /(?:s|x|z|ch|sh|o)$/i.test(verb) ? 'es' : 's';
    return upperFirst(/[^aeiou]y$/i.test(verb) ? `${verb.slice(0, -1)}ies` : verb + ending);
  });
}

function roleOf(clause: string): string {
  let role = clause.trim();
  for (let before = ''; before !== role;) {
    before = role;
    role = role.replace(ROLE_LEAD, '');
  }
  return ofSomebody(role);
}

/** The word that says what a phrase is about: "music teacher", "captions at the top", «مدرس موسيقى». */
function aboutWhat(clause: string): string {
  const words = splitWords(clause.replace(/\s(?:at|in|on|with|of|for|from|to|please|too)(?:\s.*)?$/i, ''));
  return (hasArabic(clause) ? words[0] : words.at(-1)) ?? '';
}

/** `isEdit` tells whether a word by itself asks for an edit. */
export function introductionIn(request: string, isEdit: (word: string) => boolean): Introduction | null {
  const lead = INTRODUCTION.exec(request);
  if (!lead) return null;
  const from = lead.index + lead[0].length;
  const length = request.slice(from).search(END);
  const sentence = request.slice(from, length < 0 ? undefined : from + length);
  const [whole, quoted] = /^["“”]([^"“”]+)["“”]/.exec(sentence) ?? [sentence.split(JOINT, 1)[0] ?? ''];
  const name = (quoted ?? whole).trim();
  if (!NAME.test(name)) return null;

  let [end, title] = [whole.length, ''];
  for (;;) {
    const joint = JOINT.exec(sentence.slice(end));
    const [clause = ''] = joint ? sentence.slice(end + joint[0].length).split(JOINT, 1) : [];
    if (!joint || joint.index > 0 || !ROLE.test(clause)) break;
    if (ORDERS.test(clause) || isEdit(aboutWhat(clause))) break;
    title += title ? joint[0] + clause : roleOf(clause);
    end += joint[0].length + clause.length;
  }
  const rest = `${request.slice(0, lead.index)} ${request.slice(from + end)}`;
  return { who: { name, ...(title && { title }) }, isOneself: ONESELF.test(lead[0]), rest };
}
