import { textBesideElements } from './textBesideElements.js'

/** What the kit calls by these names has to tell it a failure; after `await $qyApi(…)` there is none. */
const ofDefinition = /^(find|read|send|take|scan)/
const ofFunction = /^(find|read|send)/

const isFunction = (node) => /Function/.test(node.type)

function functionAround(node) {
  let around = node.parent
  while (around && !isFunction(around)) around = around.parent
  return around
}

/** The property that something is the value of: "find" for `shopsOf` in `{ find: shopsOf }`. */
const keyOf = (value) =>
  (value.parent.type === 'Property' && value.parent.value === value && value.parent.key.name) || ''

/**
 * Whether the kit calls a function by a name that promises to tell failures: itself, by one that it is handed on by, or
 * within another function of the file that must tell them.
 */
function mustFail(node, sourceCode, callers = []) {
  if (!node || callers.includes(node)) return false
  if (ofDefinition.test(keyOf(node))) return true
  const holder = node.id ? node : node.parent
  if (holder.id?.type !== 'Identifier') return false
  if (ofFunction.test(holder.id.name)) return true
  return sourceCode
    .getDeclaredVariables(holder)[0]
    .references.some(
      ({ identifier }) =>
        ofDefinition.test(keyOf(identifier)) ||
        (identifier.parent.callee === identifier &&
          mustFail(functionAround(identifier), sourceCode, [...callers, node])),
    )
}

/** `$qyApi(…)`, also with overrides: `$qyApi(…)({ data })`. */
const isOperation = ({ type, callee }) =>
  type === 'CallExpression' && (callee.name === '$qyApi' || isOperation(callee))

const toldFailures = {
  meta: {
    type: 'problem',
    schema: [],
    messages: {
      untold:
        'After a refusal the caller would wait for ever: return the call, or await it through answerOf().',
    },
  },
  create: ({ sourceCode, report }) => ({
    AwaitExpression(node) {
      const around = functionAround(node)
      if (isOperation(node.argument) && mustFail(around, sourceCode)) {
        report({ node, messageId: 'untold' })
      }
    },
  }),
}

export default { rules: { 'told-failures': toldFailures, 'text-beside-elements': textBesideElements } }
