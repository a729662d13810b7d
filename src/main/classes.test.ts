/*
 * Checks the registered classes against the tables that `getClassInfo` answers from. The import of
 * `./classes` registers them as a side effect, before anything below runs. Some tests walk
 * `registrations` itself; the others share `classes`, the part of the `named` list whose tables
 * say that they are classes. For these, `sidesOf` pairs the class and a fresh object of it with
 * the table of its members, and `attempt` turns whatever is thrown into a value. So a test gathers
 * all offenders in a list and compares that once, and a failure names every one of them.
 */
import { expect, test, vi } from 'vitest';
import { dynamicNames } from '../core/utils/amf/serialMembers';
import { DisplayObject } from '../display/DisplayObject';
import { definitionOf, gameHash, registrations, type Class } from '../kernel/class';
import { getClassInfo, type ClassInfo, type Member, type Traits } from '../kernel/classInfo';
import { keysOf } from '../kernel/iteration';
import { is, type Type } from '../kernel/types';
import './classes';

/** The types that the members of one side speak of. */
const typesOf = ({ c, v = [], m = [], a = [] }: Traits): (string | undefined)[] => [
  ...(c ?? []).map(({ t }) => t),
  ...[...v, ...m, ...a].flatMap(({ t, r, p = [] }) => [t, r, ...p.map(parameter => parameter.t)]),
];

// Most classes that only answer name their types in tables, where no compiler sees a slip.
test('reflection only speaks of classes that there are', () => {
  // A name without a table yields an empty object here and adds nothing, so this test does not
  // notice a class that has no reflection at all. It only judges the tables that exist.
  const missing = [...registrations.values()].flatMap(({ name }) => {
    const { fa, tr, pr } = getClassInfo(name) ?? {};
    // Both tables of the class itself and both of its objects are read, and a side that is absent
    // is skipped.
    const types = [fa?.tr, fa?.pr, tr, pr].flatMap(side => (side ? typesOf(side) : []));
    // Only names with a package are looked up. `int`, `*` and the undefined that `typesOf` gives
    // for a member without a type or result pass. A type `flash.net::Gone` in the table of
    // `flash.net::NetGroup` would be reported as `flash.net::NetGroup: flash.net::Gone`.
    return types.filter(type => type?.includes('::') && !definitionOf(type)).map(type => `${name}: ${type}`);
  });
  expect(missing).toEqual([]);
});

// It would only fail once a clip comes back: a timeline then has its constructor run again on the same object.
test('no class that a movie places has `#private` members, nor any that it extends', () => {
  // The inner loop climbs from each display class through the constructors that it extends. It
  // ends at `Function.prototype`, which has no `prototype` of its own. Bases beyond
  // `DisplayObject` are taken in too, and the set keeps a base that many classes share just once.
  const classes = new Set<Class>();
  for (const cls of registrations.keys() as Iterable<Class>)
    if (cls.prototype instanceof DisplayObject)
      for (let base = cls; base.prototype; base = Object.getPrototypeOf(base)) classes.add(base);
  // With an empty set the check below would pass without having looked at anything, so the number
  // of classes has to be plausible first.
  expect(classes.size).toBeGreaterThan(100);
  // The source text of a class holds its own body but not those of its bases, which is why the
  // bases had to be collected as well. Only uses through `this.#` are found.
  const found = [...classes].filter(cls => Function.prototype.toString.call(cls).includes('this.#'));
  expect(found.map(({ name }) => name)).toEqual([]);
});

