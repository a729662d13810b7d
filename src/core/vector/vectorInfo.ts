/** What reflection tells of vectors, written down as scripts expect it to the letter. */

const parameter = (type: string): object => (type.endsWith('?') ? { t: type.slice(0, -1), o: 1 } : { t: type });
const words = (text: string): string[] => text.split(' ').filter(Boolean);

/** The record of `Vector$any`, or for a vector whose elements have a type. */
export function vectorInfo(name: string, element?: string): string {
  const item = element ?? '*';
  const index = ['accessible', 'internal'];
  const ignored = element ? ['__ignore__'] : [];

  // Turns a signature into a record: "pop():int" gives result and name, and an empty parameter
  // list leaves out `p`. The keys must keep this order, since the record is handed out as JSON
  // text.
  const method = (signature: string, tags: string[] = []): object => {
    const [, method, parameters, result] = /^(\w+)\((.*)\):(.+)$/.exec(signature)!;
    return {
      r: result,
      ...(tags.length && { d: tags.map(n => ({ n })) }),
      b: name,
      ...(parameters && { p: parameters.split(',').map(parameter) }),
      n: method,
    };
  };

  // Signatures are separated by white space, so none may contain any. `push` and `unshift` are
  // listed without parameters, and without the tag that typed vectors put on the others.
  const shared = words(
    `concat():${name} filter(Function,*):${name} insertAt(int,${item}):void map(Function,*):${name} pop():${item} push():uint
    removeAt(int):${item} reverse():${name} shift():${item} slice(int?,int?):${name} sort(*):${name}
    splice(int,uint?):${name} unshift():uint`.replace(/\s+/g, ' '),
  ).map(signature => method(signature, /^(push|unshift)/.test(signature) ? [] : ignored));

  // Element access as the untyped base declares it; every entry is listed twice below, once with
  // "__F" behind its name.
  const protocol = ['has(int):Boolean', 'get(int):*', 'set(int,*):*', 'delete(int):Boolean'].concat(
    ['preinc', 'predec', 'postinc', 'postdec'].map(step => `${step}(int):*`),
  );
  // Typed vectors list just their own `__set`, and the four types named here a `__get` as well.
  const own = element
    ? [
        ...(/^(int|uint|Number|Boolean)$/.test(element) ? [method('__get(int):*', index)] : []),
        method(`__set(int,${item}):${item}`, ['__ignore__', ...index]),
      ]
    : [
        method('__clamp(Number,uint):uint', ['internal']),
        ...protocol.map(signature => method(`__${signature}`, index)),
        ...protocol.map(signature => method(`__${signature.replace('(', '__F(')}`, index)),
      ];

  const fixed = { a: 'readwrite', t: 'Boolean', d: [{ n: 'internal' }], b: name, n: 'fixed' };
  // Typed vectors name the untyped one as their base, and their constructor parameters are
  // optional.
  return JSON.stringify({
    t: 'class',
    n: name,
    bs: [element ? '__AS3__.vec::Vector$any' : 'Array', 'Object'],
    fa: {
      tr: {
        c: (element ? ['uint?', 'Boolean?'] : ['uint', 'Boolean']).map(parameter),
        ...(!element && { v: [fixed] }),
        m: shared,
      },
      pr: { m: own },
    },
    tr: { m: [method(`create():${name}`), method(`from(*):${name}`)] },
  });
}
