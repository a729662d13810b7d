/*
 * Checks the event classes through two tables, looking each class up by its name instead of
 * importing it. The first table covers events that print their own properties, the second those
 * that print as plain events. For each row a test builds an event, compares its text or properties
 * with the row, then clones it and checks what the clone keeps. A new class is covered by adding a
 * row to the table that fits how it prints.
 */
import { expect, test } from 'vitest';
import { Rectangle } from '../core/geom/Rectangle';
import { definitionOf } from '../kernel/class';
import { Error } from '../kernel/errors';
import { Event } from './Event';

// Vite expands the patterns, and `eager` imports each matching module at once, before the tests
// run. This makes the classes known to `definitionOf`, which finds them by name. A module whose
// file name ends in neither Event.ts nor Events.ts is not loaded here, so its classes may be
// missing from the lookup.
import.meta.glob(['./**/*Event.ts', './**/*Events.ts'], { eager: true });
/**
 * The rows pass arguments of many shapes and read properties by name, so the constructor and the
 * instance are typed loosely. A wrong argument in a row therefore shows up when the test runs and
 * not when it is type-checked.
 */
type AnyEvent = new (...values: any[]) => Event & Record<string, any>;
/**
 * Adds the package to the short name: 'SQLEvent' is looked up as 'flash.events::SQLEvent'. The
 * cast is unchecked, so a misspelt name in a table is not caught by the type checker.
 */
const classOf = (name: string): AnyEvent => definitionOf(`flash.events::${name}`) as AnyEvent;

