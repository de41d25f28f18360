// How a feature says that it was used: `noteUse('shortcut', 'run')`.
import { bestEffort } from '../../../shared/basics/attempt.ts';
import {
  usagePayload,
  type UsageFeature,
  type UsageOptions,
  type UsagePayload,
} from '../../../shared/telemetry/usage.ts';

let sink: ((payload: UsagePayload) => void) | undefined;

export function setUsageSink(next: typeof sink): void {
  sink = next;
}

/** `kind` is a word of the program's own, never one of the user's. */
export function noteUse(feature: UsageFeature, kind?: string | null, options?: UsageOptions): void {
  bestEffort(() => {
    const payload = usagePayload(feature, kind, options);
    if (payload) sink?.(payload);
  });
}
