// Invitations to a workspace that are addressed to the user: each is shown on the page, and announced once.
import { platform } from '../../../../platform/current.ts';
import { asRecord, asStrings } from '../../../../shared/basics/records.ts';
import { bestEffort } from '../../../../shared/basics/attempt.ts';
import { MINUTE_MS, SECOND_MS, type Timer } from '../../../../shared/basics/time.ts';
import { readInvites, type WorkspaceInvite } from '../../../../shared/team/workspace.ts';
import { credentials } from '../../../core/account/credentials.ts';
import { usesLocalApi } from '../../../core/net/addresses.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { openDorvanePage, toMainWindow } from '../../../core/windows/main-window.ts';
import { wordedBy } from '../../../core/store/interface-words.ts';
import { orgCall } from './org-call.ts';

const FIRST_CHECK_MS = 30 * SECOND_MS;
const CHECK_EVERY_MS = 10 * MINUTE_MS;
const MAX_NOTIFIED = 100;

let pending: WorkspaceInvite[] = [];
let timers: Timer[] = [];

/** The ids of the last that were announced. */
const notified = new KeptState<string[]>('org-invites-shown.json', asStrings, { accepts: Array.isArray });
/** In this run, however many they were. */
const announced = new Set<string>();

export function pendingInvites(): WorkspaceInvite[] {
  return pending;
}

export function forgetInvites(): void {
  pending = [];
  toMainWindow('org:invites', pending);
}

const inWords = wordedBy({
  "You're invited to {org}": 'أنت مدعو إلى {org}',
  '{inviter} invited you to the {org} workspace on Dorvane. Open Dorvane to accept.':
    'دعاك {inviter} إلى مساحة عمل {org} على Dorvane. افتح Dorvane للقبول.',
  'You were invited to the {org} workspace on Dorvane. Open Dorvane to accept.':
    'دُعيت إلى مساحة عمل {org} على Dorvane. افتح Dorvane للقبول.',
});

function announce({ org, inviter }: WorkspaceInvite): void {
  const { notifications } = platform();
  if (!notifications.isSupported()) return;
  notifications.show({
    title: inWords("You're invited to {org}", { org }),
    body: inviter
      ? inWords('{inviter} invited you to the {org} workspace on Dorvane. Open Dorvane to accept.', {
          inviter,
          org,
        })
      : inWords('You were invited to the {org} workspace on Dorvane. Open Dorvane to accept.', { org }),
    onClick: () => openDorvanePage('/workspace'),
  });
}

export async function checkInvites(): Promise<void> {
  const token = credentials()?.token;
  const { ok, body } = await orgCall('/api/org/invites/mine', 'GET');
  // An answer for the last user is not shown to the next one.
  if (!ok || credentials()?.token !== token) return;
  pending = readInvites(asRecord(body).invites);
  toMainWindow('org:invites', pending);
  const known = notified.current;
  const fresh = pending.filter(({ id }) => !known.includes(id) && !announced.has(id));
  if (fresh.length === 0) return;
  notified.note((ids) => [...ids, ...fresh.map(({ id }) => id)].slice(-MAX_NOTIFIED));
  for (const invite of fresh) {
    announced.add(invite.id);
    bestEffort(() => announce(invite));
  }
}

/** Nobody can invite the user of a server that runs on their own computer. */
export function startOrg(): void {
  if (usesLocalApi()) return;
  const check = () => void checkInvites().catch(() => {});
  timers = [setTimeout(check, FIRST_CHECK_MS).unref(), setInterval(check, CHECK_EVERY_MS).unref()];
}

export function stopOrg(): void {
  for (const timer of timers) clearTimeout(timer);
  timers = [];
  pending = [];
  notified.forget();
  announced.clear();
}
