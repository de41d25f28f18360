// How a meeting came to be recorded, linked and named, in sentences for the user.
import type { CalendarState, Wrap } from '../../../../shared/meetings/wrap.ts';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';

const CALENDAR_LINES: Partial<Record<CalendarState, string>> = {
  'not-connected': phrase("Not linked to a calendar event: Google Calendar isn't connected."),
  'no-event': phrase('No event on your calendar matched this meeting.'),
  unreadable: phrase("Your calendar couldn't be read when this meeting started, so it isn't linked."),
};

function captionNote({ platform, sources }: Wrap, t: Translate): string {
  if (platform !== 'google_meet' || !sources) return '';
  const { helper, captionLines, namedFromCaptions, addedFromCaptions } = sources;
  if (helper === 'not-connected')
    return t("The browser helper wasn't connected, so speaker names come from the audio alone.");
  if (helper === 'outdated')
    return t(
      "The browser helper is older than this app, so Meet's captions weren't read. Reload it in {address}.",
      { address: 'chrome://extensions' },
    );
  if (captionLines === 0)
    return helper === 'connected'
      ? t("Meet's captions were off, so speaker names come from the audio and the participant list.")
      : '';
  const named = t("Speaker names checked against Meet's captions: {count} lines named from them.", {
    count: namedFromCaptions,
  });
  if (addedFromCaptions === 0) return named;
  const added = t("{count} lines only Meet's captions had were added, marked “from Meet”.", {
    count: addedFromCaptions,
  });
  return `${named} ${added}`;
}

export function provenanceNotes(wrap: Wrap, t: Translate): string[] {
  const { sources } = wrap;
  if (!sources) return [];
  const calendar = CALENDAR_LINES[sources.calendar];
  return [
    sources.startedBy === 'join' ? t('Started when you joined the call.') : '',
    sources.endedWithCall ? t('Stopped when you left the call.') : '',
    calendar ? t(calendar) : '',
    captionNote(wrap, t),
  ].filter(Boolean);
}
