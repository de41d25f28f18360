// Everything that a session captured, each item with a tick. Only what stays ticked is sent.
import { Fragment, useState } from 'react';
import type { LearnActivity, LearnEvidence } from '../../../../shared/agent/skills/learn-evidence.ts';
import {
  EVIDENCE_LISTS,
  type EvidenceExclusions,
  type EvidenceList,
} from '../../../../shared/agent/skills/learn-session.ts';
import { timeOfDay } from '../../../../shared/language/local-times.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useIsLocal } from '../../../kit/data/use-local-set-up.ts';
import { useTranslate, useUiLanguage } from '../../../kit/language/language-provider.tsx';
import { phrase, type Translate } from '../../../kit/language/phrase.ts';
import { Words } from '../../../kit/language/words.tsx';
import { LoadingState } from '../../../kit/status/states.tsx';
import { ReviewFrame } from './review-frame.tsx';
import styles from './learn.module.css';
import { elapsedClock } from './use-learn-state.ts';

const TO_SERVICE = phrase(
  "Uncheck anything you do not want sent. Only checked items go to Dorvane's AI service to draft procedures. Selected screenshots may contain visible chat or document content. Dorvane does not retain the raw session after processing.",
);
const TO_OWN_MODEL = phrase(
  'Uncheck anything you do not want sent. Only checked items go to your language model, which drafts the procedures. Selected screenshots may contain visible chat or document content.',
);

interface Item {
  list: EvidenceList;
  position: number;
  at: number;
  /** Each in a language and a direction of its own. */
  parts: string[];
  picture?: string;
}

const LABELS: Record<EvidenceList, string> = {
  timeline: phrase('App and window'),
  narration: phrase('Your narration'),
  activity: phrase('Pointer action'),
  screenshots: phrase('Active window screenshot'),
};
const KINDS = { click: phrase('click'), move: phrase('move'), scroll: phrase('scroll') };
const BUTTONS = {
  1: phrase('left click'),
  2: phrase('right click'),
  3: phrase('middle click'),
};

function describeActivity({ kind, button, target, app, title, x, y }: LearnActivity, t: Translate): string[] {
  const pressed = button ? [t(BUTTONS[button])] : [];
  // The control's name is sent too, and can be a person's or a file's.
  const named = target?.name ? [t('“{words}”', { words: target.name })] : [];
  return [t(KINDS[kind]), ...pressed, ...named, app, title, `${x}, ${y}/1000`];
}

/** Earliest first. Of those at one time, a window comes before what was said in it. */
function itemsOf({ timeline, narration, activity, screenshots }: LearnEvidence, t: Translate): Item[] {
  const found = {
    timeline: timeline.map(({ at, app, title, ms }) => ({
      at,
      parts: [app, title, elapsedClock(ms)],
    })),
    narration: narration.map(({ at, text }) => ({ at, parts: [text] })),
    activity: activity.map((event) => ({ at: event.at, parts: describeActivity(event, t) })),
    screenshots: screenshots.map(({ at, app, title, dataUrl }) => ({
      at,
      parts: [app, title],
      picture: dataUrl,
    })),
  };
  return EVIDENCE_LISTS.flatMap((list) =>
    found[list].map((item, position) => ({ ...item, list, position })),
  ).toSorted((first, second) => first.at - second.at);
}

const keyOf = ({ list, position }: Item) => `${list} ${position}`;

function exclusionsOf(items: readonly Item[], removed: ReadonlySet<string>): EvidenceExclusions {
  const positionsIn = (list: EvidenceList) =>
    items.filter((item) => item.list === list && removed.has(keyOf(item))).map(({ position }) => position);
  return {
    timeline: positionsIn('timeline'),
    narration: positionsIn('narration'),
    activity: positionsIn('activity'),
    screenshots: positionsIn('screenshots'),
  };
}

interface EvidenceReviewProps {
  session: LearnEvidence | null;
  message: string;
  busy: boolean;
  onSend: (removed: EvidenceExclusions) => void;
  onDelete: () => void;
}

export function EvidenceReview({ session, message, busy, onSend, onDelete }: EvidenceReviewProps) {
  const t = useTranslate();
  const { code } = useUiLanguage();
  const isLocal = useIsLocal();
  const [removed, setRemoved] = useState<ReadonlySet<string>>(new Set());
  const items = session ? itemsOf(session, t) : [];
  const clock = (at: number) => timeOfDay(at, code);

  const rowOf = (item: Item) => {
    const key = keyOf(item);
    const label = t(LABELS[item.list]);
    return (
      <label key={key} className={styles.item} data-removed={removed.has(key) || undefined}>
        <input
          type="checkbox"
          checked={!removed.has(key)}
          onChange={() => setRemoved(removed.symmetricDifference(new Set([key])))}
        />
        <span>
          <small>{`${clock(item.at)} · ${label}`}</small>
          <span>
            {item.parts.map((part, index) => (
              <Fragment key={index}>
                {index > 0 && ' · '}
                <Words text={part} />
              </Fragment>
            ))}
          </span>
          {item.picture && <img src={item.picture} alt={`${label}: ${item.parts.join(' · ')}`} />}
        </span>
      </label>
    );
  };

  return (
    <ReviewFrame
      title={t('Review your learning session')}
      lede={t(isLocal ? TO_OWN_MODEL : TO_SERVICE)}
      message={message}
      footer={
        <>
          <Button variant="danger" disabled={busy} onClick={onDelete}>
            {t('Delete session')}
          </Button>
          <Button
            variant="primary"
            disabled={busy || removed.size >= items.length}
            onClick={() => onSend(exclusionsOf(items, removed))}
          >
            {t(busy ? 'Preparing skill drafts…' : 'Send selected')}
          </Button>
        </>
      }
    >
      {!session && <LoadingState />}
      {session && items.length === 0 && <p>{t('There is no captured evidence to review.')}</p>}
      {items.map(rowOf)}
    </ReviewFrame>
  );
}
