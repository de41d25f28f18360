// Sends a follow-up as the user, or hands it to their browser. Only the press of its button gets here.
import type { ActionRisk, FollowUp } from '../../../../shared/meetings/wrap.ts';
import { canSendFollowUpDirectly } from '../../../../shared/meetings/follow-ups.ts';
import { asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { githubFetch } from '../../../abilities/connections/github/github-fetch.ts';
import { shapeGithub } from '../../../abilities/services/formats/github.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { platform } from '../../../../platform/current.ts';
import { type ActionResult, refused } from '../actions/result.ts';
import { sendGmail, sendSlackDm } from '../actions/service-sends.ts';
import { firstPartyChannels } from '../actions/task-actions.ts';

export interface FollowUpResult extends ActionResult {
  status: FollowUp['status'];
}

function addressesOf({ recipients }: FollowUp): string[] {
  return recipients.flatMap(({ address }) => address ?? []);
}

async function openInGmail(followUp: FollowUp): Promise<string> {
  const { subject, body, recipients } = followUp;
  const to = addressesOf(followUp).join(',');
  const query = new URLSearchParams({ view: 'cm', fs: '1', su: subject, body, ...(to && { to }) });
  await platform().shell.openExternal(`${outsideAddress('gmailSite')}/mail/?${query.toString()}`);
  const missing = recipients.filter(({ address }) => !address).map(({ name }) => name);
  return missing.length > 0
    ? `Opened in Gmail — add ${missing.join(', ')}, read it, and send from there.`
    : 'Opened in Gmail. It sends when you press Send there.';
}

async function openInSlack({ body, recipients: [first] }: FollowUp): Promise<string> {
  await platform().clipboard.writeText(body);
  await platform().shell.openExternal(`${outsideAddress('slackSite')}/client`);
  const target = first?.address ? `@${first.address.replace(/^@/, '')}` : first?.name || 'them';
  return `Copied. Slack is open — paste it to ${target}.`;
}

async function openIssue({ subject, body }: FollowUp, repository: string): Promise<ActionResult> {
  const name = repository.trim();
  if (!name) return refused('Which repository? Type owner/name on the draft first.');
  const issue = shapeGithub('github.issues', { action: 'create', repo: name, title: subject, body });
  if (!issue.ok) return refused(issue.refused);
  const { ok, message, body: answer } = await githubFetch(issue.request);
  if (!ok) return refused(message ? `GitHub said: ${message}` : 'GitHub did not take it.');
  const { html_url: link, number } = asRecord(answer);
  const ref = asString(link) || (asNumber(number) > 0 ? `#${asNumber(number)}` : null);
  return { ok: true, message: `Issue opened in ${name}.`, ref };
}

/** Null when it has to go through the user's browser. */
async function sendAsUser(followUp: FollowUp): Promise<ActionResult | null> {
  if (!canSendFollowUpDirectly(followUp, firstPartyChannels())) return null;
  const { channel, subject, body } = followUp;
  const addresses = addressesOf(followUp);
  return channel === 'gmail' ? sendGmail(addresses, subject, body) : sendSlackDm(addresses[0] ?? '', body);
}

export async function performFollowUp(
  followUp: FollowUp,
  confirmed: boolean,
  repository: string | null,
): Promise<FollowUpResult> {
  const { channel, status } = followUp;
  const unchanged = (result: ActionResult) => ({ ...result, status });
  const risk: ActionRisk = followUp.risk;
  if (!confirmed || risk !== 'external')
    return unchanged(
      refused('This goes to somebody outside Dorvane, so it only goes when you press its button.'),
    );
  if (status === 'sent') return unchanged(refused('That one has already gone.'));
  if (status === 'dismissed') return unchanged(refused('That draft was dismissed.'));

  const result =
    channel === 'github'
      ? await openIssue(followUp, repository ?? followUp.repo ?? '')
      : await sendAsUser(followUp);
  if (result) return result.ok ? { ...result, status: 'sent' } : unchanged(result);
  const message = await (channel === 'gmail' ? openInGmail(followUp) : openInSlack(followUp));
  return { ok: true, message, ref: null, status: 'opened' };
}
