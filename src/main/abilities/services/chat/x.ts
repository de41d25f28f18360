// X, as the user: their recent posts, and new ones.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { SITES } from '../../../../shared/connections/sites.ts';
import type { CheckedResult, ToolResult } from '../../../agent/tools/tool.ts';
import { str } from '../../connections/services/arguments.ts';
import { clip, holds } from '../../connections/services/texts.ts';
import { minuteOf } from '../formats/times.ts';
import type { CallArguments } from '../frame/call-arguments.ts';
import { lines, proved, refused, unconfirmed } from '../frame/outcomes.ts';
import { serviceTool } from '../frame/service-tool.ts';
import type { Service } from '../frame/service.ts';

/** The service lists no fewer. */
const FEWEST = 5;
/** How much of a post is compared: a long one reads back cut. */
const COMPARED = 200;

async function mine(args: CallArguments, service: Service): Promise<ToolResult> {
  args.takes('limit');
  const limit = args.limit(10, 100);
  const me = asRecord(asRecord((await service.ask({ path: '/users/me' }, 'reading the account')).body).data);
  const query = { max_results: Math.max(FEWEST, limit), 'tweet.fields': 'created_at,public_metrics' };
  const { body } = await service.ask({ path: `/users/${str(me.id)}/tweets`, query }, 'reading posts');
  const posts = asList(asRecord(body).data)
    .slice(0, limit)
    .map((item) => {
      const { created_at: at, text, public_metrics: metrics, id } = asRecord(item);
      const { like_count: likes, retweet_count: reposts, reply_count: replies } = asRecord(metrics);
      return `- ${minuteOf(at)} "${clip(str(text), 200)}" — ${str(likes)} likes, ${str(reposts)} reposts, ${str(replies)} replies — id ${str(id)}`;
    });
  return { ok: true, text: lines(`@${str(me.username)}'s recent posts:`, posts, 'No posts.') };
}

function answeredPost(args: CallArguments): string {
  const [id = ''] = str(args.values.replyTo)
    .trim()
    .replace(/^.*\/status\//, '')
    .split(/[?/]/);
  return id === '' || /^\d{5,30}$/.test(id) ? id : refused('"replyTo" must be a post id or link');
}

async function post(args: CallArguments, service: Service): Promise<CheckedResult> {
  args.takes('text', 'replyTo');
  const text = args.requiredText('text', 25_000);
  const replyTo = answeredPost(args);
  const body = { text, ...(replyTo && { reply: { in_reply_to_tweet_id: replyTo } }) };
  const made = await service.ask({ method: 'POST', path: '/tweets', body }, 'posting');
  const id = str(asRecord(asRecord(made.body).data).id);
  const found = id ? await service.peek({ path: `/tweets/${id}` }) : null;
  const shown = str(asRecord(asRecord(found?.body).data).text);
  if (!found?.ok || !holds(shown, text.slice(0, COMPARED)))
    return unconfirmed(
      `Posted on X (id ${id})`,
      'reading the post back did not show the same text',
      'x.posts mine',
    );
  const link = `https://${SITES.x}/i/web/status/${id}`;
  return proved(`Posted on X as the user, read back — ${link}`, {
    claim: 'the post is on X, read back by id',
    detail: link,
    sent: true,
  });
}

export const xTool = serviceTool({
  name: 'x.posts',
  service: 'x',
  args: '{ "action": "post" | "mine", "text"?: "…", "replyTo"?: "post id or link", "limit"?: 10 }',
  sends: { app: { id: 'x', name: 'X' }, actions: ['post'], textKey: 'text', toKeys: [] },
  reads: ['mine'],
  actions: { post, mine },
});
