// The workspace's routes that a page may use.
import { relayTo } from './relay.ts';

export const orgCall = relayTo(
  {
    '/api/org/team': ['GET'],
    '/api/org/audit': ['GET'],
    '/api/org/invites/mine': ['GET'],
    '/api/org/invite/send': ['POST'],
    '/api/org/invite/revoke': ['POST'],
    '/api/org/invite/accept': ['POST'],
    '/api/org/member': ['POST'],
    '/api/org/team/create': ['POST'],
    '/api/org/memory': ['GET', 'POST'],
    '/api/org/memory/search': ['POST'],
    '/api/org/memory/delete': ['POST'],
    '/api/org/memory/update': ['POST'],
    '/api/org/memory/rules': ['GET', 'POST'],
    '/api/agents': ['GET', 'POST'],
    '/api/agents/delete': ['POST'],
    '/api/jobs': ['GET', 'POST'],
    '/api/jobs/stop': ['POST'],
    '/api/jobs/message': ['POST'],
    '/api/pair/start': ['POST'],
    '/api/pair/status': ['GET'],
    '/api/pair/approve': ['POST'],
    '/api/pair/sessions': ['GET'],
    '/api/pair/revoke': ['POST'],
  },
  {
    notInList: 'That is not a workspace action.',
    failed: 'That did not work. Try again.',
    unreachable: 'Dorvane could not reach its server. Check the connection and try again.',
  },
);
