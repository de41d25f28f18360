// The one way in which a chat call leaves for a model route, so that what holds for every call is settled here.
import { forRoute } from './server-prompts.ts';

export interface RouteCall {
  route: { url: string; key: string };
  /** As JSON. */
  body: string;
  headers?: Record<string, string>;
  signal?: AbortSignal;
}

export function postCall({ route, body, headers, signal }: RouteCall): Promise<Response> {
  return fetch(route.url, {
    method: 'POST',
    headers: { Authorization: `Bearer ${route.key}`, 'Content-Type': 'application/json', ...headers },
    body: forRoute(body),
    signal,
  });
}