/** What content for applications, phones, groups of players and threads names, package by package. */
const named = `
NativeProcess.as$130 InboundPipe
NativeProcess.as$131 OutboundPipe
flash.accessibility AccessibilityImplementation
flash.automation ActionGenerator AutomationAction Configuration KeyboardAutomationAction MouseAutomationAction StageCapture
flash.automation StageCaptureEvent
flash.compiler.embed EmbeddedMovieClip
flash.concurrent Condition Mutex
flash.crypto generateRandomBytes
flash.data EncryptedLocalStore SQLCollationType SQLColumnNameStyle SQLColumnSchema SQLConnection SQLIndexSchema SQLMode
flash.data SQLResult SQLSchema SQLSchemaResult SQLStatement SQLTableSchema SQLTransactionLockType SQLTriggerSchema
flash.data SQLViewSchema
flash.debug cacheDisplayObject cacheGraphics debugFlags noCacheGraphics renderAtlas renderBatch renderDebug renderDraw
flash.desktop Clipboard ClipboardFormats ClipboardTransferMode DockIcon FilePromiseManager FilePromiseWrapper Icon
flash.desktop IFilePromise InteractiveIcon InvokeEventReason JSClipboard MacFilePromiseWrapper NativeApplication
flash.desktop NativeDragActions NativeDragManager NativeDragOptions NativeProcess NativeProcessStartupInfo NativeWindowIcon
flash.desktop NotificationType SystemIdleMode SystemTrayIcon Updater
flash.display NativeMenu NativeMenuItem NativeWindow NativeWindowDisplayState NativeWindowInitOptions NativeWindowRenderMode
flash.display NativeWindowResize NativeWindowSystemChrome NativeWindowType PixelSnapping PNGEncoderOptions RenderingMode
flash.errors SQLError SQLErrorOperation
flash.events BrowserInvokeEvent FileListEvent HTMLUncaughtScriptExceptionEvent InvokeEvent LocationChangeEvent NativeDragEvent
flash.events NativeProcessExitEvent NativeWindowBoundsEvent NativeWindowDisplayStateEvent SQLErrorEvent SQLEvent
flash.events SQLUpdateEvent StorageVolumeChangeEvent
flash.filesystem File FileMode FileStream StorageVolume StorageVolumeInfo
flash.html __HTMLScriptArray __HTMLScriptFunction __HTMLScriptObject ControlInitializationError HTMLBitmap HTMLHistoryItem
flash.html HTMLHost HTMLLoader HTMLPDFCapability HTMLPopupWindow HTMLSWFCapability HTMLWindowCreateOptions ResourceLoader
flash.html.script Package PropertyEnumHelper
flash.media AudioDecoder AudioDeviceManager AudioOutputChangeReason AudioPlaybackMode AVABRParameters AVABRProfileInfo
flash.media AVCaptionStyle AVCuePoint AVInsertionResult AVNetworkingParams AVPeriodInfo AVPlayState AVResult AVSegmentedSource
flash.media AVSource AVStream AVTagData AVTimeline AVTrackInfo AVURLLoader AVURLStream Camera CameraPosition CameraRoll
flash.media CameraRollBrowseOptions CameraUI H264Level H264Profile H264VideoStreamSettings ID3Info InputMediaStream
flash.media MediaPromise MediaType Microphone MicrophoneEnhancedMode MicrophoneEnhancedOptions scanHardware StageVideo
flash.media StageVideoAvailability StageVideoAvailabilityReason StageWebView StageWebViewImpl VideoStreamSettings
flash.net DatagramSocket GroupSpecifier InterfaceAddress IPVersion LocalConnection NetConnection NetGroup NetGroupInfo
flash.net NetGroupReceiveMode NetGroupReplicationStrategy NetGroupSendMode NetGroupSendResult NetMonitor NetworkInfo
flash.net NetworkInterface ServerSocket URLRequestDefaults
flash.net.dns AAAARecord ARecord DNSResolver MXRecord PTRRecord ResourceRecord SRVRecord
flash.notifications NotificationStyle RemoteNotifier RemoteNotifierSubscribeOptions
flash.permissions PermissionStatus
flash.printing PaperSize PrintJob PrintJobOptions PrintJobOrientation PrintMethod PrintUIOptions
flash.profiler profile showRedrawRegions Telemetry
flash.sampler ClassFactory clearSamples DeleteObjectSample getGetterInvocationCount getInvocationCount getLexicalScopes
flash.sampler getMasterString getMemberNames getSampleCount getSamples getSavedThis getSetterInvocationCount getSize
flash.sampler isGetterSetter NewObjectSample pauseSampling Sample sampleInternalAllocs ScriptMember ScriptSampler
flash.sampler setSamplerCallback StackFrame startSampling stopSampling
flash.security AVMPlusDigest CertificateStatus CryptContext IURIDereferencer ReferencesValidationSetting
flash.security RevocationCheckSettings SignatureStatus SignerTrustSettings X500DistinguishedName X509Certificate
flash.security XMLCanonicalizer XMLSignatureEnvelopedTransformer XMLSignatureValidator
flash.sensors Accelerometer DeviceRotation Geolocation
flash.system ApplicationInstaller ApplicationInstallerMode MessageChannel MessageChannelState SystemUpdater SystemUpdaterType
flash.system Worker WorkerDomain WorkerState`
  .trim()
  .split('\n')
  .flatMap(line => {
    // The first word of a line is the package and the rest are names in it: `flash.concurrent
    // Condition Mutex` becomes `flash.concurrent::Condition` and `flash.concurrent::Mutex`. A
    // package with more names than fit simply begins another line. Words must be parted by exactly
    // one space, as a second one would make an empty name.
    const [pack, ...names] = line.trim().split(' ');
    return names.map(name => `${pack}::${name}`);
  });

