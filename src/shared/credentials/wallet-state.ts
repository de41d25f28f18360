// What the body of the Wallet page shows. A list that has once arrived stays on screen through later errors.

export function walletContentState(
  list: readonly unknown[] | null | undefined,
  error: string | undefined,
): 'loading' | 'error' | 'empty' | 'ready' {
  if (!list) return error ? 'error' : 'loading';
  return list.length === 0 ? 'empty' : 'ready';
}
