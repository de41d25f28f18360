// The settings for how Windows looks that people ask for, and that a command sets in the registry. Each holds one number,
// and the same command with another one sets it back.
import type { StepText } from '../../../../../shared/agent/step-texts.ts';

const KEY = /^hk(?:cu|ey_current_user):?\\software\\microsoft\\windows\\currentversion\\[\w\\]+$/i;
const COMMAND = /^(?:reg|(?:set|new)-itemproperty|sp)$/i;
/** How `reg` and PowerShell name the parts of such a command. */
const AROUND =
  /^(?:add|\/[vtdf]|reg_dword|dword|stop|(?:silently)?continue|-(?:path|literalpath|name|value|type|propertytype|force|erroraction|ea))$/i;

/** What each number stands for, from 0. */
const SETTINGS = new Map<string, readonly StepText[]>([
  ['appsuselighttheme', ['turn dark mode on', 'turn dark mode off']],
  ['systemuseslighttheme', ['turn dark mode on', 'turn dark mode off']],
  ['hidefileext', ['show the endings of file names', 'hide the endings of file names']],
  ['hidden', ['hide hidden files', 'show hidden files', 'hide hidden files']],
  ['taskbaral', ['move the Start button to the left', 'move the Start button to the middle']],
]);

/** What a command sets, in everyday words. Null for any other, and for one that does more. */
export function lookSet(name: string, words: readonly string[]): StepText | null {
  if (!COMMAND.test(name)) return null;
  const [key, setting, value, ...more] = words
    .filter((word) => !AROUND.test(word))
    .toSorted((one, other) => Number(KEY.test(other)) - Number(KEY.test(one)));
  if (!key || !setting || !value || more.length > 0 || !KEY.test(key)) return null;
  return SETTINGS.get(setting.toLowerCase())?.[Number(value)] ?? null;
}

/** Whether a command only makes the key in which dark mode is set. Made anew, it loses no more than the colours. */
export function makesColoursKey(name: string, words: readonly string[]): boolean {
  const [key = '', ...more] = words.filter((word) => !AROUND.test(word));
  return (
    /^(?:new-item|ni)$/.test(name) &&
    more.length === 0 &&
    KEY.test(key) &&
    /\\themes\\personalize$/i.test(key)
  );
}