/**
 * Functions such as `flash.crypto::generateRandomBytes` are no classes and drop out here; only the
 * test that looks up all of `named` covers them. The filter keeps the order of the list, and
 * `abstract` and `withoutValue` are compared in that order, so a new name there has to stand where
 * it stands in `named`.
 */
const classes = named.filter(name => getClassInfo(name)?.t === 'class');

/** These can't be made without the platform that they belong to, nor can a class of constants that refuses it. */
const abstract = [
  'flash.desktop::ClipboardTransferMode',
  'flash.desktop::FilePromiseWrapper',
  'flash.display::NativeWindow',
  'flash.html::__HTMLScriptFunction',
  'flash.html::__HTMLScriptObject',
  'flash.html::HTMLBitmap',
  'flash.html::HTMLLoader',
  'flash.html::ResourceLoader',
];

/**
 * Runs something that may throw and hands back the outcome: `value` when it returns, `error` when
 * it throws. Callers test whether `error` is truthy, and a run that returns undefined looks the
 * same as one without any outcome.
 */
const attempt = (run: () => unknown): { value?: any; error?: any } => {
  try {
    return { value: run() };
  } catch (error) {
    return { error };
  }
};
/** An object of the class, made with as little as it takes. */
const make = (name: string, { fa }: ClassInfo): any =>
  new (definitionOf<new (...values: unknown[]) => object>(name)!)(
    ...(fa.tr.c ?? []).map(({ t }) => (t === 'String' ? 'a' : null)),
  );

/** The public members of a class and of an object of it, each with whom to ask for them. */
function sidesOf(name: string): [target: any, traits: Traits][] {
  // Only names from `classes` come here, so there is a table for each.
  const info = getClassInfo(name)!;
  // The class as a value goes with `tr`, the members asked of the class itself, and an object goes
  // with `fa.tr`.
  const sides: [any, Traits][] = [[definitionOf(name), info.tr ?? {}]];
  // For a name in `abstract` there is only the class side, since `make` would throw. Any other
  // class that can't be made throws right here and fails the calling test. Each call makes a new
  // object, so nothing that one test sets is seen by the next.
  return abstract.includes(name) ? sides : [...sides, [make(name, info), info.fa.tr]];
}

/**
 * It extends no registered class, so a place that asks for a certain one has to refuse it.
 */
class Stranger {}
/** Types that take every object. Events only come from dispatchers, which have seen to it. */
const isOpen = (type: string): boolean =>
  /^(\*|Object|Function|Class|String|Boolean|int|uint|Number|flash\.events::\w+)$/.test(type);

