// LinkedIn: a public post, as the user.
import { asRecord } from '../../../../shared/basics/records.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import type { CheckedResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { holds } from '../../connections/services/texts.ts';
import { linkedinEscape, linkedinUnescape } from '../formats/marked-up.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { proved, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

const CHECK = `${SITES.linkedin} in the browser`;

async function post(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('text');
  const text = args.requiredText('text', 3000);
  const body = {
    author: 'me',
    commentary: linkedinEscape(text),
    visibility: 'PUBLIC',
    distribution: { feedDistribution: 'MAIN_FEED', targetEntities: [], thirdPartyDistributionChannels: [] },
    lifecycleState: 'PUBLISHED',
    isReshareDisabledByAuthor: false,
  };
  const { headers } = await service.ask({ method: 'POST', path: '/rest/posts', body }, 'posting');
  const urn = str(headers['x-restli-id']) || str(headers['x-linkedin-id']);
  if (!/^urn:li:[a-z]+:\d+$/i.test(urn))
    return unconfirmed(
      'Posted on LinkedIn',
      'LinkedIn did not name the new post, so it could not be read back',
      CHECK,
    );
  const found = await service.peek({ path: `/rest/posts/${encodeURIComponent(urn)}` });
  const link = `https://www.${SITES.linkedin}/feed/update/${urn}/`;
  if (!found?.ok || !holds(linkedinUnescape(str(asRecord(found.body).commentary)), text))
    return unconfirmed(
      `Posted on LinkedIn — ${link}`,
      'reading the post back did not show the same text',
      CHECK,
    );
  return proved(`Posted on LinkedIn as the user, read back — ${link}`, {
    claim: 'the post is on LinkedIn, read back by its id',
    detail: link,
    sent: true,
  });
}

export const linkedinTool = serviceTool({
  name: 'linkedin.posts',
  service: 'linkedin',
  args: '{ "action": "post", "text": "…" }',
  sends: { app: { id: 'linkedin', name: 'LinkedIn' }, actions: ['post'], textKey: 'text', toKeys: [] },
  reads: [],
  actions: { post },
});
