// Signs the account in on a phone, or in the browser of another computer: a code to scan, and a yes to who scanned it.
import { Smartphone } from 'lucide-react';
import { useState } from 'react';
import { asList, asNumber, asRecord, asString } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { QrCode } from '../../../kit/controls/qr-code.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useEvery, useNow } from '../../../kit/data/use-timers.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { DID_NOT_WORK } from '../../../kit/data/use-action.ts';
import { phrase } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { List, ListItem } from '../../../kit/layout/card.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { Notice } from '../../../kit/status/states.tsx';

const FOLLOW_EVERY_MS = 2 * SECOND_MS;

interface SignInCode {
  url: string;
  expiresAt: number;
  /** "none", "waiting", "claimed", "approved", "redeemed", "expired" or "refused". */
  state: string;
  /** Of the device that scanned it. */
  label: string;
}

/** The states in which the code is of no more use. */
const ENDINGS: Record<string, string> = {
  redeemed: phrase('Signed in. You can close this.'),
  refused: phrase('Refused. Nothing was signed in.'),
  expired: phrase('That code expired. Make a new one.'),
};

/** The status of a server that no other device can reach. */
const NEEDS_HOSTED_SERVICE = 501;

async function signedInDevices() {
  const { ok, status, message, body } = await dorvane.org.call('/api/pair/sessions', 'GET');
  const sessions = ok ? asList(asRecord(body).sessions).map(asRecord) : [];
  return {
    devices: sessions.map(({ id, label }) => ({ id: asString(id), label: asString(label) })),
    refusal: status === NEEDS_HOSTED_SERVICE ? message : undefined,
  };
}

export function PhoneSignInPanel() {
  const t = useTranslate();
  const { data, reload } = useBridgeData(signedInDevices);
  const [code, setCode] = useState<SignInCode>();
  const [error, setError] = useState<string>();
  const ending = code && ENDINGS[code.state];

  async function makeCode(): Promise<void> {
    setError(undefined);
    const { ok, body, message } = await dorvane.org.call('/api/pair/start', 'POST', {});
    const { url, expiresAt } = asRecord(body);
    if (!ok) return setError(message || DID_NOT_WORK);
    setCode({ url: asString(url), expiresAt: asNumber(expiresAt), state: 'waiting', label: '' });
  }

  async function follow(): Promise<void> {
    const asked = code;
    const { ok, body } = await dorvane.org.call('/api/pair/status', 'GET');
    if (!ok) return;
    const { state, label } = asRecord(body);
    // The user may have decided meanwhile, or made another code: this answer is then out of date.
    setCode((now) =>
      now && now === asked ? { ...now, state: asString(state), label: asString(label) } : now,
    );
    if (state === 'redeemed') reload();
  }

  async function decide(approve: boolean): Promise<void> {
    const { ok, message } = await dorvane.org.call('/api/pair/approve', 'POST', { approve });
    if (ok) return setCode((now) => now && { ...now, state: approve ? 'approved' : 'refused' });
    setError(message || DID_NOT_WORK);
    if (!approve) setCode(undefined);
  }

  async function signOut(id: string): Promise<void> {
    await dorvane.org.call('/api/pair/revoke', 'POST', { id });
    reload();
  }

  useEvery(FOLLOW_EVERY_MS, () => void follow(), code !== undefined && !ending);

  return (
    <Stack gap={4}>
      <Muted>
        {t(
          "Use Dorvane from your phone, or from another computer's browser: see your chats and the agent's progress, and start tasks on this computer.",
        )}
      </Muted>
      {data?.refusal ? (
        <Notice>{t(data.refusal)}</Notice>
      ) : code?.state === 'claimed' ? (
        <Claimed label={code.label} onDecide={(approve) => void decide(approve)} />
      ) : code && !ending ? (
        <ShownCode code={code} />
      ) : (
        <Stack align="start">
          {ending && <p role="status">{t(ending)}</p>}
          <Button icon={Smartphone} onClick={() => void makeCode()}>
            {t('Show a sign-in code')}
          </Button>
        </Stack>
      )}
      {error && <Notice tone="danger">{t(error)}</Notice>}
      {data && data.devices.length > 0 && (
        <Stack>
          <strong>{t('Signed in on')}</strong>
          <List>
            {data.devices.map(({ id, label }) => (
              <ListItem
                key={id}
                title={<Words text={label} />}
                actions={
                  <Button size="sm" onClick={() => void signOut(id)}>
                    {t('Sign out')}
                  </Button>
                }
              />
            ))}
          </List>
        </Stack>
      )}
      <Muted>{t('A phone app is coming soon.')}</Muted>
    </Stack>
  );
}

function Claimed({ label, onDecide }: { label: string; onDecide: (approve: boolean) => void }) {
  const t = useTranslate();
  return (
    <Stack>
      <strong>{t('{device} wants to sign in to your account.', { device: label || t('A browser') })}</strong>
      <p>{t('Approve only if it is you, holding that device now.')}</p>
      <Row>
        <Button variant="primary" onClick={() => onDecide(true)}>
          {t('Approve')}
        </Button>
        <Button onClick={() => onDecide(false)}>{t('Refuse')}</Button>
      </Row>
    </Stack>
  );
}

function ShownCode({ code: { url, expiresAt, state } }: { code: SignInCode }) {
  const t = useTranslate();
  const now = useNow(SECOND_MS);
  const seconds = Math.max(0, Math.round((expiresAt - now) / SECOND_MS));
  return (
    <Row gap={4}>
      <QrCode text={url} size={180} label={t('Sign-in code')} />
      {state === 'approved' ? (
        <p role="status">{t('Approved. Finishing on your phone…')}</p>
      ) : (
        <div>
          <p>{t("Scan this with your phone's camera.")}</p>
          <Muted>{t('The code works once, for {seconds} more seconds.', { seconds })}</Muted>
        </div>
      )}
    </Row>
  );
}
