// For a map that must not grow for as long as the program runs.

/** Sets an entry, and drops the oldest ones beyond `limit`. */
export function setKeepingLast<Key, Value>(
  map: Map<Key, Value>,
  key: Key,
  value: Value,
  limit: number,
): void {
  map.set(key, value);
  for (const oldest of map.keys()) {
    if (map.size <= limit) break;
    map.delete(oldest);
  }
}
