// The variables that a command inherits: what they hold, and whether that may be shown.
import { homeFolder } from '../../../core/files/known-folders.ts';
import { type Place, plainWord, UNKNOWN_WORD, type Word } from './words.ts';

const SECRET_NAME =
  /(?:^|_)(?:\w*(?:token|password|passwd|secret|key)s?|passphrase|pass|cookies?|credentials?)(?:_|$)|auth$/i;
/** What the shell itself puts there, and not what the program was started with. */
const SHELLS_OWN =
  /^(?:_|oldpwd|s?random|seconds|lineno|ifs|epoch\w+|bash\w*|cd|date|time|errorlevel|cmd\w+)$/i;

/** Whether Windows' command prompt may put something in for a name. It leaves any other as it is written. */
export function isVariable(name: string): boolean {
  const isNamed = (key: string) => key.toLowerCase() === name.toLowerCase();
  const isAlways = [/^(?:home|pwd)$/i, SHELLS_OWN, SECRET_NAME].some((names) => names.test(name));
  return isAlways || Object.keys(process.env).some(isNamed);
}

/** What a line gets for a variable. */
export function variableWord(name: string, { folder, windows }: Place): Word {
  if (/^home$/i.test(name)) return plainWord(homeFolder());
  if (/^pwd$/i.test(name)) return plainWord(folder);
  if (SECRET_NAME.test(name)) return { text: '', unknown: true, secret: true };
  const isNamed = (key: string) => (windows ? key.toLowerCase() === name.toLowerCase() : key === name);
  const value = process.env[Object.keys(process.env).find(isNamed) ?? name];
  return value && !SHELLS_OWN.test(name) ? plainWord(value) : UNKNOWN_WORD;
}
