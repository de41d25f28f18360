// For the `ref` of what opens or is said at the end of a panel or a dialog that may scroll.
export function showWhole(element: HTMLElement | null): void {
  element?.scrollIntoView({ block: 'nearest' });
}
