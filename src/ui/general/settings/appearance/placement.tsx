// Where the bar and the agent card sit.
import { useState } from 'react';
import type { DockSpot } from '../../../../shared/panels/bar.ts';
import { SETTING_RECORDS } from '../../../../shared/settings/records.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { SegmentedChoice } from '../../../kit/controls/choices.tsx';
import { useAction } from '../../../kit/data/use-action.ts';
import { useSignalAfter } from '../../../kit/data/use-timers.ts';
import { usePlatformCapabilities } from '../../../kit/data/use-platform-capabilities.ts';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { phrase } from '../../../kit/language/phrase.ts';
import { Row, Stack } from '../../../kit/layout/stack.tsx';
import { SettingsRow } from '../../../kit/settings/settings-rows.tsx';
import { Note, Percentage } from '../pane-parts.tsx';
import styles from './appearance.module.css';
import { ScaleSlider, StandardSizeButton } from './scale-slider.tsx';

type Placement = Settings['pillPlacement'];

interface Position {
  spot: DockSpot;
  label: string;
}

const MESSAGE_MS = 2200;

const barPositions: readonly Position[] = [
  { spot: 'top-left', label: phrase('Top left') },
  { spot: 'top-center', label: phrase('Top centre') },
  { spot: 'top-right', label: phrase('Top right') },
  { spot: 'middle-left', label: phrase('Middle left') },
  { spot: 'middle-center', label: phrase('Middle') },
  { spot: 'middle-right', label: phrase('Middle right') },
  { spot: 'bottom-left', label: phrase('Bottom left') },
  { spot: 'bottom-center', label: phrase('Bottom centre') },
  { spot: 'bottom-right', label: phrase('Bottom right') },
];

const BAR_EXPLANATION = phrase(
  'Pick the bar up and drop it anywhere on screen — it is draggable wherever it happens to be. The nine spots below are the ones that are impossible to hit by hand. The agent card has its own spot and its own nine, below.',
);
const CARD_EXPLANATION = phrase(
  'The card the agent reports in. It has its own spot and its own size. It opens at the top of the screen by default, and the dictation bar at the bottom.',
);

function placementLine(placement: Placement): string {
  if (placement === 'fixed') return phrase('The bar stays exactly where you put it.');
  return placement === 'follow-caret'
    ? phrase('The bar moves to whatever you are typing into, then returns.')
    : phrase('The bar appears next to the mouse pointer.');
}

/** Docks a window, and for a moment afterwards tells where it went. A failed dock tells nothing. */
function useDock(move: (spot: DockSpot) => Promise<unknown>) {
  const t = useTranslate();
  const [moved, setMoved] = useState<{ spot: string }>();
  useSignalAfter(moved, MESSAGE_MS, () => setMoved(undefined));
  const { run } = useAction(async ({ spot, label }: Position) => {
    await move(spot);
    setMoved({ spot: t(label).toLowerCase() });
  });
  return { dock: run, moved };
}

/** A small screen. It is never mirrored: its left is the display's left. */
function SpotGrid({
  label,
  mark,
  onPick,
}: {
  label: string;
  mark: 'bar' | 'card';
  onPick: (position: Position) => void;
}) {
  const t = useTranslate();
  return (
    <div role="group" className={styles.spots} aria-label={label} data-mark={mark} dir="ltr">
      {barPositions.map((position) => (
        <button
          key={position.spot}
          type="button"
          title={t(position.label)}
          aria-label={t(position.label)}
          data-spot={position.spot}
          onClick={() => onPick(position)}
        />
      ))}
    </div>
  );
}

export function BarPlacementChoice({
  placement,
  onPlacement,
}: {
  placement: Placement;
  onPlacement: (placement: Placement) => void;
}) {
  const t = useTranslate();
  const { options } = SETTING_RECORDS.pillPlacement;
  const { missing } = usePlatformCapabilities();
  // Where the writing goes is known only with the program in front.
  const possible = options.filter(({ value }) => value !== 'follow-caret' || !missing('focus-context'));
  const { dock, moved } = useDock((spot) => dorvane.pill.dock(spot).then(() => onPlacement('fixed')));
  return (
    <SettingsRow
      title="Position"
      description={
        <Explanation text={t(BAR_EXPLANATION)} message={moved && t('Moved to the {spot}.', moved)} />
      }
    >
      <Row gap={6}>
        <SpotGrid label={t('Bar position')} mark="bar" onPick={dock} />
        <Stack gap={2}>
          <strong>{t('While you are dictating')}</strong>
          <Note>{t(placementLine(placement))}</Note>
          <SegmentedChoice
            label={t('While you are dictating')}
            value={placement}
            options={possible}
            onChange={onPlacement}
          />
        </Stack>
      </Row>
    </SettingsRow>
  );
}

export function AgentCardPlacement({ scale, onScale }: { scale: number; onScale: (scale: number) => void }) {
  const t = useTranslate();
  const { dock, moved } = useDock((spot) => dorvane.notch.dock(spot));
  return (
    <SettingsRow
      title="Agent card"
      description={
        <Explanation text={t(CARD_EXPLANATION)} message={moved && t('Card moved to the {spot}.', moved)} />
      }
      control={<Percentage of={scale} />}
    >
      <ScaleSlider label={t(SETTING_RECORDS.agentScale.label)} value={scale} onChange={onScale} />
      <SpotGrid label={t('Agent card position')} mark="card" onPick={dock} />
      <StandardSizeButton value={scale} onChange={onScale} />
    </SettingsRow>
  );
}

/** The text keeps its room under the message, so that the grid does not move away from the pointer. */
function Explanation({ text, message }: { text: string; message: string | undefined }) {
  return (
    <div className={styles.explanation}>
      <span style={{ visibility: message ? 'hidden' : undefined }}>{text}</span>
      <span role="status">{message}</span>
    </div>
  );
}
