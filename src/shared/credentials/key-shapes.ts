// Keys that are known by how they begin, whatever stands around them.

export const KEY_SHAPES: readonly RegExp[] = [
  /\bsk-(?=[\w-]*\d)[\w-]{20,}/g, // AI platforms
  /\b(?:gsk|[sr]k_(?:live|test)|github_pat)_\w{16,}/g, // Groq, Stripe, GitHub
  /\bgh[pousr]_[A-Za-z\d]{36}\b/g, // GitHub
  /\bx(?:ox[abeprs]|app)-[A-Za-z\d-]{10,}\b/g, // Slack
  /\bAIza[\w-]{35}\b/g, // Google
  /\bA[KS]IA[A-Z\d]{16}\b/g, // AWS
];
