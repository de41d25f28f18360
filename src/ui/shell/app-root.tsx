// What a window is depends only on the route it was opened at.

export function AppRoot() {
  return <h1>Dorvane</h1>;
}
