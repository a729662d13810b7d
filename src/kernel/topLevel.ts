/**
 * Reflection records of what no module of ours defines: ActionScript's top level, the kernel object and the page's own
 * types. A member is written as in ActionScript, without blanks: `slice(int?,int?):Array`, `length:uint`.
 */
import type { Kind } from './class';

/**
 * One entry of the table below. The member lists are plain strings whose entries are parted by
 * whitespace. Long lists are template literals with line breaks and indentation, so they have to
 * be split on runs of whitespace, and a blank inside an entry would cut it in two.
 */
export interface TopLevelRecord {
  /**
   * Left out for classes; the records below set it for variables, functions and the interface
   * EventTarget.
   */
  kind?: Kind;
  /**
   * Set for Boolean, int, uint, Number and String, in agreement with how types.ts registers them.
   */
  final?: boolean;
  /**
   * Set for Object, Array, Function, Date and Error.
   */
  dynamic?: boolean;
  /** Nearest first; "Object" where not given. */
  bases?: readonly string[];
  /**
   * Names only. The members of the interface are written once, in its own record: XMLHttpRequest
   * and Window name EventTarget and don't list addEventListener themselves.
   */
  implements?: readonly string[];
  /** Parameters of the constructor. */
  new?: string;
  /**
   * Each entry is `name:type`. A name alone is allowed too and carries no type, as `Array` or
   * `Promise` among the fields of Window.
   */
  fields?: string;
  /**
   * Gives names and types but no values: `PI:Number` says that there is such a constant, not what
   * it holds.
   */
  constants?: string;
  /**
   * Written like fields, as `length:uint` in Array. String lists its length under fields instead,
   * so the group is chosen for each type and can't be told from the member's name.
   */
  accessors?: string;
  /**
   * Kept apart from accessors; Error uses it for errorID. The static side has no such group.
   */
  getters?: string;
  /**
   * An entry is `name(parameters):result`. A question mark ends an optional parameter, three dots
   * stand for any number of further values and an asterisk for any type: `indexOf(*,int?):int`
   * needs one value and takes a second. The parentheses may be left out, as in Duz, and in
   * CanvasRenderingContext2D even the result, as in `arc`; whoever reads an entry must accept all
   * three forms.
   */
  methods?: string;
  /**
   * The members of the class object itself. Only these four groups are allowed, so a nested `new`,
   * `getters` or `bases` is refused by the type check on the table.
   */
  static?: Pick<TopLevelRecord, 'fields' | 'constants' | 'accessors' | 'methods'>;
}

/**
 * Shared by int, uint and Number. It has no blank at its end, so each template that begins with it
 * must add one before its own entries.
 */
const numberText = 'toExponential(int?):String toFixed(int?):String toPrecision(int?):String toString(int?):String';
/**
 * The type is that of the constants, which differs with the class: `numberLimits('int')` gives
 * `MAX_VALUE:int MIN_VALUE:int`.
 */
const numberLimits = (type: string): string => `MAX_VALUE:${type} MIN_VALUE:${type}`;
/**
 * The endings of Date's methods, in capitals because get, set, getUTC or setUTC goes before them.
 */
const dateParts = 'Date Day FullYear Hours Milliseconds Minutes Month Seconds'.split(' ');
/**
 * The same parts as accessors are named. They are spelled out because only the first letter
 * changes: FullYear becomes fullYear, not fullyear. The two lists are never matched by position,
 * so their order need not agree, but a new part has to be added to both.
 */
const datePartNames = 'date day fullYear hours milliseconds minutes month seconds'.split(' ');
/**
 * Two entries for each of the eight parts, local time and then UTC, sixteen in all:
 * `getDate():Number`, `getUTCDate():Number`, `getDay():Number` and so on.
 */
const reads = dateParts.flatMap(part => [`get${part}():Number`, `getUTC${part}():Number`]);
/**
 * The day of the week follows from the date and can't be set, so Day is taken out before the names
 * are built. Seven parts remain and give fourteen entries, each with one optional parameter of any
 * type. Together with the reads, Date gets thirty methods from these lists.
 */
const writes = dateParts
  .filter(part => part !== 'Day')
  .flatMap(part => [`set${part}(*?):Number`, `setUTC${part}(*?):Number`]);

/**
 * Written without the prefix WebGL, which is added below. WebGL types that have members to show,
 * such as WebGLActiveInfo, have records of their own in the table instead.
 */
