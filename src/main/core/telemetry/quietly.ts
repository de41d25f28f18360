// Telemetry must never get in the way of the work that it reports on.

/** Runs the report; when it fails, only the report is lost. */
export function quietly(report: () => void): void {
  try {
    report();
  } catch {
    // Not logged either: a logged problem is itself reported.
  }
}
