// The fixes that the agent has learned, as a page lists them.
export interface LearnedView {
  conclusions: {
    id: string;
    problem: string;
    fix: string;
    app: string;
    from: string;
    learnedAt: string;
    uses: number;
  }[];
}
