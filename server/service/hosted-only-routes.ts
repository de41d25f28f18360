// The routes that need other people, other devices or a company's grants.
import { hostedOnly, refuse, type Route } from '../http/route.ts';

export const HOSTED_ONLY_ROUTES: readonly Route[] = [
  // The program reads this status as "no workspace", and shows no error for it.
  {
    method: 'GET',
    path: '/api/org',
    access: 'signed-in',
    answer: () => refuse(503, 'There is no workspace.'),
  },
  hostedOnly('/api/org/*', 'A team workspace'),
  hostedOnly('/api/chat/rooms*', 'Team chat'),
  hostedOnly('/api/pair/*', 'Pairing a device'),
  hostedOnly('/api/devices/consent', 'Taking jobs from another device'),
  hostedOnly('/api/away/*', 'Answering while you are away'),
];
