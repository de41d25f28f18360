// What the agent's overlay shows in each phase of a run, and how large and how fast.
import type { Point } from '../geometry/rect.ts';
import type { Sayable } from '../language/said.ts';
import { splitWords } from '../text/strings.ts';

export type OverlayPhase = 'hidden' | 'working' | 'waiting' | 'needsYou' | 'done';

export interface OverlayState {
  phase: OverlayPhase;
  /** A few words on what the agent is doing. */
  label: Sayable;
  /** Where its pointer last went. */
  pen: Point | null;
}

export interface OverlayVisuals {
  showEdge: boolean;
  edgeColour: 'pink' | 'green';
  /** How long the bright dash takes around the edge; null for a still edge. */
  signalLoopSeconds: number | null;
  showPen: boolean;
  showTrail: boolean;
  showRipples: boolean;
  fadeOutMs: number;
}

export const EDGE_WIDTH_PX = 2;
export const EDGE_OPACITY = 0.45;
export const EDGE_WAVE_PX = 1.3;
export const SIGNAL_WIDTH_PX = 4.5;
export const SIGNAL_LENGTH_FRACTION = 0.13;
export const PEN_WIDTH_PX = 26;
export const PEN_HEIGHT_PX = 30;
export const TRAIL_POINTS = 16;
export const TRAIL_WIDTH_PX = 2.5;
export const TRAIL_OPACITY = 0.5;
export const RIPPLE_SCALE = 4.5;
export const RIPPLE_MS = 600;
export const DONE_FADE_MS = 800;
const LOOP_WORKING_S = 2.5;
const LOOP_WAITING_S = 8;
const LABEL_FLIP_MARGIN_PX = 190;

const STILL = { signalLoopSeconds: null, showTrail: false, showRipples: false };
const NOTHING: OverlayVisuals = {
  ...STILL,
  showEdge: false,
  edgeColour: 'pink',
  showPen: false,
  fadeOutMs: 0,
};
const PRESENT = { ...NOTHING, showEdge: true, showPen: true };

const VISUALS: Record<OverlayPhase, OverlayVisuals> = {
  hidden: NOTHING,
  working: { ...PRESENT, signalLoopSeconds: LOOP_WORKING_S, showTrail: true, showRipples: true },
  waiting: { ...PRESENT, signalLoopSeconds: LOOP_WAITING_S },
  needsYou: PRESENT,
  done: { ...NOTHING, showEdge: true, edgeColour: 'green', fadeOutMs: DONE_FADE_MS },
};

export function emptyOverlayState(): OverlayState {
  return { phase: 'hidden', label: '', pen: null };
}

export function overlayVisuals(phase: OverlayPhase, reducedMotion = false): OverlayVisuals {
  return { ...VISUALS[phase], ...(reducedMotion && STILL) };
}

export function needsWindow(phase: OverlayPhase): boolean {
  return phase !== 'hidden';
}

export function drawsAnything(phase: OverlayPhase, reducedMotion = false): boolean {
  const { showEdge, showPen } = overlayVisuals(phase, reducedMotion);
  return showEdge || showPen;
}

export function labelSide(penX: number, windowWidth: number): 'left' | 'right' {
  return penX > windowWidth - LABEL_FLIP_MARGIN_PX ? 'left' : 'right';
}

const LABEL_WORDS = 5;

export function penLabel(text: string): string {
  const words = splitWords(text);
  return words.slice(0, LABEL_WORDS).join(' ') + (words.length > LABEL_WORDS ? '…' : '');
}
