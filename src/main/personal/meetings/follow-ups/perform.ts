// Sends a follow-up as the user, or hands it to their browser. Only the press of its button gets here.
import type { FollowUp } from '../../../../shared/meetings/wrap.ts';
import { canSendFollowUpDirectly } from '../../../../shared/meetings/follow-ups.ts';
import { asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { githubFetch } from '../../../abilities/connections/github/github-fetch.ts';
import { shapeGithub } from '../../../abilities/services/formats/github.ts';
import { outsideAddress } from '../../../core/net/addresses.ts';
import { platform } from '../../../../platform/current.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { type ActionResult, refused } from '../actions/result.ts';
import { notTaken, sendGmail, sendSlackDm } from '../actions/service-sends.ts';
import { firstPartyChannels } from '../actions/task-actions.ts';

export interface FollowUpResult extends ActionResult {
  status: FollowUp['status'];
}

function addressesOf({ recipients }: FollowUp): string[] {
  return recipients.flatMap(({ address }) => address ?? []);
}

async function openInGmail(followUp: FollowUp): Promise<Said> {
  const { subject, body, recipients } = followUp;
  const to = addressesOf(followUp).join(',');
  const query = new URLSearchParams({ view: 'cm', fs: '1', su: subject, body, ...(to && { to }) });
  await platform().shell.openExternal(`${outsideAddress('gmailSite')}/mail/?${query.toString()}`);
  const missing = recipients.filter(({ address }) => !address).map(({ name }) => name);
  return missing.length > 0
    ? said('Opened in Gmail — add {names}, read it, and send from there.', { names: missing.join(', ') })
    : said('Opened in Gmail. It sends when you press Send there.');
}

async function openInSlack({ body, recipients: [first] }: FollowUp): Promise<Said> {
  await platform().clipboard.writeText(body);
  await platform().shell.openExternal(`${outsideAddress('slackSite')}/client`);
  const name = first?.address ? `@${first.address.replace(/^@/, '')}` : first?.name;
  return name
    ? said('Copied. Slack is open — paste it to {name}.', { name })
    : said('Copied. Slack is open — paste it there.');
}

async function openIssue({ subject, body }: FollowUp, repository: string): Promise<ActionResult> {
  const name = repository.trim();
  if (!name) return refused(said('Which repository? Type owner/name on the draft first.'));
  const issue = shapeGithub('github.issues', { action: 'create', repo: name, title: subject, body });
  if (!issue.ok) return refused(issue.refused);
  const { ok, message, body: answer } = await githubFetch(issue.request);
  if (!ok) return notTaken('GitHub', message);
  const { html_url: link, number } = asRecord(answer);
  const ref = asString(link) || (asNumber(number) > 0 ? `#${asNumber(number)}` : null);
  return { ok: true, message: said('Issue opened in {name}.', { name }), ref };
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
  repository: string | null,
): Promise<FollowUpResult> {
  const { channel, status } = followUp;
  const unchanged = (result: ActionResult) => ({ ...result, status });
  if (status === 'sent') return unchanged(refused(said('That one has already gone.')));
  if (status === 'dismissed') return unchanged(refused(said('That draft was dismissed.')));

  const result =
    channel === 'github'
      ? await openIssue(followUp, repository ?? followUp.repo ?? '')
      : await sendAsUser(followUp);
  if (result) return result.ok ? { ...result, status: 'sent' } : unchanged(result);
  const message = await (channel === 'gmail' ? openInGmail(followUp) : openInSlack(followUp));
  return { ok: true, message, ref: null, status: 'opened' };
}
