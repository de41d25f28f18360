// The status lines and badges that the meeting views share.
import { Badge } from '../controls/chips.tsx';
import { useTranslate } from './language-provider.tsx';
import { phrase, type Translate } from './phrase.ts';

const CAPTION_LINES = new Map<unknown, string>([
  ['reading', phrase("Speaker names from Meet's captions.")],
  ['off', phrase('Turn on captions in Meet (CC) so Dorvane knows who said what.')],
  [
    'no-helper',
    phrase("The Dorvane helper in your browser isn't connected, so speaker names come from the audio alone."),
  ],
]);

const SOURCE_BADGES = new Map<unknown, { label: string; className: string }>([
  ['mic', { label: phrase('Your mic'), className: 'is-mic' }],
  ['memory', { label: phrase('From memory'), className: 'is-memory' }],
  ['guess', { label: phrase('Guess'), className: 'is-guess' }],
]);

export function meetStartReasonLine(reason: string | null | undefined, t: Translate): string {
  return reason === 'join' ? t('Started because you joined Google Meet. It stops when you leave.') : '';
}

export function captionStatusLine(state: string | null | undefined, t: Translate): string {
  const line = CAPTION_LINES.get(state);
  return line ? t(line) : '';
}

/** Says how a person on the roster came to be named. */
export function rosterSourceBadge(person: { source?: string }) {
  return SOURCE_BADGES.get(person.source) ?? { label: phrase("Who's this?"), className: 'is-new' };
}

export function MeetCaptionBadge() {
  const t = useTranslate();
  return (
    <Badge className="is-meet-caption" title={t("Dorvane didn't hear this line; it's from Meet's captions.")}>
      {t('from Meet')}
    </Badge>
  );
}