/** Class, text of an event with a type only, further arguments, what the text shows of them. */
const cases: [name: string, bare: string, given: unknown[], shown: string][] = [
  ['Event', 'bubbles=false cancelable=false eventPhase=2', [], ''],
  ['TextEvent', 'bubbles=false cancelable=false eventPhase=2 text=""', ['a'], 'text="a"'],
  ['ErrorEvent', 'bubbles=false cancelable=false eventPhase=2 text="" errorID=0', ['a', 5.5], 'text="a" errorID=5'],
  [
    'AsyncErrorEvent',
    'bubbles=false cancelable=false text="" error=null',
    ['a', new Error('b', 1009)],
    'text="a" error=Error: b',
  ],
  ['IOErrorEvent', 'bubbles=false cancelable=false eventPhase=2 text=""', ['a', 5], 'text="a"'],
  ['SecurityErrorEvent', 'bubbles=false cancelable=false eventPhase=2 text=""', ['a', 5], 'text="a"'],
  [
    'FocusEvent',
    'bubbles=true cancelable=false eventPhase=2 relatedObject=null shiftKey=false keyCode=0 direction="none"',
    [null, 1, 65.5, 'left'],
    'relatedObject=null shiftKey=true keyCode=65 direction="left"',
  ],
  [
    'ContextMenuEvent',
    'bubbles=false cancelable=false eventPhase=2 mouseTarget=null contextMenuOwner=null',
    [null, null],
    'mouseTarget=null contextMenuOwner=null',
  ],
  [
    'KeyboardEvent',
    'bubbles=true cancelable=false eventPhase=2 charCode=0 keyCode=0 keyLocation=0 ctrlKey=false altKey=false shiftKey=false',
    [-1, 65.7, 1, true, false, true],
    'charCode=4294967295 keyCode=65 keyLocation=1 ctrlKey=true altKey=false shiftKey=true',
  ],
  [
    'MouseEvent',
    'bubbles=true cancelable=false eventPhase=2 localX=NaN localY=NaN stageX=NaN stageY=NaN relatedObject=null ctrlKey=false altKey=false shiftKey=false buttonDown=false delta=0 commandKey=false controlKey=false clickCount=0',
    [1, '2', null, true, false, true, false, 3.5, true, false, 2],
    'localX=1 localY=2 stageX=0 stageY=0 relatedObject=null ctrlKey=true altKey=false shiftKey=true buttonDown=false delta=3 commandKey=true controlKey=false clickCount=2',
  ],
  [
    'TouchEvent',
    'bubbles=true cancelable=false eventPhase=2 touchPointID=0 isPrimaryTouchPoint=false localX=NaN localY=NaN stageX=NaN stageY=NaN sizeX=NaN sizeY=NaN pressure=NaN relatedObject=null ctrlKey=false altKey=false shiftKey=false commandKey=false controlKey=false timestamp=NaN touchIntent=null isTouchPointCanceled=false',
    [1.5, true, 2, 3, 4, 5, 6, null, true, false, true, false, true, 7, 'pen', null, true],
    'touchPointID=1 isPrimaryTouchPoint=true localX=2 localY=3 stageX=0 stageY=0 sizeX=4 sizeY=5 pressure=6 relatedObject=null ctrlKey=true altKey=false shiftKey=true commandKey=false controlKey=true timestamp=7 touchIntent="pen" isTouchPointCanceled=true',
  ],
  [
    'GestureEvent',
    'bubbles=true cancelable=false phase=null localX=0 localY=0 stageX=0 stageY=0 ctrlKey=false altKey=false shiftKey=false',
    ['end', 1, 2, true, false, true],
    'phase="end" localX=0 localY=0 stageX=0 stageY=0 ctrlKey=true altKey=false shiftKey=true',
  ],
  [
    'TransformGestureEvent',
    'bubbles=true cancelable=false phase=null localX=0 localY=0 stageX=0 stageY=0 scaleX=1 scaleY=1 rotation=0 offsetX=0 offsetY=0 ctrlKey=false altKey=false shiftKey=false',
    ['end', 1, 2, 3, 4, 5, 6, 7, true, false, true],
    'phase="end" localX=0 localY=0 stageX=0 stageY=0 scaleX=3 scaleY=4 rotation=5 offsetX=6 offsetY=7 ctrlKey=true altKey=false shiftKey=true',
  ],
  [
    'PressAndTapGestureEvent',
    'bubbles=true cancelable=false phase=null localX=0 localY=0 tapLocalX=0 tapLocalY=0 ctrlKey=false altKey=false shiftKey=false',
    ['end', 1, 2, 3, 4, true, false, true],
    'phase="end" localX=0 localY=0 tapLocalX=0 tapLocalY=0 ctrlKey=true altKey=false shiftKey=true',
  ],
  [
    'ScreenMouseEvent',
    'bubbles=false cancelable=false screenX=NaN screenY=NaN ctrlKey=false altKey=false shiftKey=false buttonDown=false commandKey=false controlKey=false',
    [1, 2, true, false, true, false, true, false],
    'screenX=1 screenY=2 ctrlKey=true altKey=false shiftKey=true buttonDown=false commandKey=true controlKey=false',
  ],
  [
    'IMEEvent',
    'bubbles=false cancelable=false eventPhase=2 text="" imeClient=null',
    ['a', null],
    'text="a" imeClient=null',
  ],
  [
    'SoftKeyboardEvent',
    'bubbles=false cancelable=false relatedObject=null triggerType=null',
    [null, 'userTriggered'],
    'relatedObject=null triggerType="userTriggered"',
  ],
  ['TimerEvent', 'bubbles=false cancelable=false eventPhase=2', [], ''],
  [
    'ProgressEvent',
    'bubbles=false cancelable=false eventPhase=2 bytesLoaded=0 bytesTotal=0',
    [10, '20'],
    'bytesLoaded=10 bytesTotal=20',
  ],
  [
    'HTTPStatusEvent',
    'bubbles=false cancelable=false eventPhase=2 status=0 redirected=false responseURL=null',
    [404.9, 1],
    'status=404 redirected=true responseURL=null',
  ],
  ['NetStatusEvent', 'bubbles=false cancelable=false info=null', ['a'], 'info="a"'],
  ['DataEvent', 'bubbles=false cancelable=false eventPhase=2 data=""', ['a'], 'data="a"'],
  [
    'FullScreenEvent',
    'bubbles=false cancelable=false eventPhase=2 fullScreen=false interactive=false',
    [true, false],
    'fullScreen=true interactive=false',
  ],
  [
    'StageOrientationEvent',
    'bubbles=false cancelable=false eventPhase=2 beforeOrientation=null afterOrientation=null',
    ['portrait', 'landscape'],
    'beforeOrientation="portrait" afterOrientation="landscape"',
  ],
  ['StatusEvent', 'bubbles=false cancelable=false eventPhase=2 code="" level=""', ['a', null], 'code="a" level=null'],
  ['SyncEvent', 'bubbles=false cancelable=false eventPhase=2 changeList=null', [[1, 2]], 'changeList=1,2'],
  [
    'OutputProgressEvent',
    'bubbles=false cancelable=false eventPhase=2 bytesPending=0 bytesTotal=0',
    [1, 2],
    'bytesPending=1 bytesTotal=2',
  ],
  [
    'ThrottleEvent',
    'bubbles=false cancelable=false eventPhase=2 state=null targetFrameRate=0',
    ['pause', 4],
    'state="pause" targetFrameRate=4',
  ],
  [
    'AccelerometerEvent',
    'bubbles=false cancelable=false timestamp=0 accelerationX=0 accelerationY=0 accelerationZ=0',
    [5, 1, 2, 3],
    'timestamp=5 accelerationX=1 accelerationY=2 accelerationZ=3',
  ],
  [
    'DeviceRotationEvent',
    'bubbles=false cancelable=false timestamp=0 roll=0 pitch=0 yaw=0 quaternion=null',
    [1, 2, 3, 4, [5, 6]],
    'timestamp=1 roll=2 pitch=3 yaw=4 quaternion=5,6',
  ],
  [
    'GeolocationEvent',
    'bubbles=false cancelable=false latitude=0 longitude=0 altitude=0 horizontalAccuracy=0 verticalAccuracy=0 speed=0 heading=0 timestamp=0',
    [1, 2, 3, 4, 5, '6.5', 7, 8],
    'latitude=1 longitude=2 altitude=3 horizontalAccuracy=4 verticalAccuracy=5 speed=6.5 heading=7 timestamp=8',
  ],
  ['ActivityEvent', 'bubbles=false cancelable=false eventPhase=2 activating=false', [1], 'activating=true'],
  ['PermissionEvent', 'bubbles=false cancelable=false status="denied"', ['granted'], 'status="granted"'],
  [
    'AVHTTPStatusEvent',
    'bubbles=false cancelable=false eventPhase=2 status=0 responseURL=null responseHeaders=null',
    [200, 'a', [1]],
    'status=200 responseURL="a" responseHeaders=1',
  ],
  ['MediaEvent', 'bubbles=false cancelable=false data=null', [null], 'data=null'],
  [
    'SampleDataEvent',
    'bubbles=false cancelable=false eventPhase=2 position=0 data=null',
    ['1', null],
    'position=1 data=null',
  ],
  [
    'ShaderEvent',
    'bubbles=false cancelable=false eventPhase=2 bitmapData=null byteArray=null vector=null',
    [null, null, null],
    'bitmapData=null byteArray=null vector=null',
  ],
  ['LocationChangeEvent', 'bubbles=false cancelable=false eventPhase=2 location=null', ['a'], 'location="a"'],
  [
    'NativeDragEvent',
    'bubbles=false cancelable=true localX=NaN localY=NaN stageX=NaN stageY=NaN relatedObject=null clipboard=null allowedActions=null dropAction=null controlKey=false altKey=false shiftKey=false commandKey=false',
    [1, 2, null, null, null, 'copy', true, false, true, false],
    'localX=1 localY=2 stageX=0 stageY=0 relatedObject=null clipboard=null allowedActions=null dropAction="copy" controlKey=true altKey=false shiftKey=true commandKey=false',
  ],
  ['NativeProcessExitEvent', 'bubbles=false cancelable=false exitCode=NaN', [1], 'exitCode=1'],
  [
    'NativeWindowBoundsEvent',
    'bubbles=false cancelable=false beforeBounds=null afterBounds=null',
    [new Rectangle(1, 2, 3, 4), null],
    'beforeBounds=(x=1, y=2, w=3, h=4) afterBounds=null',
  ],
  [
    'NativeWindowDisplayStateEvent',
    'bubbles=true cancelable=false beforeDisplayState="" afterDisplayState=""',
    ['a', 'b'],
    'beforeDisplayState="a" afterDisplayState="b"',
  ],
  [
    'StorageVolumeChangeEvent',
    'bubbles=false cancelable=false rootDirectory=null storageVolume=null',
    [null, null],
    'rootDirectory=null storageVolume=null',
  ],
  ['SQLErrorEvent', 'bubbles=false cancelable=false error=null', [null], 'error=null'],
  [
    'DatagramSocketDataEvent',
    'bubbles=false cancelable=false srcAddress="" srcPort=0 dstAddress="" dstPort=0 data=null',
    ['a', 80.9, 'b', 81, null],
    'srcAddress="a" srcPort=80 dstAddress="b" dstPort=81 data=null',
  ],
  [
    'DNSResolverEvent',
    'bubbles=false cancelable=false host="" resourceRecords=null',
    ['a', [1]],
    'host="a" resourceRecords=1',
  ],
  ['NetDataEvent', 'bubbles=false cancelable=false eventPhase=2 timestamp=0', [1, 'a'], 'timestamp=1'],
  [
    'NetFilterEvent',
    'bubbles=false cancelable=false eventPhase=2 header=null data=null',
    [null, null],
    'header=null data=null',
  ],
  ['NetMonitorEvent', 'bubbles=false cancelable=false eventPhase=2 netStream=null', [null], 'netStream=null'],
  ['ServerSocketConnectEvent', 'bubbles=false cancelable=false socket=null', [null], 'socket=null'],
];
// The given values are often of the wrong type on purpose, so that the expected text also pins
// down the conversions. For KeyboardEvent a charCode of -1 wraps to 4294967295 and a keyCode of
// 65.7 becomes 65; for HTTPStatusEvent 404.9 becomes 404 and 1 becomes true; for MouseEvent the
// string '2' becomes the number 2.
for (const [name, bare, given, shown] of cases) {
  test(`${name} tells and copies what it carries`, () => {
    const cls = classOf(name);
    // With only a type given, the text shows the default of each printed property, including the
    // class's own defaults for bubbles and cancelable: FocusEvent starts with bubbles=true and
    // NativeDragEvent with cancelable=true.
    expect(String(new cls('x'))).toBe(`[${name} type="x" ${bare}]`);
    // The flags are passed explicitly, so they must win over the class's defaults. For TextEvent
    // this turns bubbles from false to true, and for NativeDragEvent it turns cancelable from true
    // to false. The row's values follow as the class's own arguments.
    const event = new cls('x', true, false, ...given);
    // Some classes print the phase and others, such as AsyncErrorEvent, do not. The row's bare
    // text already tells which, so `shown` need not repeat it. The value is 2 even though the
    // event has not been dispatched.
    const phase = bare.includes('eventPhase') ? ' eventPhase=2' : '';
    // The space is added only when there is something to show. For TimerEvent `shown` is empty, so
    // the text ends right after eventPhase=2; for TextEvent it ends with eventPhase=2 text="a".
    expect(String(event)).toBe(`[${name} type="x" bubbles=true cancelable=false${phase}${shown && ` ${shown}`}]`);
    // A subclass that did not clone itself as its own class would fail here, because a plain Event
    // is not an instance of it.
    expect(event.clone()).toBeInstanceOf(cls);
    // Equal texts mean that the clone has the same class name, type, flags and printed properties.
    // Properties left out of the text, such as `isRelatedObjectInaccessible` of FocusEvent, are
    // not compared by this.
    expect(String(event.clone())).toBe(String(event));
  });
}

