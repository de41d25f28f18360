// Which Google account a tool works in. The choice travels with the tool's run, so that every request it makes carries
// it, and tools that run side by side keep their own.
import { AsyncLocalStorage } from 'node:async_hooks';
import { asString } from '../../../../shared/basics/records.ts';
import type { GoogleAccountEntry } from '../../../../shared/connections/view.ts';
import type { ToolSpec } from '../../../agent/tools/tool.ts';

const ADDRESS = /^[^\s@]+@[^\s@]+$/;
const ACCOUNT_SLOT = /^google:[2-9]$/;
const MAX_CHOICE_LENGTH = 200;
const GOOGLE_FAMILIES = ['gmail.', 'google.', 'gdocs.', 'calendar.'];
const GOOGLE_DATA_TOOLS = ['google.docs', 'google.sheets', 'google.drive', 'google.meet'];
const ARGUMENT = '"account"?: "which connected Google account"';

const choice = new AsyncLocalStorage<string>();

/** Undefined for the default account. */
export function currentGoogleAccount(): string | undefined {
  return choice.getStore();
}

export function isAddress(text: string): boolean {
  return ADDRESS.test(text);
}

/** An address, or the place of a further account. Null for anything else. */
function cleanAccount(value: unknown): string | null {
  const account = asString(value).trim().slice(0, MAX_CHOICE_LENGTH).toLowerCase();
  return isAddress(account) || ACCOUNT_SLOT.test(account) ? account : null;
}

function isGoogleTool(name: string): boolean {
  return GOOGLE_FAMILIES.some((family) => name.startsWith(family));
}

/** Whether it reads the user's Google data, which then stays out of a request for outside help. */
export function isGoogleDataTool(name: string): boolean {
  return name.startsWith('gmail.') || name.startsWith('calendar.') || GOOGLE_DATA_TOOLS.includes(name);
}

/** Gives each Google tool an `account` argument, which the tool itself never sees. */
export function withGoogleAccount<Spec extends ToolSpec>(specs: readonly Spec[]): Spec[] {
  return specs.map((spec) => {
    if (!isGoogleTool(spec.name)) return spec;
    return {
      ...spec,
      args: spec.args.replace(/\s*\}\s*$/, () => `, ${ARGUMENT} }`),
      run({ account, ...args }, context) {
        const chosen = cleanAccount(account);
        return chosen ? choice.run(chosen, () => spec.run(args, context)) : spec.run(args, context);
      },
    };
  });
}

/** The sentence that tells the model how to choose. Empty while there is nothing to choose from. */
export function accountsLine(accounts: readonly GoogleAccountEntry[]): string {
  const named = accounts.filter(({ account }) => account);
  if (named.length < 2) return '';
  const addresses = named.map(({ account, primary }) => `${account}${primary ? ' (default)' : ''}`);
  return `Google accounts connected: ${addresses.join(', ')}. Every Google tool takes "account": "<address>"; without it the default is used. Choose by the request's own words — an address, a company or its domain, work or personal — and by what a previous step found in that account. When it is not clear which account, read from each; before sending, posting or changing anything in an unclear account, ask the user which one.`;
}
