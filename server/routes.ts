// Every route of the local product API, one group a line.
import { ACCOUNT_ROUTES } from './account/account-routes.ts';
import { SIGN_IN_ROUTES } from './account/sign-in-routes.ts';
import { AGENT_ROUTES } from './assistants/agent-routes.ts';
import { ASSISTANT_ROUTES } from './assistants/assistant-routes.ts';
import { HELPER_ROUTES } from './browser/helper-routes.ts';
import { CONNECT_ROUTES } from './connections/connect-routes.ts';
import { CALENDAR_ROUTES } from './connections/google/calendar-routes.ts';
import { CONSENT_ROUTES } from './connections/google/consent-routes.ts';
import { STATUS_ROUTES } from './connections/status-routes.ts';
import { TELEGRAM_ROUTES } from './connections/telegram/file-routes.ts';
import { GROW_ROUTES } from './grow/grow-routes.ts';
import type { Route } from './http/route.ts';
import { LIBRARY_ROUTES } from './library/library-routes.ts';
import { CHAT_ROUTES } from './models/chat-routes.ts';
import { SPEECH_ROUTES } from './models/speech-routes.ts';
import { HOSTED_ONLY_ROUTES } from './service/hosted-only-routes.ts';
import { STYLE_ROUTES } from './personal/style-routes.ts';
import { SERVICE_ROUTES } from './service/service-routes.ts';
import { SKILL_ROUTES } from './skills/skill-routes.ts';
import { TELEMETRY_ROUTES } from './telemetry/telemetry-routes.ts';

export const ROUTES: readonly Route[] = [
  // One per line.
  ...SIGN_IN_ROUTES,
  ...ACCOUNT_ROUTES,
  ...CHAT_ROUTES,
  ...SPEECH_ROUTES,
  ...LIBRARY_ROUTES,
  ...TELEMETRY_ROUTES,
  ...HELPER_ROUTES,
  ...GROW_ROUTES,
  ...CONNECT_ROUTES,
  ...CONSENT_ROUTES,
  ...STATUS_ROUTES,
  ...CALENDAR_ROUTES,
  ...TELEGRAM_ROUTES,
  ...SKILL_ROUTES,
  ...STYLE_ROUTES,
  ...ASSISTANT_ROUTES,
  ...AGENT_ROUTES,
  ...SERVICE_ROUTES,
  ...HOSTED_ONLY_ROUTES,
];