test('content finds every class and function that it names', () => {
  // This goes over `named` and not `classes`, so functions and names without a table are looked up
  // too.
  expect(named.filter(name => !definitionOf(name))).toEqual([]);
  // The filter keeps the classes whose making throws. Comparing them with the whole of `abstract`
  // works both ways: a class that stops being constructible fails the test, and so does one in the
  // list that has become constructible.
  expect(classes.filter(name => attempt(() => make(name, getClassInfo(name)!)).error)).toEqual(abstract);
  // The entries of `d` called `Event` describe what a class dispatches, as pairs of key `k` and
  // value `v`.
  const events = classes.flatMap(name => (getClassInfo(name)!.fa.tr.d ?? []).filter(({ n }) => n === 'Event'));
  // The pair with the key `type` holds the name of the event's class. An entry without such a pair
  // throws here, which fails the test as well.
  expect(events.filter(({ v }) => !definitionOf(v!.find(({ k }) => k === 'type')!.v))).toEqual([]);
});

test('an object of another class is refused, even where nothing happens', () => {
  // Holds each place that let the stranger in, as the name of the class or member and the type
  // that it asks for.
  const accepted: string[] = [];
  /** Calls with a stranger in each place that asks for a certain class. */
  const check = (name: string, types: readonly string[], call: (...values: unknown[]) => unknown): void =>
    types.forEach((type, at) => {
      // One place at a time gets the stranger while all others get null, so an error can be traced
      // to that place. For the types `int` and `flash.net::NetGroup`, place 0 is open and counts
      // as refused without a call, and place 1 calls with null and the stranger. Only error 1034,
      // the failed type coercion, is a refusal: a call that returns, or that fails for another
      // reason, counts as accepted.
      const { error } = isOpen(type) ? { error: { errorID: 1034 } } : attempt(() => call(...types.map((_, i) => (i === at ? new Stranger() : null)))); // prettier-ignore
      if (error?.errorID !== 1034) accepted.push(`${name}: ${type}`);
    });
  for (const name of classes) {
    const cls = definitionOf<new (...values: unknown[]) => object>(name)!;
    // Constructors are tried for the names in `abstract` as well. Where one of them asks for a
    // certain class, the type error has to come before its refusal to be made.
    check(name, getClassInfo(name)!.fa.tr.c?.map(({ t }) => t) ?? [], (...values) => new cls(...values));
    // All calls for one side go to the same object, methods before accessors. A `writeonly`
    // accessor is always set. A `readwrite` one is set only if reading it gives something other
    // than undefined; a getter that throws counts as undefined here, so its setter is left alone.
    // Accessors with any other access are not set at all.
    for (const [target, { m = [], a = [] }] of sidesOf(name)) {
      // What is only declared can't even be read.
      for (const { n, p = [] } of m)
        if (!attempt(() => target[n] as unknown).error)
          check(`${name}.${n}`, p.map(({ t }) => t), (...values) => target[n](...values)); // prettier-ignore
      for (const { n, t, a: access } of a)
        if (
          access === 'writeonly' ||
          (access === 'readwrite' && attempt(() => target[n] as unknown).value !== undefined)
        )
          check(`${name}.${n}`, [t!], value => (target[n] = value));
    }
  }
  expect(accepted).toEqual([]);
});

