// The address and the bearer key of the product API's three model routes.
import { credentials, hasAgreed } from '../account/credentials.ts';
import { apiOrigin } from '../net/addresses.ts';

export const SIGN_IN_FIRST = 'Sign in to Dorvane and agree to the data policy first.';

export type RouteName = 'asr' | 'cleanup' | 'agent';

export interface ModelRoute {
  url: string;
  /** Empty until the user has signed in and agreed to the data policy. The route may not be used then. */
  key: string;
}

export function bridgeUrl(route: RouteName): string {
  return `${apiOrigin()}/api/${route}`;
}

function modelRoute(route: RouteName): ModelRoute {
  return { url: bridgeUrl(route), key: hasAgreed() ? (credentials()?.token ?? '') : '' };
}

/** Speech to text: an OpenAI-compatible audio transcription call. */
export function groqTranscription(): ModelRoute {
  return modelRoute('asr');
}

/** Dictation clean-up and the other fast chat calls. */
export function groqChat(): ModelRoute {
  return modelRoute('cleanup');
}

/** The agent, its planner and every other chat call. */
export function deepseekChat(): ModelRoute {
  return modelRoute('agent');
}
