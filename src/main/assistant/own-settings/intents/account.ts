// Whether the user asked for one of the three things that are done to an account as a whole.
import { lazy } from '../../../../shared/basics/lazy.ts';

type AccountAction = 'signout' | 'export' | 'delete-account';

const ASKED: Record<AccountAction, () => RegExp> = {
  signout: lazy(() => /\b(?:(?:sign|log)(?:\s+me)?\s*out|logging(?:\s+me)?\s*out|(?:sign|log)-out)\b/i),
  export: lazy(
    () => /\bexport\b|\b(?:download|copy|save)\b.{0,30}\b(?:all\s+(?:of\s+)?)?my\s+(?:dorvane\s+)?data\b/i,
  ),
  'delete-account': lazy(() => /\bdelete\b.{0,30}\baccount\b|\bclose\b.{0,20}\baccount\b/i),
};

/** `text` is what the user said themselves. */
export function accountIntent(text: string, action: AccountAction): boolean {
  return ASKED[action]().test(text);
}