/** The members that have no value at all, which content tells from null and false. */
const withoutValue = `
NativeProcess.as$130::InboundPipe bytesAvailable objectEncoding endian
NativeProcess.as$131::OutboundPipe objectEncoding endian
flash.automation::Configuration testAutomationConfiguration deviceConfiguration
flash.automation::StageCapture fileNameBase clipRect captureSource capturePTS
flash.data::EncryptedLocalStore isSupported
flash.data::SQLStatement sqlConnection itemClass
flash.debug::debugFlags renderAtlasIndex
flash.desktop::DockIcon bitmaps width height menu
flash.desktop::NativeDragManager dropAction isDragging dragInitiator isSupported
flash.desktop::NativeProcess running standardInput standardOutput standardError
flash.desktop::NativeWindowIcon bitmaps width height
flash.desktop::SystemTrayIcon bitmaps width height tooltip menu
flash.display::NativeWindowInitOptions systemChrome transparent type minimizable maximizable resizable owner renderMode
flash.media::AudioDeviceManager isSupported deviceNames selectedDeviceIndex
flash.media::CameraRoll supportsAddBitmapData supportsBrowseForImage permissionStatus
flash.media::CameraRollBrowseOptions width height origin
flash.media::CameraUI isSupported permissionStatus
flash.media::InputMediaStream bytesAvailable endian objectEncoding
flash.media::MediaPromise mediaType relativePath
flash.net::DatagramSocket isSupported connected bound localAddress localPort remoteAddress remotePort
flash.net::NetGroup replicationStrategy estimatedMemberCount neighborCount receiveMode
flash.net::ServerSocket isSupported localAddress localPort
flash.net.dns::DNSResolver isSupported
flash.notifications::RemoteNotifier supportedNotificationStyles
flash.notifications::RemoteNotifierSubscribeOptions notificationStyles
flash.printing::PrintJob paperHeight paperWidth pageHeight pageWidth orientation
flash.sampler::NewObjectSample object
flash.sensors::DeviceRotation isSupported muted`;

test('a member has a value of its type, null, or none at all', () => {
  // Takes members whose value contradicts their type, while `without` takes those that read as
  // undefined. Both are filled in one pass and judged at the end.
  const wrong: string[] = [];
  const without = new Map<string, string[]>();
  vi.stubGlobal('navigator', { userAgent: 'Browser/1' });
  // The class side comes before the object side, and variables before accessors. That gives the
  // order of the members within a line of `withoutValue`.
  for (const name of classes)
    for (const [target, { a = [], v = [] }] of sidesOf(name))
      for (const { n, t, a: access } of [...v, ...a]) {
        // What can only be written is never read; it is treated like a getter that throws.
        const { value, error } = access === 'writeonly' ? { error: true } : attempt(() => target[n] as unknown);
        // A getter that throws has no value to judge, so it lands in neither list.
        if (error) continue;
        // These four types can't hold null, while every other type may.
        const isNumberOrBoolean = /^(Boolean|int|uint|Number)$/.test(t!);
        // Setting a name again keeps its place in the map, so members of both sides end up in one
        // line. Null is wrong only for the four types above: null in an `int` is reported, null in
        // a `String` passes. Any other value must pass `is` for its type, except under `*`, which
        // takes everything.
        if (value === undefined) without.set(name, [...(without.get(name) ?? []), n]);
        else if (value === null ? isNumberOrBoolean : t !== '*' && !is(value, definitionOf<Type>(t!)!))
          wrong.push(`${name}.${n}: ${t} is ${value}`);
      }
  expect(wrong).toEqual([]);
  // Each line is built with its line break in front, just as the expected text begins with one and
  // ends without. A member that gains a value changes the text as much as one that loses it, and
  // the list has to follow.
  expect([...without].map(([name, members]) => `\n${name} ${members.join(' ')}`).join('')).toBe(withoutValue);
});

