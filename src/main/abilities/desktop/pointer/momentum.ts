// Nothing calls it yet: the speed of a dragged thing, and the glide that follows a throw. Pixels and milliseconds
// throughout.
import type { Timer } from '../../../../shared/basics/time.ts';
import type { Point } from '../../../../shared/geometry/rect.ts';

/** The glide's time constant. */
const TAU_MS = 150;
const FRAME_MS = 16;
const MAX_TRAVEL_PX = 400;
const MIN_VELOCITY = 0.05;
const THROW_SPEED = 0.6;
/** A pointer that loses this share of its speed was braking to put the thing down. */
const DECELERATION_DROP = 1 / 3;
const LEAST_SPAN_MS = 8;
const SETTLED_PX = 0.5;

type Velocity = Point;
type Sample = Point & { time: number };

interface GlideOptions {
  move(offset: Point): void;
  settle?(): void;
  now?(): number;
  setInterval?(tick: () => void, ms: number): Timer;
  clearInterval?(timer: Timer): void;
}

const speedOf = ({ x, y }: Velocity) => Math.hypot(x, y);
const scaled = ({ x, y }: Point, factor: number): Point => ({ x: x * factor, y: y * factor });

function velocityBetween(from?: Sample, to?: Sample): Velocity | null {
  if (!from || !to || to.time - from.time < LEAST_SPAN_MS) return null;
  return scaled({ x: to.x - from.x, y: to.y - from.y }, 1 / (to.time - from.time));
}

/** @public Nothing calls it yet */
export class VelocityTracker {
  readonly #windowMs: number;
  #samples: Sample[] = [];

  constructor(windowMs = 100) {
    this.#windowMs = windowMs;
  }

  reset(): void {
    this.#samples = [];
  }

  push(x: number, y: number, time: number): void {
    this.#samples = [...this.#samples, { x, y, time }].filter(
      (sample, index, all) => index >= all.length - 2 || sample.time >= time - this.#windowMs,
    );
  }

  /** Null when there is too little to go by, or the pointer was braking. */
  velocity(): Velocity | null {
    const [oldest, newest] = [this.#samples[0], this.#samples.at(-1)];
    const middle = this.#samples[Math.floor((this.#samples.length - 1) / 2)];
    const [earlier, later] = [velocityBetween(oldest, middle), velocityBetween(middle, newest)];
    const wasBraking = earlier && later && speedOf(later) < speedOf(earlier) * (1 - DECELERATION_DROP);
    return wasBraking ? null : velocityBetween(oldest, newest);
  }
}

/** @public Nothing calls it yet */
export function isThrow(velocity: Velocity | null): boolean {
  return velocity !== null && speedOf(velocity) >= Math.max(THROW_SPEED, MIN_VELOCITY);
}

function totalTravel(velocity: Velocity, tau = TAU_MS): number {
  return speedOf(velocity) * tau;
}

function boundedVelocity(velocity: Velocity, tau = TAU_MS): Velocity {
  const travel = totalTravel(velocity, tau);
  return travel > MAX_TRAVEL_PX ? scaled(velocity, MAX_TRAVEL_PX / travel) : velocity;
}

function glideOffset(elapsedMs: number, velocity: Velocity, tau = TAU_MS): Point {
  return scaled(velocity, (1 - Math.exp(-Math.max(0, elapsedMs) / tau)) * tau);
}

function remainingTravel(elapsedMs: number, velocity: Velocity, tau = TAU_MS): number {
  return Math.max(0, totalTravel(velocity, tau) - speedOf(glideOffset(elapsedMs, velocity, tau)));
}

/**
 * A glide that is stopped does not settle.
 * @public Nothing calls it yet
 */
export function startGlide(thrown: Velocity, options: GlideOptions): { stop(): void } {
  const velocity = boundedVelocity(thrown);
  const now = () => options.now?.() ?? Date.now();
  const startedAt = now();
  let timer: Timer | undefined;
  function stop(): void {
    if (timer) (options.clearInterval ?? clearInterval)(timer);
    timer = undefined;
  }
  function tick(): void {
    const elapsedMs = now() - startedAt;
    options.move(glideOffset(elapsedMs, velocity));
    if (remainingTravel(elapsedMs, velocity) >= SETTLED_PX) return;
    stop();
    options.settle?.();
  }
  timer = options.setInterval?.(tick, FRAME_MS) ?? setInterval(tick, FRAME_MS);
  return { stop };
}
