/**
 * The global `asc`: the kernel's services under the names by which scripts that are fetched later, and people with a console,
 * know them. Our own modules import what they need from where it is defined.
 */
import * as reflection from '../core/utils/reflection';
import { catalog, catalogInfo } from '../kernel/catalog';
import type { Class } from '../kernel/class';
import { classInfo, getClassInfo } from '../kernel/classInfo';
import { clock } from '../kernel/clock';
import { ModuleCPP } from '../kernel/codec/ModuleCPP';
import { compiler } from '../kernel/compiler';
import { device } from '../kernel/device';
import { e2e } from '../kernel/errors';
import { build, logError, logOnce, trace } from '../kernel/log';
import { getMimeType } from '../kernel/mimeType';
import { getCanvas, getLocalStorage, project } from '../kernel/project';
import { requestAnimationFrameRate, requestFrame, scheduler } from '../kernel/scheduler';
import { createCompareFunction, sort, sortOn } from '../kernel/sort';
import { as, equality, is, iscl, strict, to } from '../kernel/types';
import * as embedded from '../movies/embedded';
import { movies } from '../movies/movies';
import { script } from '../movies/script';
import { getCtx } from '../render2d/getCtx';
import * as compat from './compat';
import { getMeta } from './embed';
import { getErrorHTMLText } from './errorPage';
import { clipboard } from '../kernel/clipboard';
import { ContextMenu } from './host/ContextMenu';
import { parse } from '../core/utils/text/css';
import { FrameStats } from './host/FrameStats';
import { IDBStorage } from './host/IDBStorage';
import { NativeInput } from '../text/page/NativeInput';
import { NativeText } from '../text/page/NativeText';
import { SettingsPanel } from './host/SettingsPanel';
import { utils } from './host/utils';
import { construct } from './prepare';
import * as startup from './startup';

/**
 * The parameters after the class, so the wrappers below follow the signatures in `movies` without
 * repeating them.
 */
type Rest<F> = F extends (cls: any, ...rest: infer R) => unknown ? R : never;

/** A construction as a class, since translated code applies `new` to what it gets. */
function constructorOf(uid: uint, cls: Class, make: () => object | undefined): Class {
  // Selection happens when the class is asked for, not when `new` is applied to the result.
  movies.select(uid);
  // `new` yields the object that a constructor returns, so the caller gets what `make` built. If
  // `make` gives undefined, the result is a bare object with the prototype of `cls`, on which no
  // constructor of `cls` has run.
  const made = function (): object | undefined {
    return make();
  };
  made.prototype = cls.prototype;
  // Static members that the function lacks are looked up on `cls`.
  return Object.setPrototypeOf(made, cls) as Class;
}

/**
 * Each entry is called with the id of a movie first. `Proxy` has two uses: with a place it returns
 * a constructor that builds the symbol there, without one it returns the class bound to the tag.
 * The entries for the root and for button parts return constructors, so nothing is built before
 * `new`.
 */
const symbolClasses = {
  Proxy: (uid: uint, cls: Class, tag: unknown, ...place: [] | [never, int, unknown]) =>
    place.length
      ? constructorOf(uid, cls, () => movies.constructSymbol(cls, tag, ...place))
      : movies.boundClass(uid, cls, tag),
  ProxyRoot: (uid: uint, cls: Class, ...rest: Rest<typeof movies.constructRoot>) =>
    constructorOf(uid, cls, () => movies.constructRoot(cls, ...rest)),
  ProxyButtonRecord: (uid: uint, cls: Class, ...rest: Rest<typeof movies.constructButtonPart>) =>
    constructorOf(uid, cls, () => movies.constructButtonPart(cls, ...rest)),
  ProxyDefinition: (uid: uint, definition: unknown) => movies.boundDefinition(uid, definition),
  OwnSymbolNames: (uid: uint) => movies.ownSymbolNames(uid),
};

/**
 * Order matters in this literal. The spread of `compat` replaces entries of the same name above
 * it, and entries below replace its own. Values that change while the program runs are getters, so
 * they are read from their owner at each access instead of being copied at load. `swf` is the
 * `movies` object itself with `class` added to it, not a copy.
 */
export const asc = {
  // Has no setter, so an assignment from strict code throws. The same goes for `projectName`,
  // `onerror`, `cppInitialized` and `wasmAvailable`.
  get release() {
    return build.release;
  },
  get debug() {
    return build.debug;
  },
  // Writes through to `build`, so modules that read the flag there see a change made from the
  // console.
  set debug(value) {
    build.debug = value;
  },
  get startTime() {
    return clock.startTime;
  },
  // Moves the start for everyone who reads `clock.startTime`, not just for readers of `asc`.
  set startTime(value) {
    clock.startTime = value;
  },
  get projectName() {
    return project.name;
  },
  get onerror() {
    return project.onerror;
  },

  is,
  as,
  to,
  strict,
  iscl,
  equality__F: equality,
  e2e,
  in: compat.In,
  sort,
  sortOn,
  __createCompareFunction: createCompareFunction,
  ...compat,
  Object: { create: compat.create },
  base: { init: compat.init },

  classInfo,
  getClassInfo,
  catalogInfo,
  catalog,

  async: scheduler,
  requestAnimationFrame: requestFrame,
  requestAnimationFrameRate,
  logger: { log: (key: string, values: readonly unknown[]) => logOnce(key, ...values), startProject: startup.logStart },
  logError,

  /** Receives the lines that the codec module reports: replace its `log`. */
  cpp: ModuleCPP,
  get cppInitialized() {
    return ModuleCPP.initialized;
  },
  // Tells whether there is a binary, not whether the module has started; that is what
  // `cppInitialized` is for.
  get wasmAvailable() {
    return ModuleCPP.wasmBinary !== undefined;
  },

  compiler,
  kernel: startup.kernel,
  getCtx,
  getCanvas,
  getLocalStorage,
  getErrorHTMLText,
  loadScriptsInSequence: startup.loadScriptsInSequence,
  env: startup.env,

  swf: Object.assign(movies, { class: symbolClasses }),
  script,
  builtin: { ...embedded, construct },
  relation: embedded.relation,
  getMimeType,
  getMeta,

  utils,
  clipboard,
  css: { parse },
  menu: { ContextMenu },
  panel: { DUZOvezi: SettingsPanel },
  stats: { VUVIvivi: FrameStats },
  storage: { IDBStorage },
  system: { Capabilities: device },
  text: { NativeText, NativeInput },
};

/** Puts the kernel, the packages and the start of the project where the page's other scripts find them. */
export function publish(page: Record<string, unknown> = globalThis as never): void {
  const { startProject, createStage } = startup;
  const { __extends, __extendsWithStatics } = compat;
  // Existing properties of the same names on the page are overwritten. A test or another host can
  // pass an object of its own to keep the global one as it is.
  Object.assign(page, {
    asc,
    ModuleCPP,
    trace,
    startProject,
    createStage,
    __extends,
    __extendsWithStatics,
    avmplus: reflection,
  });
  compat.publishPackages(page);
}
