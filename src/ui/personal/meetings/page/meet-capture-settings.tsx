// What Dorvane reads of Google Meet and Google Calendar, and recording a call as soon as the user joins it.
import { localeFor } from '../../../../shared/language/local-times.ts';
import { useState } from 'react';
import { Button } from '../../../kit/controls/button.tsx';
import { useWhatWorks } from '../../../kit/data/what-works.tsx';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { SettingsRow, ToggleRow } from '../../../kit/settings/settings-rows.tsx';
import { Notice } from '../../../kit/status/states.tsx';
import { useMeetFusionStatus } from '../use-meet-fusion-status.ts';
import type { MeetSettingsProps } from './meeting-settings.tsx';

const HELPER_LINES = {
  checking: phrase('Checking the browser helper…'),
  there: phrase('The Dorvane helper in your browser is connected.'),
  missing: phrase(
    "The Dorvane helper isn't connected in your browser, so Dorvane can't tell when you join a call there or who is speaking.",
  ),
};
const CALENDAR_LINES = {
  checking: phrase('Checking Google Calendar…'),
  there: phrase('Google Calendar is connected.'),
  missing: phrase("Google Calendar isn't connected, so meetings can't be linked to their calendar events."),
};

interface StatusLineProps {
  lines: Record<'checking' | 'there' | 'missing', string>;
  isThere: boolean | undefined;
  /** What helps where it is missing. */
  wayOn?: string | false;
}

function StatusLine({ lines, isThere, wayOn }: StatusLineProps) {
  const t = useTranslate();
  if (isThere === undefined) return <Muted role="status">{t(lines.checking)}</Muted>;
  if (isThere) return <Notice tone="success">{t(lines.there)}</Notice>;
  return (
    <Notice tone="neutral">
      {t(lines.missing)} {wayOn && t(wayOn)}
    </Notice>
  );
}

export function MeetCaptureSettings({ meet, update }: MeetSettingsProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const status = useMeetFusionStatus();
  const { hasGoogle } = useWhatWorks();
  const [asking, setAsking] = useState(false);
  const { joinAuto, joinConsentAt, linkCalendar } = meet;
  const joins = joinAuto && Boolean(joinConsentAt);
  const agreedOn = joinConsentAt ? new Date(joinConsentAt).toLocaleDateString(localeFor(code)) : '';

  function switchJoining(on: boolean): void {
    if (on && !joinConsentAt) return setAsking(true);
    setAsking(false);
    update({ joinAuto: on });
  }
  function agree(): void {
    setAsking(false);
    update({ joinAuto: true, joinConsentAt: new Date().toISOString() });
  }

  return (
    <>
      <SettingsRow
        title="Google Meet and Google Calendar"
        description="Dorvane reads the Meet tab through its browser helper: whether you're in the call, and the names on Meet's captions. It never clicks, types or turns anything on in the call."
      >
        <StatusLine lines={HELPER_LINES} isThere={status?.helper} />
        <StatusLine
          lines={CALENDAR_LINES}
          isThere={status?.calendar}
          wayOn={hasGoogle && phrase('Connect it in Integrations.')}
        />
      </SettingsRow>
      <ToggleRow
        title="Record when I join a Google Meet, and stop when I leave"
        description={
          <>
            {t(
              "Starts once you're in the call, not in the waiting room. The bar says it started on its own.",
            )}
            {joins && ` ${t('You agreed to tell the people in your calls on {date}.', { date: agreedOn })}`}
            {joins && status?.helper === false && (
              <Notice tone="warning">
                {t("It can't work right now: the Dorvane helper in your browser isn't connected.")}
              </Notice>
            )}
          </>
        }
        enabled={joins}
        onChange={switchJoining}
      />
      <ToggleRow
        title="Link each meeting to its Google Calendar event"
        description="Adds the event's title, time and invitees to the meeting, read once from your calendar when it starts."
        enabled={linkCalendar}
        onChange={(links) => update({ linkCalendar: links })}
      />
      <SettingsRow
        title={
          <Muted>
            {t(
              'For who said what, turn on captions in Meet (the CC button). Dorvane reads the names on them; it never turns them on for you.',
            )}
          </Muted>
        }
      />
      <Modal
        open={asking}
        onClose={() => setAsking(false)}
        title={t('Before you turn this on')}
        footer={
          <>
            <Button onClick={() => setAsking(false)}>{t('Not now')}</Button>
            <Button variant="primary" onClick={agree}>
              {t("I'll tell them. Turn it on")}
            </Button>
          </>
        }
      >
        <p>
          {t(
            "Dorvane will record every Google Meet you join in your browser, until you leave it. Recording people needs their agreement, and in some places the law requires it. You're responsible for telling everyone in the call. “Tell the room” below can post a line in the chat for you.",
          )}
        </p>
      </Modal>
    </>
  );
}
