// Keys that are known by how they begin, whatever stands around them.

export const KEY_SHAPES: readonly RegExp[] = [
  /\bsk-(?:live|test|proj)-[\w-]{16,}\b/g, // AI platforms
  /\bgh[pousr]_[A-Za-z\d]{36}\b/g, // GitHub
  /\bxox[baprs]-[A-Za-z\d-]{10,}\b/g, // Slack
  /\bAIza[\w-]{35}\b/g, // Google
  /\bAKIA[A-Z\d]{16}\b/g, // AWS
];
