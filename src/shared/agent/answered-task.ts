// The task of the run that carries on once its question has been answered.

export function answeredTask(task: string, question: string, answer: string): string {
  return `${task}\n\nYou asked: "${question}"\nThe answer is: ${answer}`;
}