/** These print as plain events do, and most are copied as such. */
const quiet: [name: string, given: unknown[], properties: object, copy?: typeof Event][] = [
  ['GameInputEvent', [null], { device: null }, Event],
  ['RemoteNotificationEvent', [5, 'a'], { data: 5, tokenId: 'a' }, Event],
  ['AVManifestLoadEvent', [5, 3.9, 4, 2.5], { result: { result: 5 }, userData: 3, handle: 4, duration: 2.5 }, Event],
  ['AVStatusEvent', ['Error', 5, 'a'], { notificationType: 'Error', result: { result: 5 }, description: 'a' }, Event],
  [
    'AVStreamSwitchEvent',
    [0.5, 1, 2, 'a', 3],
    { time: 0.5, switchType: 1, bitrate: 2, description: 'a', userData: 3 },
    Event,
  ],
  ['AVDictionaryDataEvent', [null, 1], { dictionary: null, time: 1 }, Event],
  ['AVLoadInfoEvent', [null], { loadInfo: null }, Event],
  ['AVPauseAtPeriodEndEvent', [1], { userData: 1 }, Event],
  ['AVPlayStateEvent', [3], { playState: { state: 3 } }, Event],
  ['AudioOutputChangeEvent', ['a'], { reason: 'a' }, Event],
  ['StageVideoAvailabilityEvent', ['a'], { availability: 'a', reason: null }, Event],
  ['StageVideoEvent', ['a', 'b'], { status: 'a', colorSpace: 'b', codecInfo: null }, Event],
  ['VideoEvent', ['a'], { status: 'a', codecInfo: null }, Event],
  ['VideoTextureEvent', ['a', 'b'], { status: 'a', colorSpace: 'b', codecInfo: null }, Event],
  ['FileListEvent', [[1]], { files: [1] }, Event],
  [
    'BrowserInvokeEvent',
    [[1], 'a', 'b', true],
    { arguments: [1], sandboxType: 'a', securityDomain: 'b', isHTTPS: true, isUserEvent: false },
  ],
  ['InvokeEvent', [null, [1]], { currentDirectory: null, arguments: [1], reason: 'standard' }],
  ['SQLEvent', [], {}],
  ['SQLUpdateEvent', ['a', '1'], { table: 'a', rowID: 1 }],
];
// Since the text of these events reveals nothing of what they carry, their properties are compared
// directly. `copy` is set to Event where a clone loses its class; the last four rows leave it out,
// and there the clone must keep it.
for (const [name, given, properties, copy] of quiet) {
  // The title lists the property names of the row. SQLEvent has none, so the joined string is
  // empty and the title says 'nothing'.
  test(`${name} carries ${Object.keys(properties).join(', ') || 'nothing'}`, () => {
    const cls = classOf(name);
    const event = new cls('x', false, false, ...given);
    // The name in the text is Event whatever the class, so an InvokeEvent cannot be recognised
    // from its text. Giving such a class a `shows` list would make this line fail, and its row
    // would then belong in the first table.
    expect(String(event)).toBe('[Event type="x" bubbles=false cancelable=false eventPhase=2]');
    // Only the listed properties are compared, nested ones included. Several rows hold converted
    // values: AVManifestLoadEvent is given 5 and 3.9 but carries an object whose `result` is 5,
    // and a `userData` of 3. Others list defaults of arguments left out, such as `reason`
    // 'standard' of InvokeEvent.
    expect(event).toMatchObject(properties);
    // Compares the constructor itself, because an instance check against Event would pass for a
    // clone of any event class and could not show that the class was lost. Without `copy` the
    // expected constructor is the class under test.
    expect(event.clone().constructor).toBe(copy ?? cls);
    // A clone that is a plain Event has none of these properties, so they are compared only where
    // the class is kept. For SQLEvent the empty object matches whatever the clone holds.
    if (!copy) expect(event.clone()).toMatchObject(properties);
  });
}
