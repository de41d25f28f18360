// The transcript of a Wrap, with its speakers and what is marked in it.
import { Link2 } from 'lucide-react';
import { Fragment, memo, useDeferredValue, useEffect, useMemo, useRef, useState } from 'react';
import { sum } from '../../../../shared/basics/numbers.ts';
import { wordsDirection } from '../../../../shared/language/direction.ts';
import { clock, SOLID_CONFIDENCE } from '../../../../shared/meetings/display.ts';
import { selfIdOf } from '../../../../shared/meetings/own-words.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import type { Wrap, WrapHighlight } from '../../../../shared/meetings/wrap.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { MeetCaptionBadge } from '../../../kit/language/meeting-texts.tsx';
import { minutesHoursText } from '../../../kit/language/time-texts.ts';
import { Words } from '../../../kit/language/words.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { NameAvatar } from '../avatar.tsx';
import { joined } from '../dates.ts';
import { shownName } from '../shown-name.ts';
import { segmentAt } from './focus-request.ts';
import { segmentHighlights } from './highlights.ts';
import type { WrapSectionProps } from './section-props.ts';
import { RenameSpeakerField } from './speaker-field.tsx';
import styles from './transcript.module.css';

const CHIPS_SHOWN = 8;
/** More than fit on a screen. */
const FIRST_LINES = 60;
/** A line has a guessed height until it is drawn, so what lies around the one that is scrolled to moves it again. */
const SETTLING_FRAMES = 5;
const NO_MARKS: readonly WrapHighlight[] = [];

function PeopleChips({ wrap: { participants, rosterUnread } }: { wrap: Wrap }) {
  const t = useTranslate();
  const [all, setAll] = useState(false);
  if (participants.length === 0 || (participants.length === 1 && rosterUnread))
    return (
      <Muted>
        {t(
          "Dorvane couldn't read who was in this call, so the voices are unnamed. Nothing was invented to fill the gap.",
        )}
      </Muted>
    );
  const isLong = participants.length > CHIPS_SHOWN;
  return (
    <Row className={styles.people} data-all={all}>
      {(all ? participants : participants.slice(0, CHIPS_SHOWN)).map((person, at) => (
        <span key={person.personId ?? `${person.name} ${at}`} className={styles.chip}>
          <NameAvatar name={shownName(person.name, t)} />
          <Words text={shownName(person.name, t)} />
          {person.role && <small>{person.role}</small>}
        </span>
      ))}
      {isLong && (
        <Button size="sm" variant="ghost" onClick={() => setAll(!all)}>
          {all ? t('show fewer') : t('show all {count}', { count: participants.length })}
        </Button>
      )}
    </Row>
  );
}

function SegmentWithHighlights({ text, marks }: { text: string; marks: readonly WrapHighlight[] }) {
  const t = useTranslate();
  return segmentHighlights(text, marks).map(({ at, text: piece, mark }) => {
    if (!mark) return piece;
    if (mark.type !== 'memory')
      return (
        <mark key={at} data-kind={mark.type}>
          {piece}
        </mark>
      );
    return (
      <span key={at}>
        <mark data-kind="memory">{piece}</mark>
        <small className={styles.link}>
          <Link2 size={12} aria-hidden />
          <bdi>{mark.linkLabel ? t(mark.linkLabel) : t('From an earlier call')}</bdi>
        </small>
      </span>
    );
  });
}

interface SegmentRowProps extends Pick<WrapSectionProps, 'onWrap' | 'onFlash'> {
  segment: MeetSegment;
  marks: readonly WrapHighlight[];
  selfId: string;
  meetingId: string;
  focused: boolean;
}

const SegmentRow = memo(function SegmentRow(props: SegmentRowProps) {
  const { segment, marks, selfId, meetingId, focused, onWrap, onFlash } = props;
  const { id, start, speaker, personId, speakerConfidence: confidence, from, text } = segment;
  const t = useTranslate();
  return (
    <li data-segment={id} className={styles.segment} aria-current={focused || undefined}>
      <time dir="ltr">{clock(start)}</time>
      <div>
        <Row gap={2}>
          <RenameSpeakerField {...{ segment, meetingId, onWrap, onFlash }} />
          {personId === selfId && speaker.toLowerCase() !== 'you' && <small>{t('(You)')}</small>}
          {confidence > 0 && confidence < SOLID_CONFIDENCE && <small>{t('probably')}</small>}
          {from === 'meet-captions' && <MeetCaptionBadge />}
        </Row>
        <p dir={wordsDirection(text)}>
          <SegmentWithHighlights text={text} marks={marks} />
        </p>
      </div>
    </li>
  );
});

/** What the transcript skips between two lines, because the computer slept. */
function SleepRow({
  sleeps = [],
  after,
  before,
}: Pick<Wrap, 'sleeps'> & Record<'after' | 'before', MeetSegment>) {
  const t = useTranslate();
  const slept = sleeps.filter(({ from, to }) => after.start <= from && to <= before.end);
  if (slept.length === 0) return null;
  const time = minutesHoursText(sum(slept.map(({ from, to }) => to - from)), t);
  return (
    <li className={styles.sleep}>
      <Muted>{t('The computer slept here for {time}.', { time })}</Muted>
    </li>
  );
}

interface TranscriptProps extends WrapSectionProps {
  /** In milliseconds. Its line is scrolled to, and marked for as long as this is given. */
  moment: { atMs: number } | null;
}

export function Transcript({ wrap, moment, onWrap, onFlash }: TranscriptProps) {
  const t = useTranslate();
  const list = useRef<HTMLOListElement>(null);
  const { meetingId, segments, highlights, durationSec } = wrap;
  const marks = useMemo(() => Map.groupBy(highlights, ({ segmentId }) => segmentId), [highlights]);
  const selfId = selfIdOf(wrap);
  // The rest is drawn once these are on the screen.
  const lines = useDeferredValue(segments, moment ? segments : segments.slice(0, FIRST_LINES));
  const focused = moment && segmentAt(segments, moment.atMs)?.id;

  useEffect(() => {
    if (!moment || !focused) return;
    let frames = 0;
    let frame = requestAnimationFrame(function show() {
      list.current
        ?.querySelector(`[data-segment="${CSS.escape(focused)}"]`)
        ?.scrollIntoView({ block: 'center' });
      if (++frames < SETTLING_FRAMES) frame = requestAnimationFrame(show);
    });
    return () => cancelAnimationFrame(frame);
  }, [moment, focused]);

  const speakers = new Set(segments.map(({ speaker }) => speaker)).size;
  const count = speakers === 1 ? t('1 speaker') : t('{count} speakers', { count: speakers });
  return (
    <Stack gap={4}>
      <Muted>{joined(speakers > 0 && count, clock(durationSec * 1000))}</Muted>
      <PeopleChips wrap={wrap} />
      {segments.length === 0 ? (
        <Muted>
          {t(
            wrap.unheardMs
              ? 'What was said appears here once it is transcribed.'
              : 'Nothing was transcribed. If only your own voice was recorded, system audio was not available on this machine.',
          )}
        </Muted>
      ) : (
        <ol ref={list} className={styles.segments}>
          {lines.map((segment, at) => (
            <Fragment key={segment.id}>
              <SleepRow sleeps={wrap.sleeps} after={lines[at - 1] ?? segment} before={segment} />
              <SegmentRow
                segment={segment}
                marks={marks.get(segment.id) ?? NO_MARKS}
                focused={segment.id === focused}
                {...{ selfId, meetingId, onWrap, onFlash }}
              />
            </Fragment>
          ))}
        </ol>
      )}
    </Stack>
  );
}