const handles = 'Texture UniformLocation Shader Program Buffer Framebuffer Renderbuffer'.split(' ');
/**
 * Types that are known by name alone. Each of the fifteen gets an empty record: a class without
 * listed members whose base is Object. To give one of them members, write a record for it in the
 * table; that one replaces the empty one, since it stands after the spread.
 */
const opaque = [
  ...handles.map(name => `WebGL${name}`),
  ...'DOMParser Element Attr NodeList HTMLInputElement CanvasGradient CanvasPattern Class'.split(' '),
];
/**
 * Used twice: split into one record for each function, and set as it is among the fields of
 * Window, so a name added here appears in both places. It is split at single blanks, so a doubled
 * blank or a line break would produce a wrong name.
 */
const functions =
  'decodeURI decodeURIComponent encodeURI encodeURIComponent escape unescape setTimeout clearTimeout setInterval clearInterval isFinite isNaN parseFloat parseInt trace unbind eval';
/**
 * Goes into the fields of Window as it is. Unlike the functions above, these names get no records
 * from the list; only Error has one in this table.
 */
const errors =
  'Error ArgumentError DefinitionError SecurityError VerifyError EvalError RangeError ReferenceError SyntaxError TypeError URIError';
/**
 * For a variable, bases holds the type of its value and not a base class: `variable('Navigator')`
 * makes `navigator` lead to the record Navigator. That is how window, self and globalThis share
 * the one record Window.
 */
const variable = (type: string): TopLevelRecord => ({ kind: 'var', bases: [type] });

/**
 * The table has no prototype, so looking up a name such as `constructor` or `toString` finds
 * nothing instead of a member inherited from Object. Later entries replace earlier ones of the
 * same name, which is why the generated records are spread first and the written ones follow.
 * Object.create returns any, and so does the whole call; `satisfies` is therefore what checks the
 * records, and without it a misspelt group would pass unnoticed.
 */
