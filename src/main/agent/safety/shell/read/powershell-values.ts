// What a command of PowerShell gives to the next one, as far as that names files.
import { isTold, type Call, type Found, UNKNOWN_WORD, type Word } from '../words.ts';

const LISTS = /^(?:get-childitem|gci|ls|dir|get-item|gi)$/;
const HANDS_ON = /^(?:where-object|where|\?|sort-object|sort|group-object|group|select-object|select)$/;
const GIVES_TEXT =
  /^(?:get-content|gc|cat|type|select-string|sls|out-string|convertto-\w+|join-path|split-path|[\w.-]*\d|git|findstr|ipconfig|netsh|whoami)$/;

/** The files that a listing gives: those below its places that fit its patterns. */
function foundIn(words: readonly Word[], piped: readonly Word[]): Word {
  const places: Word[] = [];
  const names: Word[] = [];
  const rest = [...words];
  for (let word = rest.shift(); word; word = rest.shift()) {
    const option = word.isValue ? '' : word.text.toLowerCase();
    if (/^-(?:fi|i)/.test(option) && !/^-file?$/.test(option)) names.push(...rest.splice(0, 1));
    else if (/^-(?:e|d|depth)/.test(option) && !option.startsWith('-di')) rest.shift();
    else if (!option.startsWith('-'))
      (places.length === 0 || /^-(?:p|l)/.test(option) ? places : names).push(word);
  }
  const all = (places.length > 0 ? places : piped).flatMap((word) => word.list ?? [word]);
  if (all.some(({ unknown, found }) => unknown && !found)) return UNKNOWN_WORD;
  const folders = all.flatMap(
    ({ text, found }) => found?.folders ?? (text.replace(/[^\\/]*[*?[].*$/s, '') || '.'),
  );
  const [pattern] =
    names.length === 0 && all.length === 1 ? (/[^\\/]*[*?][^\\/]*$/.exec(all[0]?.text ?? '') ?? []) : [];
  const isDeep = words.some(({ text, isValue }) => !isValue && /^-(?:r|s)/i.test(text));
  const found: Found = {
    folders: folders.length > 0 ? folders : ['.'],
    names: pattern
      ? [pattern]
      : names.every(isTold)
        ? names.flatMap(({ text, list }) => list?.map((each) => each.text) ?? text)
        : [],
    ...(!isDeep && { flat: true }),
  };
  return { text: 'found', found };
}

export function givenBy({ name, words, piped = [] }: Call): Word {
  const [passed = UNKNOWN_WORD] = piped;
  if (LISTS.test(name)) return foundIn(words, piped);
  const [first, ...others] = words;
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
