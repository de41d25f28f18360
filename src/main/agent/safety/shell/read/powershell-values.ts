// What a command of PowerShell gives to the next one, as far as that names files.
import { isThere } from '../judge/line.ts';
import { isTold, type Call, type Found, plainWord, UNKNOWN_WORD, valuesOf, type Word } from '../words.ts';
import { dateIn, timeIn, timeWord } from './moments.ts';

const LISTS = /^(?:get-childitem|gci|ls|dir|get-item|gi)$/;
const HANDS_ON = /^(?:where-object|where|\?|sort-object|sort|group-object|group|select-object|select)$/;
const GIVES_TEXT =
  /^(?:get-content|gc|cat|type|select-string|sls|out-string|convertto-\w+|join-path|split-path|[\w.-]*\d|git|findstr|ipconfig|netsh|whoami)$/;

/** The files that a listing may give: those below all places that its words name, whatever its options. */
function foundIn({ words, piped = [], place }: Call): Word {
  const named = words.flatMap(valuesOf).filter(({ text, isValue }) => isValue || !text.startsWith('-'));
  if (named.some(({ unknown, found }) => unknown && !found)) return UNKNOWN_WORD;
  const patterns = named.flatMap(({ text, found }) => (!found && /[*?[]/.test(text) ? text : []));
  const isPlace = ({ text, found }: Word) =>
    found || (!patterns.includes(text) && (/[\\/]/.test(text) || isThere(text, place)));
  const places = [...named.filter(isPlace), ...patterns.filter((text) => /[\\/]/.test(text)).map(plainWord)];
  const folders = (places.length > 0 ? places : piped.flatMap(valuesOf)).flatMap(
    ({ text, found }) => found?.folders ?? (text.replace(/[^\\/]*[*?[].*$/s, '') || '.'),
  );
  const has = (option: RegExp) => words.some(({ text, isValue }) => !isValue && option.test(text));
  const isDeep = has(/^-(?:r|s|dep)/i) || patterns.some((text) => /[*?[].*[\\/]/.test(text));
  const found: Found = {
    folders: folders.length > 0 ? folders : ['.'],
    names: has(/^-ex/i) ? [] : patterns.map((text) => text.replace(/^.*[\\/]/s, '')),
    ...(!isDeep && { flat: true }),
  };
  return { text: 'found', found };
}

export function givenBy(call: Call): Word {
  const { name, words, piped = [] } = call;
  const [passed = UNKNOWN_WORD] = piped;
  if (LISTS.test(name)) return foundIn(call);
  const [first, ...others] = words;
  if (name === 'get-date') {
    const [form, ...more] = others;
    if (!first) return timeWord();
    if (form && more.length === 0 && isTold(form) && /^-f/i.test(first.text)) return timeIn(form.text);
    if (form && more.length === 0 && isTold(form) && /^-u/i.test(first.text)) return dateIn(form.text);
  }
  if (/^(?:%|foreach(?:-object)?)$/.test(name)) {
    const given = others.length === 0 ? first : undefined;
    if (given?.isBlock)
      return { ...given, isBlock: false, isValue: false, ...(given.found && { unknown: false }) };
    return passed.found && /^fullname$/i.test(given?.text ?? '') ? passed : UNKNOWN_WORD;
  }
  // A property that is made up here could name another file.
  const keepsFiles =
    !name.startsWith('select') || words.every(({ text }) => /^-(?:f|l|skip|u)\w*$|^\d+$/i.test(text));
  if (HANDS_ON.test(name) && keepsFiles) return passed;
  if (/^(?:get-process|gps|ps)$/.test(name)) return { ...UNKNOWN_WORD, isProcess: true };
  if (name === 'join-path') {
    const parts = words.filter(({ text }) => !/^-(?:path|childpath)$/i.test(text));
    const text = parts.map((part) => part.text).join('/');
    return parts.every(isTold)
      ? { text }
      : { ...UNKNOWN_WORD, isText: true, text: parts[0] && isTold(parts[0]) ? text : '' };
  }
  if (/^(?:write-output|echo|write)$/.test(name))
    return words[0] && words.length === 1 ? words[0] : UNKNOWN_WORD;
  return GIVES_TEXT.test(name) ? { ...UNKNOWN_WORD, isText: true } : UNKNOWN_WORD;
}
