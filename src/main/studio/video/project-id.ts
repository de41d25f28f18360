// The name of a generated video's project, which is also its folder's.

export function newProjectId(now = Date.now()): string {
  return `v${now.toString(36)}`;
}
