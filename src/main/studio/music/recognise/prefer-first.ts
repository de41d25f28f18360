// A race in which one search's answer counts for more than the other's.

const orNothing = <Answer>(search: Promise<Answer | null>) => search.catch(() => null);

/** The preferred search's answer as soon as there is one; the fallback's only once the preferred has given nothing. */
export async function preferFirst<Answer>(
  preferred: Promise<Answer | null> | null,
  fallback: Promise<Answer | null>,
): Promise<Answer | null> {
  const second = orNothing(fallback);
  return (preferred && (await orNothing(preferred))) ?? second;
}
