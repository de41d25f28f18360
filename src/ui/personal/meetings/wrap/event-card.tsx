// What a meeting is linked to: its calendar event, the user's notes, and how it was captured.
import { eventWhen } from '../../../../shared/meetings/display.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { ExternalLink } from '../../../kit/controls/button.tsx';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { Words } from '../../../kit/language/words.tsx';
import { Card } from '../../../kit/layout/card.tsx';
import { Eyebrow, Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { joined } from '../dates.ts';
import { provenanceNotes } from './provenance.ts';

function EventFacts({ google }: { google: NonNullable<Wrap['google']> }) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const { title, invitees, link } = google;
  const accepted = invitees.filter(({ response }) => response === 'accepted').length;
  const counts = t('{count} invited, {accepted} accepted', { count: invitees.length, accepted });
  const listed = invitees.map(({ email, response }) => (response ? `${email} (${response})` : email));
  return (
    <div>
      <Eyebrow>{t('Calendar event')}</Eyebrow>
      <Row>
        <Words as="strong" text={title} />
        <Muted title={listed.join('\n')}>
          {joined(
            eventWhen(google, code === 'en' ? 'en-GB' : localeFor(code)),
            invitees.length > 0 && counts,
          )}
        </Muted>
        {link && <ExternalLink href={link}>{t('Open in Google Calendar')}</ExternalLink>}
      </Row>
    </div>
  );
}

export function CalendarEventCard({ wrap }: { wrap: Wrap }) {
  const t = useTranslate();
  const { meetingId, thoughts = '', google } = wrap;
  const { data: note } = useBridgeData(() => dorvane.notes.meetingNotes(meetingId), {
    key: `${meetingId} ${thoughts}`,
  });
  const hasNotes = Boolean(note?.text.trim());
  const notes = provenanceNotes(wrap, t);
  if (!google && !hasNotes && notes.length === 0) return null;
  return (
    <Card variant="soft">
      <Stack>
        {google && <EventFacts google={google} />}
        {hasNotes && (
          <div>
            <Eyebrow>{t('Your notes')}</Eyebrow>
            <Row>
              <Muted>{t("Kept as this meeting's note in Notes, with its follow-ups.")}</Muted>
              <a href="#/notes">{t('Open in Notes')}</a>
            </Row>
          </div>
        )}
        {notes.map((line) => (
          <Muted key={line}>{line}</Muted>
        ))}
      </Stack>
    </Card>
  );
}
