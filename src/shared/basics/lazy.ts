// Importing a module builds nothing: whatever is costly is made on first use.

export function lazy<T>(make: () => T): () => T {
  let made: { value: T } | undefined;
  return () => (made ??= { value: make() }).value;
}

/** Makes it anew only when one of the `facts` that it is made from is another one than last time. */
export function remade<T>(): (facts: readonly unknown[], make: () => T) => T {
  let made: { facts: readonly unknown[]; value: T } | undefined;
  return (facts, make) => {
    if (!made || facts.some((fact, index) => fact !== made?.facts[index])) made = { facts, value: make() };
    return made.value;
  };
}
