/** Paths as systems write them: with "/", or with "\" and drives or servers. */
export type Separator = '/' | '\\';

const separatorsOf = (separator: Separator): RegExp => (separator === '/' ? /\// : /[\\/]/);

/**
 * A path without empty steps, "." and "..", and with further steps taken from there. Clamped, those never lead out of the path
 * itself.
 */
export function normalizePath(
  path: string,
  components: readonly string[] | null,
  clamp: boolean,
  separator: Separator,
): string {
  const steps = path.split(separatorsOf(separator));
  let start: string = separator;
  let isRooted = separator === '/';
  if (!isRooted) {
    const isServer = steps.length >= 3 && !steps[0] && !steps[1] && !!steps[2];
    const isDrive = steps.length >= 2 && steps[0]!.endsWith(':');
    isRooted = isServer || isDrive;
    if (isServer) start = `\\\\${steps.splice(0, 3)[2]}\\`;
    else if (isDrive) start = `${steps.shift()}\\`;
  }
  const result: string[] = [];
  const take = (list: readonly string[], floor: number): void => {
    for (const step of list) {
      if (step === '..') {
        if (result.length > floor) result.pop();
      } else if (step && step !== '.') result.push(step);
    }
  };
  take(steps, 0);
  // A step may hold a separator, when it comes from an address or from somebody else.
  const further = (components ?? []).flatMap(component => component.split(separatorsOf(separator)));
  take(further, clamp ? result.length : 0);
  const joined = result.join(separator);
  if (!isRooted && result[0]?.includes(':')) {
    const isDrive = result.length === 1 && result[0].indexOf(':') > 0;
    return isDrive ? joined + separator : joined;
  }
  return start + joined;
}

/** Whether a normalised path is the folder or lies below it. */
export const isWithin = (path: string, folder: string, separator: Separator): boolean =>
  path === folder || path.startsWith(folder.endsWith(separator) ? folder : folder + separator);

/** The way from one path to another, with "/" between its steps. Null where there is none, or only one that climbs first. */
export function relativePath(from: string, to: string, climbs: boolean, separator: Separator): string | null {
  const split = (path: string): string[] => {
    const steps = path.split(separator);
    // Roots end with a separator.
    if (!steps[steps.length - 1]) steps.pop();
    return steps;
  };
  const start = split(from);
  const end = split(to);
  const differing = start.findIndex((step, i) => step !== end[i]);
  const common = differing < 0 ? start.length : differing;
  if (!climbs) return common === start.length ? end.slice(common).join('/') : null;
  // Servers and mounted volumes can't be reached from each other.
  const isVolume = separator === '\\' ? !start[0] && !start[1] : !start[0] && /^(?:mnt|Volumes)$/.test(start[1] ?? '');
  if (common === 0 || (isVolume && common < 3)) return null;
  return [...start.slice(common).map(() => '..'), ...end.slice(common)].join('/');
}
