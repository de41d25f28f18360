// Signing in with a saved login. The model names the fields; the password goes from the store to the page.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { ONLY_READS, unverified } from '../../../agent/reasoning/goal/coverage.ts';
import { num, str, tabOf } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { Tool } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { isSecurePage } from '../../../../shared/browser/secure-page.ts';
import { hostOf } from '../../credentials/logins/host-of.ts';
import { needsYou } from '../../credentials/logins/needs-you.ts';
import { credentialFor, useCredential } from '../../credentials/logins/saved-logins.ts';
import { browserCommand } from '../bridge/commands.ts';
import { presentTab } from '../pages/locate.ts';
import { BROWSES, NO_REASON } from './page-command.ts';

function aboutLogin(url: string): string {
  const login = credentialFor(url);
  return login
    ? `There is a saved login for ${login.host} — "${login.label}", username ${login.username}. Use signin.fill to enter it. You will never be shown the password itself, and you do not need it.`
    : `There is NO saved login for ${hostOf(url) || url}. Do not guess, and do not try an address you have seen elsewhere. Finish and ask the user to sign in, or to add it in Settings under Saved logins.`;
}

/** Of the site that the tab shows; empty when it shows none. */
async function addressOf(args: UnknownRecord): Promise<string> {
  const tab = await presentTab(tabOf(args).tabId);
  return tab.ok && hostOf(tab.url) ? tab.url : '';
}

const check: Tool = {
  name: 'signin.check',
  summary: serverPrompt('tool.signin.check', 1),
  args: '{ "url": "https://accounts.example.com/login", "pageText": "…what page.read returned…" }',
  step: 'check whether you are signed in',
  counts: null,
  actionClass: 'read',
  verifier: ONLY_READS,
  lane: 'no-screen-in-background',
  inTab: 'looks',
  paths: 'none',
  ...BROWSES,
  async run(args) {
    const wanted = needsYou(str(args.pageText));
    const url = str(args.url).trim() || (await addressOf(args));
    const lines = [
      wanted && `STOP — ${wanted}. Say this to the user and do not keep trying.`,
      url && aboutLogin(url),
    ];
    return succeeded(
      lines.filter(Boolean).join('\n') || 'no url given, and nothing on the page needs the user in person',
    );
  },
};

/** "library.example (nora@home.example)" */
function namedLogin(url: string): string | undefined {
  const login = credentialFor(url);
  return login ? `${login.host} (${login.username})` : undefined;
}

const fill: Tool = {
  name: 'signin.fill',
  summary: serverPrompt('tool.signin.fill', 1),
  args: '{ "url": "https://accounts.example.com/login", "usernameRef": 4, "passwordRef": 5 }',
  step: 'sign in with a saved login',
  counts: null,
  inTab: 'changes',
  signsIn: true,
  called: namedLogin,
  actionClass: 'write',
  verifier: unverified('only the page after the form is submitted shows whether the site let the person in'),
  lane: 'browser',
  paths: 'none',
  ...BROWSES,
  async run(args) {
    const url = str(args.url).trim();
    const [usernameRef, passwordRef] = [num(args.usernameRef, 0), num(args.passwordRef, 0)];
    if (!url) return failed('which site?');
    if (passwordRef <= 0) {
      return failed(
        'pass passwordRef — the ref of the password box from page.state. HINT: call page.state first and find the field whose role is textbox and whose name mentions password.',
      );
    }
    const login = credentialFor(url);
    if (!login) return failed(`there is no saved login for ${hostOf(url)}`);

    // The address is only what the model says, and a page can talk a model into saying anything.
    const tab = await presentTab(tabOf(args).tabId);
    if (!tab.ok) return failed(tab.error);
    if (hostOf(tab.url) !== login.host) {
      return failed(
        `refused: the tab is on ${hostOf(tab.url) || 'no site'}, not on ${login.host}, so the saved login was not typed`,
      );
    }
    if (!isSecurePage(tab.url)) {
      return failed(
        `refused: ${hostOf(tab.url)} is open without https, where others can read what is typed. Nothing was typed. Open its https address.`,
      );
    }
    // The helper checks the site once more as it types: the tab may have moved on, and the field may be in another site's frame.
    const type = (ref: number, text: string, secret: boolean) =>
      browserCommand('page.type', { tabId: tab.tabId, ref, text, site: login.host, secret });

    const named = usernameRef > 0 ? await type(usernameRef, login.username, false) : null;
    if (named && !named.ok) return failed(`could not fill the username field — ${named.error ?? NO_REASON}`);
    const used = await useCredential(url, async (password) => (await type(passwordRef, password, true)).ok);
    if (!used.ok) return failed(used.why || 'the saved login could not be used');
    return {
      ok: true,
      text: `Filled in the saved login "${used.label}" (${used.username}), and sent nothing yet. The password was typed straight into the field and was never shown to you. Now submit the form and read what happens — if it asks for a code or a fingerprint, stop and tell the user.`,
    };
  },
};

export const signInTools = [check, fill];