export const topLevelRecords: Readonly<Record<string, TopLevelRecord>> = Object.assign(Object.create(null), {
  ...Object.fromEntries(opaque.map(name => [name, {}])),
  ...Object.fromEntries(functions.split(' ').map(name => [name, { kind: 'function', bases: ['Function'] }])),
  NaN: variable('Number'),
  Infinity: variable('Number'),

  asc: { kind: 'var', bases: undefined },
  Duz: {
    constants: 'script:Object builtin:Object relation:Object swf:DidAzu',
    methods: `is:Boolean as:Object to:Object strict:Object bind:Function equality__F:Boolean in:Array of:Array sti:void stb:void
      stp:void e2e:Error iscl:Boolean scope:Object definition:Object provide:void initialize:void kernel:void getMimeType:String
      getMeta:Object getCtx:flash.__native.renderer.webgl.WebGLContext2D getCanvas:HTMLCanvasElement
      newDisplayObjectRoot:flash.display.DisplayObject newDisplayObject:flash.display.DisplayObject
      newDisplayObjectButtonRecord:flash.display.DisplayObject getErrorHTMLText:String logError:void`,
  },
  DidAzu: {
    methods: 'register:uint unregister:void tag:Object url:String hash:String iterate:void class:Class',
  },

  Object: {
    dynamic: true,
    bases: undefined,
    methods: `isPrototypeOf(*):Boolean hasOwnProperty(*):Boolean propertyIsEnumerable(*):Boolean
      setPropertyIsEnumerable(String,Boolean?):void toLocaleString():String toString():String valueOf():Object`,
    accessors: '__proto__:Object',
    static: {
      fields: 'length:int',
      accessors: 'prototype:Object',
      methods: `isPrototypeOf(*):Boolean propertyIsEnumerable(*):Boolean hasOwnProperty(*):Boolean keys(Object):Array
        create(Object,Object?):Object defineProperty(Object,String,Object):Object defineProperties(Object,Object):Object
        getOwnPropertyDescriptor(Object,String):Object getOwnPropertyNames(Object):Array getPrototypeOf(Object):Object`,
    },
  },
  Array: {
    dynamic: true,
    methods: `concat(...):Array every(Function,*?):Boolean filter(Function,*?):Array forEach(Function,*?):void
      indexOf(*,int?):int insertAt(int,*):void join(*?):String lastIndexOf(*,int?):int map(Function,*?):Array pop():*
      push(...):uint removeAt(int):* reverse():Array shift():* slice(int?,int?):Array some(Function,*?):Boolean sort(...):Array
      sortOn(*,*?):Array splice(...):Array toLocaleString():String toString():String unshift(...):uint`,
    accessors: 'length:uint',
    static: {
      constants: 'CASEINSENSITIVE:uint DESCENDING:uint NUMERIC:uint RETURNINDEXEDARRAY:uint UNIQUESORT:uint',
      methods: 'from(*):Array bind(*):Array',
    },
  },
  Boolean: { final: true, new: '*?', methods: 'toString():String valueOf():Boolean Boolean(*?):Boolean' },
  int: {
    final: true,
    new: '*?',
    methods: `${numberText} valueOf():int int(*?):int`,
    static: { constants: numberLimits('int') },
  },
  uint: {
    final: true,
    new: '*?',
    methods: `${numberText} valueOf():uint uint(*?):uint`,
    static: { constants: numberLimits('uint') },
  },
  Number: {
    final: true,
    new: '*?',
    methods: `${numberText} valueOf():Number Number(*?):Number`,
    static: {
      constants: `E:Number LN10:Number LN2:Number LOG10E:Number LOG2E:Number PI:Number SQRT1_2:Number SQRT2:Number
        ${numberLimits('Number')} NaN:Number NEGATIVE_INFINITY:Number POSITIVE_INFINITY:Number`,
      methods: `abs(Number):Number acos(Number):Number asin(Number):Number atan(Number):Number atan2(Number,Number):Number
        ceil(Number):Number cos(Number):Number exp(Number):Number floor(Number):Number log(Number):Number
        max(Number?,Number?,...):Number min(Number?,Number?,...):Number pow(Number,Number):Number random():Number
        round(Number):Number sin(Number):Number sqrt(Number):Number tan(Number):Number`,
    },
  },
  String: {
    final: true,
    new: '*?',
    fields: 'length:int',
    methods: `charAt(Number?):String charCodeAt(Number?):Number concat(...):String indexOf(String?,Number?):int
      lastIndexOf(String?,Number?):int localeCompare(*?):int match(*?):Array replace(*?,*?):String search(*?):int
      slice(Number?,Number?):String split(*?,*?):Array substr(Number?,Number?):String substring(Number?,Number?):String
      toLocaleLowerCase():String toLocaleUpperCase():String toLowerCase():String toUpperCase():String valueOf():String
      trim():String String(*?):String`,
    static: { methods: 'fromCharCode(...):String' },
  },
  Function: {
    dynamic: true,
    fields: 'length:int prototype:Object',
    methods: `__bind(*,...):Function __registerBound():Boolean __unregisterBound():Boolean apply(*?,*?):* call(*?,...):*
      toString():String`,
  },
  Map: {
    fields: 'size:Number',
    methods: `clear():void delete(*):Boolean entries():* forEach(Function,*?):void get(*):* has(*):Boolean keys():*
      set(*,*):Map values():*`,
  },
  Date: {
    dynamic: true,
    new: '*?,*?,*?,*?,*?,*?,*?',
    methods: `${[...reads, ...writes].join(' ')} getTime():Number setTime(*?):Number getTimezoneOffset():Number
      toDateString():String toJSON(String):* toLocaleDateString():String toLocaleString():String toLocaleTimeString():String
      toString():String toTimeString():String toUTCString():String valueOf():Number Date(*?):String`,
    accessors: `${datePartNames.flatMap(name => [`${name}:Number`, `${name}UTC:Number`]).join(' ')} time:Number
      timezoneOffset:Number`,
    static: { methods: 'parse(*):Number UTC(*,*,*?,*?,*?,*?,*?,...):Number' },
  },
  Error: {
    dynamic: true,
    new: '*?,*?',
    fields: 'message:String name:String',
    getters: 'errorID:int',
    methods: 'getStackTrace():String toString():String Error(*?,*?):Error',
    static: { methods: 'throwError(Class,uint):* getErrorMessage(int):String' },
  },

  WebGLShaderPrecisionFormat: { fields: 'rangeMin:int rangeMax:int precision:int' },
  WebGLActiveInfo: { fields: 'name:String size:int type:uint' },
  navigator: variable('Navigator'),
  Navigator: {
    fields: `appCodeName:String appName:String appVersion:String browserLanguage:String cookieEnabled:Boolean
      doNotTrack:String geolocation:Object hardwareConcurrency:int language:String languages:Array maxTouchPoints:int
      mimeTypes:Object onLine:Boolean platform:String plugins:Object product:String userAgent:String userLanguage:String
      vendor:String`,
    methods: 'getGamepads():Array vibrate(*):Boolean',
  },
  console: variable('Console'),
  Console: {
    methods: `assert(...):void clear():void count(String?):void debug(...):void dir(*):void error(...):void group(...):void
      groupCollapsed(...):void groupEnd():void info(...):void log(...):void time(String?):void timeEnd(String?):void
      trace(...):void warn(...):void`,
  },
  EventTarget: {
    kind: 'interface',
    bases: undefined,
    methods: `addEventListener(String,Function,*?):void removeEventListener(String,Function,*?):void
      dispatchEvent(Object):Boolean`,
  },
  XMLHttpRequest: {
    implements: ['EventTarget'],
    fields: `onreadystatechange:Function readyState:int response:* responseText:String responseType:String responseURL:String
      responseXML:Object status:int statusText:String timeout:uint withCredentials:Boolean`,
    methods: `abort():void getAllResponseHeaders():String getResponseHeader(String):String open(String,String,Boolean?):void
      overrideMimeType(String):void send(*?):void setRequestHeader(String,String):void`,
  },
  ActiveXObject: { methods: 'GetVariable(String):String' },
  performance: variable('Performance'),
  Performance: { fields: 'timeOrigin:Number', methods: 'now():Number' },
  window: variable('Window'),
  self: variable('Window'),
  globalThis: variable('Window'),
  Window: {
    implements: ['EventTarget'],
    fields: `asc:* global:* ${errors} Object Array Boolean int uint Number String Class Function Map Set WeakMap Date Math JSON
      RegExp Promise Proxy Reflect Symbol Intl Infinity:Number NaN:Number ${functions} ArrayBuffer DataView Uint8Array
      Uint8ClampedArray Int8Array Uint16Array Int16Array Uint32Array Int32Array Float32Array Float64Array TextDecoder
      TextEncoder Blob File FileReader FormData Image Audio AudioContext webkitAudioContext DOMParser XMLHttpRequest WebSocket
      WebAssembly ActiveXObject URL Element HTMLElement HTMLCanvasElement HTMLInputElement Node CanvasRenderingContext2D
      WebGLRenderingContext WebGL2RenderingContext window:Window self:Window document:Document navigator:Navigator
      console:Console performance:Performance location:Object history:Object screen:Object localStorage:Object
      indexedDB:Object parent:Window top:Window devicePixelRatio:Number innerWidth:Number innerHeight:Number
      requestAnimationFrame:Function cancelAnimationFrame:Function onerror:Function`,
    methods: 'getComputedStyle(Element,String?):Object getSelection():Object open(String?,String?,String?):Window',
  },
  document: variable('Document'),
  Document: {
    fields: `activeElement:HTMLElement baseURI:String body:HTMLElement cookie:String documentElement:HTMLElement
      head:HTMLElement hidden:Boolean readyState:String title:String`,
    methods: `createElement(String):HTMLElement execCommand(String):Boolean getElementById(String):HTMLElement
      getElementsByTagName(String):NodeList`,
  },
  HTMLElement: {
    bases: ['Element', 'Object'],
    fields: 'style:Object tabIndex:int',
    methods: 'blur():void click():void focus():void',
  },
  HTMLCanvasElement: {
    bases: ['HTMLElement', 'Element', 'Object'],
    methods: 'getContext(String,Object?):Object toDataURL(String?,Number?):String',
  },
  CanvasRenderingContext2D: {
    fields: `canvas:HTMLCanvasElement direction:String fillStyle:* filter:String font:String globalAlpha:Number
      globalCompositeOperation:String imageSmoothingEnabled:Boolean lineCap:String lineDashOffset:Number lineJoin:String
      lineWidth:Number miterLimit:Number shadowBlur:Number shadowColor:String shadowOffsetX:Number shadowOffsetY:Number
      strokeStyle:* textAlign:String`,
    methods: `arc arcTo beginPath bezierCurveTo clearRect clip closePath createImageData:Object
      createLinearGradient:CanvasGradient createPattern:CanvasPattern createRadialGradient:CanvasGradient drawFocusIfNeeded
      drawImage ellipse fill fillRect fillText getImageData:Object getLineDash:Array getTransform:DOMMatrix
      isPointInPath:Boolean isPointInStroke:Boolean lineTo measureText:TextMetrics moveTo putImageData quadraticCurveTo rect
      resetTransform restore rotate save scale setLineDash setTransform stroke strokeRect strokeText transform translate`,
  },
  TextMetrics: { fields: 'width:Number' },
  DOMMatrix: { fields: 'a:Number b:Number c:Number d:Number e:Number f:Number' },
} satisfies Record<string, TopLevelRecord>);
