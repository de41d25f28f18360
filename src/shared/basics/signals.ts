// Cancellation that has more than one source.

/** Aborts as soon as either does. */
export function eitherSignal(own: AbortSignal, caller: AbortSignal | undefined): AbortSignal {
  return caller ? AbortSignal.any([own, caller]) : own;
}
