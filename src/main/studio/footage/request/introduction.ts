// Whose name a request gives, and what they do: "My name is Sara Adel, editor."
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

/** "Put my name on screen" introduces nobody. */
const LEAD = String.raw`(?<lead>my name is|with (?:the )?name|name:|name(?= ")|called|[اأ]سمي|باسم)`;
const NAME = String.raw`(?<name>\p{L}[\p{L}'.-]*(?: (?!(?:and|as) )[\p{L}'.-]+){0,4}?)`;
const ROLE = String.raw`(?:my (?:title|role|job) is |i['’]?m (?:an? |the )|an? )?(?<title>\p{L}[\p{L}'& .-]{1,40}?)`;
/** The full stop of "Dr." ends nothing. */
const END = String.raw`(?:(?<!(?<!\p{L})(?:\p{L}|dr|mr|ms|mrs|prof|eng|st))\.(?!\p{L})|[!?؟\n]|$)`;
const INTRODUCTION = new RegExp(
  String.raw`(?<!\p{L})${LEAD}\s+["“”]?${NAME}["“”]?(?:\s*(?:[,،–—-]|\bas\b)\s*${ROLE})?\s*${END}`,
  'iu',
);

/** `isEdit` tells whether a text asks for an edit: "My name is Omar, add captions" is left to whoever can tell. */
export function introductionIn(request: string, isEdit: (text: string) => boolean): Introduction | null {
  const found = INTRODUCTION.exec(request);
  const { lead = '', name = '', title } = found?.groups ?? {};
  if (!found || isEdit(`${name} ${title ?? ''}`)) return null;
  const rest = `${request.slice(0, found.index)} ${request.slice(found.index + found[0].length)}`;
  return { who: { name, ...(title && { title }) }, isOneself: /^(?:my|[اأ]سمي)/i.test(lead), rest };
}
