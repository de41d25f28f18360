// Nothing calls it yet: performs one action at a time through the best adapter that can reach it, looks before and
// after, says how far the outcome is proven, and keeps a timeline.
import type { ProofLevel } from '../../../../shared/agent/run.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  fingerprintDiff,
  provenLevel,
  transitionHappened,
  type EvidencedOutcome,
  type Execution,
  type StateFingerprint,
} from './action-proof.ts';
import {
  ADAPTER_ORDER,
  rankAdapters,
  unsupportedReason,
  type AdapterContext,
  type AdapterFit,
  type AdapterId,
} from './adapter-ranks.ts';
import { actFailed, type Action, type Adapter } from './adapter.ts';
import { evidenceOf, recoveryFor, type RecoveryStep } from './judgement.ts';

const FRESHNESS_MS = 1500;

export interface Observation {
  at: number;
  adapter: AdapterId;
  fingerprint: StateFingerprint | null;
  stale: boolean;
}

export interface KernelEvent {
  at: number;
  kind: 'selected' | 'observed' | 'acted' | 'released' | 'refused' | 'cancelled';
  action?: string;
  adapter?: AdapterId;
  because?: string;
  execution?: Execution;
  changed?: string[];
  proof?: ProofLevel | 'none';
  note?: string;
}

export interface ActionOutcome extends EvidencedOutcome {
  observation: Observation | null;
  recovery: RecoveryStep[];
}

interface KernelOptions {
  adapters: readonly Adapter[];
  now?: () => number;
  /** How long an observation may serve as the next action's "before". */
  freshnessMs?: number;
  record?: (event: KernelEvent) => void;
}

export class Kernel {
  readonly #options: KernelOptions;
  readonly #now: () => number;
  readonly #adapters: Map<AdapterId, Adapter>;
  readonly #events: KernelEvent[] = [];
  readonly #held = new Set<AdapterId>();
  #last: Observation | undefined;
  #cancelled = false;

  constructor(options: KernelOptions) {
    this.#options = options;
    this.#now = options.now ?? Date.now;
    this.#adapters = new Map(options.adapters.map((adapter) => [adapter.id, adapter]));
  }

  get stopped(): boolean {
    return this.#cancelled;
  }

  timeline(): KernelEvent[] {
    return structuredClone(this.#events);
  }

  registered(): AdapterId[] {
    return ADAPTER_ORDER.filter((id) => this.#adapters.has(id));
  }

  /** Best first. An adapter that cannot say whether it reaches counts as reaching. */
  async candidates(action: Action, context: AdapterContext = {}): Promise<AdapterFit[]> {
    const fits = rankAdapters(action.kind, context).filter((fit) => this.#adapters.has(fit.adapter));
    const reaches = await Promise.all(
      fits.map((fit) =>
        Promise.try(() => this.#adapters.get(fit.adapter)?.reachable?.(action) ?? true).catch(() => true),
      ),
    );
    return fits.filter((_, index) => reaches[index]);
  }

  /** Never throws. */
  async perform(action: Action, context: AdapterContext = {}): Promise<ActionOutcome> {
    if (this.stopped) return this.#refuse(action, 'the run was cancelled');
    const [chosen, alternative] = await this.candidates(action, context);
    if (!chosen) {
      return this.#refuse(
        action,
        unsupportedReason(action.kind, context) ?? 'no surface here can reach that',
      );
    }
    const adapter = this.#adapters.get(chosen.adapter);
    if (!adapter) return this.#refuse(action, 'the chosen adapter is not registered');
    const { id } = adapter;
    const { kind, label = kind } = action;
    this.#note({ kind: 'selected', action: label, adapter: id, because: chosen.reason });

    const { fingerprint: before } = await this.look(id);
    if (this.stopped) return this.#refuse(action, 'the run was cancelled');
    this.#held.add(id);
    const result = await Promise.try(() => adapter.act(action)).catch((error: unknown) =>
      actFailed(errorMessage(error)),
    );
    await this.letGo(id);
    // However young the look before the action is, it cannot tell what the action did.
    this.invalidate();
    const observation = await this.look(id, result.appState);

    const changed = fingerprintDiff(before, observation.fingerprint);
    const transition = transitionHappened(kind, before, observation.fingerprint);
    const attempt = { kind, adapter: id, result, changed, transition };
    const { execution, detail } = result;
    const outcome = {
      execution,
      observation,
      evidence: evidenceOf(attempt),
      recovery: recoveryFor(attempt, alternative),
    };
    const proof = provenLevel(outcome) ?? 'none';
    this.#note({ kind: 'acted', action: label, adapter: id, execution, changed, proof, note: detail });
    return outcome;
  }

  async look(id: AdapterId, appState?: Record<string, string>): Promise<Observation> {
    const last = this.#last;
    const { freshnessMs = FRESHNESS_MS } = this.#options;
    if (last?.adapter === id && !appState && this.#now() - last.at < freshnessMs) return last;

    const seen = await Promise.try(() => this.#adapters.get(id)?.observe?.() ?? null).catch(() => null);
    const fingerprint = appState ? { ...seen, app: { ...seen?.app, ...appState } } : seen;
    this.invalidate();
    this.#last = { at: this.#now(), adapter: id, fingerprint, stale: false };
    this.#note({
      kind: 'observed',
      adapter: id,
      note: Object.keys(fingerprint ?? {}).join(',') || 'nothing visible',
    });
    return this.#last;
  }

  invalidate(): void {
    if (this.#last) this.#last.stale = true;
    this.#last = undefined;
  }

  async letGo(id: AdapterId): Promise<void> {
    if (this.#held.has(id)) await this.#release(id);
  }

  /** Lends the machine out. The kernel can act again afterwards. */
  async yieldControl(): Promise<void> {
    this.invalidate();
    for (const id of this.registered()) await this.#release(id);
  }

  /** Every later action is refused. */
  async cancel(reason = 'cancelled'): Promise<void> {
    this.#cancelled = true;
    this.#note({ kind: 'cancelled', note: reason });
    await this.yieldControl();
  }

  async #release(id: AdapterId): Promise<void> {
    this.#held.delete(id);
    const adapter = this.#adapters.get(id);
    if (!adapter?.release) return;
    try {
      await adapter.release();
      this.#note({ kind: 'released', adapter: id });
    } catch (error) {
      this.#note({ kind: 'released', adapter: id, note: `release failed: ${errorMessage(error)}` });
    }
  }

  #refuse({ kind, label = kind }: Action, why: string): ActionOutcome {
    this.#note({ kind: 'refused', action: label, note: why });
    return { execution: 'rejected', observation: null, evidence: [], recovery: [{ kind: 'give-up', why }] };
  }

  #note(what: Omit<KernelEvent, 'at'>): void {
    const event = { at: this.#now(), ...what };
    this.#events.push(event);
    this.#options.record?.(event);
  }
}
