// Services where the program says "me" or "mine", and this side knows who that is.
import { asList, asRecord, asString } from '../../../src/shared/basics/records.ts';
import { Refused } from '../../http/route.ts';
import { bearer, type Connector, tokenConnector } from '../connector.ts';

const OWN_SERVER = '/guilds/mine';

/** A bot, in the one server that it was added to. */
export const discordConnector: Connector = {
  ...tokenConnector('discord', 'discordApi', (token) => ({
    authorization: `Bot ${token}`,
    'user-agent': 'DiscordBot (https://discord.com, 1.0)',
  })),
  async prepare(request, _call, send) {
    if (!request.path.startsWith(`${OWN_SERVER}/`)) return request;
    const id = asString(asRecord(asList((await send({ path: '/users/@me/guilds' })).body)[0]).id);
    if (!/^\d+$/.test(id)) throw new Refused(502, 'Discord named no server that the bot was added to.');
    return { ...request, path: `/guilds/${id}${request.path.slice(OWN_SERVER.length)}` };
  },
};

/** LinkedIn wants a month's version of its API, and keeps each for a year. */
function apiVersion(now: Date): string {
  const month = new Date(Date.UTC(now.getUTCFullYear(), now.getUTCMonth() - 3));
  return month.toISOString().slice(0, 'YYYY-MM'.length).replace('-', '');
}

export const linkedinConnector: Connector = {
  ...tokenConnector('linkedin', 'linkedinApi', (token) => ({
    ...bearer(token),
    'linkedin-version': apiVersion(new Date()),
    'x-restli-protocol-version': '2.0.0',
  })),
  async prepare(request, _call, send) {
    const body = asRecord(request.body);
    if (body.author !== 'me') return request;
    const id = asString(asRecord((await send({ path: '/v2/userinfo' })).body).sub);
    if (!id) throw new Refused(502, 'LinkedIn did not say whose token this is.');
    return { ...request, body: { ...body, author: `urn:li:person:${id}` } };
  },
};
