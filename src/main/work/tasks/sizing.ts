// When a run is a long task, and the limits that it gets then. That shows in its own plan, not in the request's words.

export const LONG_TODO_STEPS = 6;

const LONG_LIMITS = {
  tokenBudget: 8_000_000,
  maxTurns: 320,
  maxSteps: 1500,
  budgetMultiplier: 4,
};

export function longLimitOptions(budget: number) {
  const { budgetMultiplier, ...limits } = LONG_LIMITS;
  return { ...limits, budget: budget * budgetMultiplier };
}
