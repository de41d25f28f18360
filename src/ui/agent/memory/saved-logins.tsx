// The site passwords that the agent may type for the user. A password goes in here and never comes back.
import { useState, type FormEvent } from 'react';
import { localDayKey } from '../../../shared/basics/time.ts';
import type { LoginView } from '../../../shared/credentials/records.ts';
import { said, type Said } from '../../../shared/language/said.ts';
import { dorvane } from '../../kit/bridge.ts';
import { Button } from '../../kit/controls/button.tsx';
import { TextField } from '../../kit/controls/fields.tsx';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';
import { usePlatformCapabilities } from '../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../kit/language/language-provider.tsx';
import { phrase } from '../../kit/language/phrase.ts';
import { Words } from '../../kit/language/words.tsx';
import { List, ListItem } from '../../kit/layout/card.tsx';
import { Muted } from '../../kit/layout/page.tsx';
import { Grid } from '../../kit/layout/stack.tsx';
import { SettingsSectionTitle } from '../../kit/settings/settings-rows.tsx';
import { Notice } from '../../kit/status/states.tsx';
import styles from './memory.module.css';

const EMPTY_LOGIN = { host: '', label: '', username: '', secret: '' };

const ON_WINDOWS = {
  limits: phrase(
    "It can't get past Windows Hello, a passkey, a phone code or a CAPTCHA — it stops and tells you which.",
  ),
  unsealed: phrase(
    'This machine cannot encrypt saved passwords right now, so nothing has been saved. Sign out of Windows and back in, then reopen Dorvane.',
  ),
};
const ELSEWHERE = {
  limits: phrase("It can't get past a passkey, a phone code or a CAPTCHA — it stops and tells you which."),
  unsealed: phrase(
    'This machine cannot encrypt saved passwords right now, so nothing has been saved. Unlock your keyring (GNOME Keyring or KWallet), then reopen Dorvane.',
  ),
};

function lastUse({ usedAt }: LoginView): Said {
  if (usedAt === undefined) return said('never used');
  return said('last used {date}', { date: localDayKey(new Date(usedAt)).split('-').toReversed().join('/') });
}

export function SavedLogins() {
  const t = useTranslate();
  const { os } = usePlatformCapabilities();
  const notes = os && os !== 'win32' ? ELSEWHERE : ON_WINDOWS;
  const logins = useBridgeData(() => dorvane.agent.logins.list());
  const sealed = useBridgeData(() => dorvane.agent.logins.sealed()).data ?? true;
  const forget = useAction(async (host: string) => logins.set(await dorvane.agent.logins.forget(host)));
  return (
    <>
      <SettingsSectionTitle title="SAVED LOGINS" />
      <div className={styles.block}>
        <div>
          <p>{t('Sites the agent may sign into as you. It types the password and never sees it.')}</p>
          <Muted>{t(notes.limits)}</Muted>
        </div>
        {!sealed && <Notice tone="warning">{t(notes.unsealed)}</Notice>}
        {logins.data && logins.data.length > 0 && (
          <List>
            {logins.data.map((login) => (
              <ListItem
                key={login.host}
                title={<Words text={login.label} />}
                description={`${login.host} · ${login.username} · ${t(lastUse(login))}`}
                actions={
                  <Button size="sm" disabled={forget.busy} onClick={() => forget.run(login.host)}>
                    {t('Remove')}
                  </Button>
                }
              />
            ))}
          </List>
        )}
        <NewLogin sealed={sealed} onSaved={logins.set} />
      </div>
    </>
  );
}

function NewLogin({ sealed, onSaved }: { sealed: boolean; onSaved: (logins: LoginView[]) => void }) {
  const t = useTranslate();
  const [login, setLogin] = useState(EMPTY_LOGIN);
  const change = (field: keyof typeof EMPTY_LOGIN) => (value: string) =>
    setLogin((before) => ({ ...before, [field]: value }));
  const save = useAction(async () => {
    const answer = await dorvane.agent.logins.save(login);
    onSaved(answer.logins);
    if (answer.ok) setLogin(EMPTY_LOGIN);
    return { ok: answer.ok, error: answer.error || phrase('That could not be saved.') };
  });
  const ready = sealed && login.host.trim() && login.username.trim() && login.secret;

  function submit(event: FormEvent) {
    event.preventDefault();
    if (ready && !save.busy) save.run();
  }

  const texts = {
    host: t('Website — https://example.com'),
    label: t('What you call it (optional)'),
    username: t('Email or username'),
    secret: t('Password'),
  };
  const field = (name: keyof typeof EMPTY_LOGIN) => ({
    label: texts[name],
    placeholder: texts[name],
    hideLabel: true,
    value: login[name],
    onChange: change(name),
  });
  return (
    <form className={styles.form} onSubmit={submit}>
      <Grid min={280}>
        <TextField {...field('host')} inputMode="url" autoComplete="off" spellCheck={false} />
        <TextField {...field('label')} autoComplete="off" />
        <TextField {...field('username')} autoComplete="off" spellCheck={false} />
        <TextField {...field('secret')} type="password" autoComplete="new-password" />
      </Grid>
      <div className={styles.submit}>
        <Button type="submit" disabled={!ready} busy={save.busy}>
          {t('Save login')}
        </Button>
        {save.error && (
          <p role="alert" className={styles.error}>
            {t(save.error)}
          </p>
        )}
      </div>
    </form>
  );
}
