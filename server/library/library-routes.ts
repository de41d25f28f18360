// The term libraries and the route table. A caller names the version that it has, and gets 304 while that is current.
import { json, refuse, type ApiRequest, type Reply, type Route } from '../http/route.ts';
import { LIBRARIES } from './libraries.ts';

const NOT_MODIFIED: Reply = { status: 304 };

function answerLibrary({ url }: ApiRequest): Reply {
  const library = LIBRARIES.get(url.searchParams.get('lang') ?? 'en');
  if (!library) return refuse(404, 'There is no term library for that language.');
  return Number(url.searchParams.get('have')) === library.version ? NOT_MODIFIED : json(library);
}

export const LIBRARY_ROUTES: readonly Route[] = [
  { method: 'GET', path: '/api/library/terms', access: 'agreed', answer: answerLibrary },
  // The provider settings choose the models here, so whatever table the program holds stands, DORVANE_ROUTES included.
  { method: 'GET', path: '/api/config/routes', access: 'agreed', answer: () => NOT_MODIFIED },
];
