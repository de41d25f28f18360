// Asks a run's slow opening questions at the same time, so that set-up takes as long as the slowest.

/** A probe sets its own time limit. With a `fallback`, even an empty one, its failure does not fail the rest. */
export interface Probe<T> {
  run(): T | Promise<T>;
  fallback?: NoInfer<T>;
}

export interface ProbeResults<Values> {
  values: Values;
  ms: Record<string, number>;
  /** The probes that gave their fallback. */
  failed: string[];
  wallMs: number;
}

export function startTogether<Values extends object>(
  probes: { [Name in keyof Values]: Probe<Values[Name]> },
  now?: () => number,
): Promise<ProbeResults<Values>>;
export async function startTogether(
  probes: Record<string, Probe<unknown>>,
  now = Date.now,
): Promise<ProbeResults<Record<string, unknown>>> {
  const startedAt = now();
  const values: Record<string, unknown> = {};
  const ms: Record<string, number> = {};
  const failed: string[] = [];
  const errors: unknown[] = [];

  async function ask([name, probe]: [string, Probe<unknown>]): Promise<void> {
    const askedAt = now();
    // Set now, so that the summary lists the probes in their own order.
    ms[name] = 0;
    try {
      values[name] = await probe.run();
    } catch (error) {
      if ('fallback' in probe) {
        values[name] = probe.fallback;
        failed.push(name);
      } else errors.push(error);
    }
    ms[name] = now() - askedAt;
  }

  await Promise.all(Object.entries(probes).map(ask));
  if (errors.length > 0) throw errors[0];
  return { values, ms, failed, wallMs: now() - startedAt };
}

export function startupSummary({ ms, failed, wallMs }: Omit<ProbeResults<unknown>, 'values'>): string {
  const times = Object.entries(ms).map(
    ([name, took]) => `${name} ${took} ms${failed.includes(name) ? ' (failed)' : ''}`,
  );
  return `${times.join(', ')} — ${wallMs} ms together`;
}
