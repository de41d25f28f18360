// The page of the dictation bar's window: a transparent stage with the bar in its middle.
import { useRef } from 'react';
import { cleanPin } from '../../../shared/language/pin.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useLiveSettings } from '../../kit/data/use-settings.ts';
import { useWindowEvent } from '../../kit/data/use-window-event.ts';
import { barViewState } from './state/bar-view.ts';
import styles from './bar.module.css';
import { DictationBar } from './dictation-bar.tsx';
import { MeetingTakeover } from './meeting-takeover.tsx';
import { barSkinVars } from './skins.ts';
import { useBarDrag, useBarHover } from './use-bar-pointer.ts';
import { enabledDictationLanguages, useBarAppearance } from './use-bar-settings.ts';
import { useDictationRecorder } from './state/use-dictation-recorder.ts';

export function PillWindow() {
  const { settings } = useLiveSettings();
  const recorder = useDictationRecorder(settings);
  const { scale, theme } = useBarAppearance(settings);
  const region = useRef<HTMLDivElement>(null);
  const { dragging, onPointerDown, wasDragged } = useBarDrag();
  const hovered = useBarHover(region, dragging);

  useWindowEvent('contextmenu', (event) => {
    event.preventDefault();
    void dorvane.pill.openMenu();
  });

  return (
    <div className={styles.stage} style={{ ...barSkinVars(theme), '--bar-scale': scale }}>
      <div
        ref={region}
        className={styles.region}
        data-hovered={hovered || dragging}
        data-dragging={dragging}
        onPointerDown={onPointerDown}
      >
        <MeetingTakeover view={barViewState(recorder.state)}>
          <DictationBar
            recorder={recorder}
            pin={cleanPin(settings?.languagePin)}
            languages={enabledDictationLanguages(settings)}
            wasDragged={wasDragged}
          />
        </MeetingTakeover>
      </div>
    </div>
  );
}
