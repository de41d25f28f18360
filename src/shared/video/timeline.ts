// A storyboard laid on frames. It is derived again whenever a project is loaded or changed.
import type { TemplateId } from './scenes/templates.ts';

/** A recorded voice-over line. */
export interface VoiceClip {
  path: string;
  durSec: number;
}

/** What makes two scenes of one template look different. */
export interface SceneVariation {
  variant: string;
  /** The plan or the brand kit asks for this layout. */
  isPinned?: true;
  /** The side from which the scene's elements enter. */
  entrance: 'left' | 'right' | 'bottom';
  watermark: 'tr' | 'bl' | 'center' | 'tl' | 'br';
  /** An unsigned 32-bit number for the template's own small choices. */
  seed: number;
}

export interface TimelineScene {
  id: string;
  t: TemplateId;
  index: number;
  /** The first frame. */
  start: number;
  /** In frames. */
  dur: number;
  /** How many of the first frames overlap the end of the scene before. */
  crossIn: number;
  /** It goes on with the recording of the scene before, at once or after a cut. */
  isSameTake?: true;
  variation: SceneVariation;
  vo?: VoiceClip;
}

export interface Timeline {
  fps: number;
  width: number;
  height: number;
  totalFrames: number;
  scenes: TimelineScene[];
  /** What was done to fit the planned length. */
  notes: string[];
}
