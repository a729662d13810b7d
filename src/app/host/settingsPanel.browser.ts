import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { current } from '../../kernel/current';
import { device } from '../../kernel/device';
import { SoundMixer } from '../../media/SoundMixer';
import { SharedObject } from '../../net/SharedObject';
import { SettingsPanel, type PanelParameters } from './SettingsPanel';
import { expectView, send, stageWith } from './testing/overlays';

const data: Record<string, unknown> = {};
const flush = vi.fn();
const setMute = vi.fn();
const stage = { displayState: 'normal' };
const inputs = { mouse: ['mousedown', 'mouseup'], touch: ['touchstart', 'touchend'] } as const;

beforeEach(() => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'setInterval'] });
  vi.spyOn(SharedObject, 'getLocal').mockImplementation(
    name => ({ data: name === 'asc.panel-data' ? data : {}, flush }) as unknown as SharedObject,
  );
  vi.spyOn(SoundMixer, '__setMute').mockImplementation(setMute);
  current.stage = stage as never;
  vi.spyOn(document, 'fullscreenEnabled', 'get').mockReturnValue(true);
});
afterEach(() => {
  current.stage = null;
  stage.displayState = 'normal';
  delete data.sound;
  setMute.mockClear();
  flush.mockClear();
  device.mobile = false;
  document.body.textContent = '';
});

function open(parameters: PanelParameters = {}) {
  const panel = new SettingsPanel({ align: 'right', buttons: ['displayState', 'sound'], ...parameters });
  const parent = stageWith(panel);
  panel.setViewport(0, 0, 640, 360);
  const [toggle, strip] = panel.body.children as unknown as HTMLElement[];
  return { panel, parent, toggle: toggle!, strip: strip!, buttons: [...strip!.children] as HTMLElement[] };
}

for (const [name, [press, release]] of Object.entries(inputs))
  test(`${name}: the dots open the panel, a button switches, a press elsewhere closes`, () => {
    const { panel, parent, toggle, buttons } = open();
    const log: string[] = [];
    panel.on('open', () => log.push('open'));
    panel.on('close', () => log.push('close'));
    panel.on('click', () => log.push(`click ${panel.showed}`));
    const click = (target: Element): void => {
      send(target, press);
      send(target, release);
    };
    click(toggle);
    expect(log).toEqual(['open', 'click true']);
    // It is still moving.
    click(buttons[1]!);
    expect(setMute).not.toHaveBeenCalled();
    vi.advanceTimersByTime(300);
    expect(send(buttons[1]!, press)).toBe(false);
    expect(buttons[1]!.style.backgroundColor).toBe('rgb(230, 230, 230)');
    send(buttons[1]!, release);
    expect([setMute.mock.lastCall, data.sound, flush.mock.calls.length]).toEqual([[true], 1, 1]);
    expect([panel.getSavedState('sound'), buttons[1]!.style.backgroundColor]).toEqual([1, '']);
    click(buttons[1]!);
    expect([setMute.mock.lastCall, panel.getSavedState('sound')]).toEqual([[false], 0]);
    click(parent);
    expect([panel.showed, log.pop()]).toEqual([false, 'close']);
  });

test('a press that leaves the dots opens nothing', () => {
  const { panel, parent, toggle } = open();
  send(toggle, 'mousedown');
  send(parent, 'mouseup');
  send(toggle, 'mouseup');
  expect(panel.showed).toBe(false);
});

test('the switch for fullscreen closes the panel, and follows the page', () => {
  const { panel, buttons } = open();
  const icon = (): string => buttons[0]!.querySelector('path:last-child')!.getAttribute('d')!;
  const expand = icon();
  panel.open(false);
  send(buttons[0]!, 'mouseup');
  expect([stage.displayState, panel.showed, icon() === expand]).toEqual(['fullScreen', false, false]);
  // The player leaves with a key.
  stage.displayState = 'normal';
  vi.advanceTimersByTime(100);
  expect(icon()).toBe(expand);
});

test.each([true, false])('a player who has muted the sound finds it muted again; phone: %s', isPhone => {
  device.mobile = isPhone;
  data.sound = 1;
  const { panel, buttons } = open();
  expect([setMute.mock.calls, panel.getSavedState('sound')]).toEqual([[[true]], 1]);
  expect(buttons).toHaveLength(isPhone ? 1 : 2);
});

test('only known buttons show, and settings replace the standard ones', () => {
  const config = { size: { panel: { width: 100 } }, color: { main: 0x00ff00 }, unknown: 1 };
  const { panel, strip, buttons } = open({ buttons: ['sound', 5, 'toString', null, 'magicDebug'], config });
  panel.open(false);
  expect([buttons.length, strip.style.width, strip.style.height]).toEqual([2, '200px', '150px']);
  expect(strip.style.backgroundColor).toBe('rgb(0, 255, 0)');
});

test.each([
  [1, 960, 540, 0.5],
  [2, 960, 540, 0.5],
  [2, 540, 960, 0.5],
  [1, 0, 0, 1],
  [2, 0, 0, 0.5],
])('at a pixel ratio of %s, %s × %s shows the panel at %s', (ratio, width, height, scale) => {
  vi.stubGlobal('devicePixelRatio', ratio);
  const { panel } = open();
  panel.setViewport(10, 20, width, height);
  vi.unstubAllGlobals();
  const { transform, left, top } = panel.body.style;
  expect([transform, left, top]).toEqual([`scale(${-scale}, ${scale})`, `${10 + width}px`, '20px']);
});

test('looks like this', async () => {
  const { panel, parent, buttons } = open({ buttons: ['displayState', 'sound', 'magicDebug'] });
  // The corner of a larger screen.
  panel.setViewport(-1280, 0, 1920, 1080);
  await expectView(parent, 'panel closed', 20);
  panel.open(false);
  await expectView(parent, 'panel open', 60);
  send(buttons[1]!, 'mouseup');
  panel.align = 'left';
  panel.setViewport(0, 0, 1920, 1080);
  send(buttons[2]!, 'mousedown');
  for (const { style } of buttons) style.transition = 'none';
  await expectView(parent, 'panel left', 60);
});
