// The narrow window beside the call that shows the transcript as it grows. It stays out of screen shares.
import { platform } from '../../../../platform/current.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import type { OkResult } from '../../../../shared/basics/errors.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { type Said, said } from '../../../../shared/language/said.ts';
import { isRecordingPhase, type MeetView } from '../../../../shared/meetings/view.ts';
import { push } from '../../../core/bridge/push.ts';
import { forwardRendererLogs } from '../../../core/windows/renderer-logs.ts';
import { fadeInWindow } from '../../../shell/panels/floating/opacity.ts';
import { liveTranscript } from '../session/live-transcript.ts';
import { isRecording, onMeetView } from '../session/state.ts';

const WIDTH = 380;
const MAX_HEIGHT = 720;
const MARGIN = { right: 16, top: 20 };

let panel: AppWindow | undefined;
/** Tells whether the transcript has changed since it was last sent. */
let lastSent = '';

/** One after another, because naming the speakers of a long meeting takes a moment. */
const inTurn = oneAtATime();

async function pushTranscript(target: AppWindow, force = false): Promise<void> {
  const transcript = await liveTranscript();
  if (panel !== target) return;
  const { phase, lines, title, thoughts } = transcript;
  const key = [phase, lines.length, lines.at(-1)?.text.length ?? 0, title, thoughts.length].join('|');
  if (!force && key === lastSent) return;
  lastSent = key;
  push(target, 'meet:live', transcript);
}

function createPanel(): AppWindow {
  const { workArea } = platform().screen.primaryDisplay();
  const created = platform().windows.create({
    name: 'meet-live',
    kind: 'framed',
    title: 'Live transcript',
    excludeFromCapture: true,
    bounds: {
      width: WIDTH,
      height: Math.min(MAX_HEIGHT, workArea.height - 2 * MARGIN.top),
      x: workArea.x + workArea.width - WIDTH - MARGIN.right,
      y: workArea.y + MARGIN.top,
    },
  });
  forwardRendererLogs(created);
  created.on('loaded', () => void inTurn(() => pushTranscript(created, true)));
  created.load({ route: '/meet-live' });
  return created;
}

export function openLivePanel(): OkResult<Said> {
  if (!isRecording()) return { ok: false, message: said('Nothing is being recorded right now.') };
  if (panel) {
    panel.bringForward();
    fadeInWindow(panel);
    return { ok: true, message: said('The live transcript is open.') };
  }
  const created = createPanel();
  panel = created;
  const unfollow = onMeetView(({ phase }: MeetView) => {
    void inTurn(() => pushTranscript(created));
    if (!isRecordingPhase(phase)) created.close();
  });
  created.on('closed', () => {
    unfollow();
    if (panel === created) panel = undefined;
    lastSent = '';
  });
  created.bringForward();
  return { ok: true, message: said('The live transcript is open, on your screen only.') };
}
