// Importing a module builds nothing: whatever is costly is made on first use.

export function lazy<T>(make: () => T): () => T {
  let made: { value: T } | undefined;
  return () => (made ??= { value: make() }).value;
}
