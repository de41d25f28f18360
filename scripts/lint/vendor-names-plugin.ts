// The oxlint rule that keeps the names of model vendors out of messages: the user's model may be anybody's.

interface TextNode {
  value: unknown;
}

interface RuleContext {
  report(problem: { message: string; node: unknown }): void;
}

const VENDOR = /\b(?:Groq|DeepSeek)\b/;
const MESSAGE =
  'The user may have set another provider. Say "the language model", or give the id of the model.';

function create(context: RuleContext) {
  function check(node: TextNode, text: unknown): void {
    if (typeof text === 'string' && VENDOR.test(text)) context.report({ message: MESSAGE, node });
  }
  return {
    Literal: (node: TextNode) => check(node, node.value),
    TemplateElement: (node: TextNode & { value: { raw: string } }) => check(node, node.value.raw),
    JSXText: (node: TextNode) => check(node, node.value),
  };
}

export default { meta: { name: 'vendors' }, rules: { unnamed: { create } } };