// Each list names the methods first and then the accessors. Line breaks count as spaces, so a list
// may wrap anywhere.
test.each([
  ['flash.filesystem::StorageVolume', 'rootDirectory name drive isWritable isRemovable fileSystemType'],
  [
    'flash.media::StageWebView',
    `loadURL loadString stop reload historyBack historyForward dispose assignFocus drawViewPortToBitmapData toString
    isHistoryBackEnabled isHistoryForwardEnabled location title viewPort stage mediaPlaybackRequiresUserAction`,
  ],
  ['flash.net::ServerSocket', 'bind close listen localAddress localPort listening bound'],
  [
    'flash.net::NetGroup',
    `close addHaveObjects removeHaveObjects addWantObjects removeWantObjects writeRequestedObject denyRequestedObject
    convertPeerIDToGroupAddress post sendToNearest sendToNeighbor sendToAllNeighbors addNeighbor addMemberHint
    replicationStrategy estimatedMemberCount neighborCount receiveMode info localCoverageFrom localCoverageTo`,
  ],
  [
    'flash.security::XMLSignatureValidator',
    `addCertificate verify uriDereferencer useSystemTrustStore revocationCheckSetting referencesValidationSetting
    referencesStatus digestStatus identityStatus validityStatus signerTrustSettings signerExtendedKeyUsages signerCN signerDN`,
  ],
  [
    'flash.security::CryptContext',
    `VerifySigASync VerifySigSync setSignerCert setSignerCertDN addChainBuildingCertBase64 addChainBuildingCertRaw
    addTimestampingRootRaw addCRLRevEvidenceBase64 addCRLRevEvidenceRaw verifyTimestamp HasValidVerifySession getDataTBVStatus
    getIDStatus getOverallStatus useSystemTrustStore getUseSystemTrustStore setRevCheckSetting getRevCheckSetting
    setTimestampRevCheckSetting getTimestampRevCheckSetting useCodeSigningValidationRules getSignerTrustFlags
    getSignerTrustSettings getSignerExtendedKeyUsages getPublicKey getSignerIDSummary getIDSummaryFromSigChain signerCN signerDN
    signerValidEnd verificationTime`,
  ],
])('the members of %s come in their order', (name, members) => {
  // Variables in `v` are not compared, only methods and accessors of an object.
  const { m = [], a = [] } = getClassInfo(name)!.fa.tr;
  expect([...m, ...a].map(({ n }) => n)).toEqual(members.split(/\s+/));
});

test('loops and stored objects leave out what the runtime keeps in an object', () => {
  // Whatever the constructors below print is swallowed.
  vi.spyOn(console, 'log').mockReturnValue();
  const found = [...registrations].flatMap(([cls, { name, kind }]) => {
    // The elements of XML are its own. Nobody gets to see what shaders are translated with.
    if (kind !== 'class' || name === 'XML' || name.includes('.agal::')) return [];
    // Each class is made without arguments. One that throws at that leaves undefined and is passed
    // over, so the test speaks only for classes that can be made this way.
    const object = attempt(() => new (cls as new () => object)()).value as object | undefined;
    // The first part is what a loop goes through and the second what storing takes along as
    // dynamic members. A name found in both is listed twice. If either throws, the class is passed
    // over.
    const keys = object && attempt(() => [...keysOf(object), ...dynamicNames(object)] as string[]).value;
    return keys?.length ? `${name}: ${keys.join(' ')}` : [];
  });
  expect(found).toEqual([]);
});

/**
 * One line of text lets a pattern check the order of neighbours. A missing table gives an empty
 * text, which none of the patterns below match.
 */
const namesOf = (members: Member[] = []): string => members.map(({ n }) => n).join(' ');

test('reflection keeps the order of members, also of those that a function makes or a base brings', () => {
  // The pattern fixes the beginning, the end and the order of two groups between them. What stands
  // in the gaps is left free.
  const { fa: mission } = getClassInfo(`${gameHash}.Game.System.Battle::BattleMission`)!;
  expect(namesOf(mission.tr.m)).toMatch(
    /^destroy init initTutorial initMission01 .* initMission12 initQuest01 .* update$/,
  );
  // Only the end of the list is fixed here, and the space in front of `vx` demands that at least
  // one other variable precede it.
  const { fa: stone } = getClassInfo(`${gameHash}.Game.System.Object_::Stone`)!;
  expect(namesOf(stone.pr!.v)).toMatch(/ vx vy vr speed friction gravity hit hitDelay hitMax$/);
  // This list is compared whole, so any added variable has to be entered here.
  const { fa: stick } = getClassInfo('com.quillfenlab.models.controls::JoystickModel')!;
  expect(namesOf(stick.tr.v)).toBe('angle x y viewAngle viewDistance verticalMove horizontalMove');
});
