import { type Fn } from '../../kernel/class';
import type { DomEvent } from '../../kernel/dom';
import { SharedObject } from '../../net/SharedObject';
import { CornerOverlay, DESIGN_WIDTH, type CornerParameters } from './CornerOverlay';
import { cssColor, element, keep, listen } from '../../kernel/element';
import { mergeSettings } from './mergeSettings';
import { PanelButton } from './PanelButton';
import { switches } from './panelButtons';

const defaults = {
  size: { panel: { width: 150, height: 150, corner: 5 }, icon: { width: 60, height: 60 } },
  /** From the panel's corner to the strip of buttons. */
  margin: { panel: { x: 12, y: 12 } },
  color: {
    main: 'white' as string | number,
    icon: 0x595959 as string | number,
    buttonSelect: 0xe6e6e6 as string | number,
    shadowToggle: 'black',
    shadowPanel: 'rgba(0,0,0,0.5)',
  },
  /** In milliseconds. */
  time: { panelShow: 200, buttonsShow: 100, buttonsSelect: 100, updateInterval: 100 },
};
export type PanelSettings = typeof defaults;

export interface PanelParameters extends CornerParameters {
  /** Names of switches, in the order in which they show. */
  buttons?: readonly unknown[];
}

/** The part of a shared object that is used here. */
interface SavedStates {
  data: Record<string, unknown>;
  flush(): void;
}

type EventName = 'open' | 'close' | 'click';

/** What the dots take of their corner. */
const TOGGLE = { width: 90, height: 144 };

/** Three dots in a corner of the stage that open a strip of switches. A press anywhere else closes it. */
export class SettingsPanel extends CornerOverlay {
  /** The page's panel. */
  static instance: SettingsPanel | null = null;

  /** Open, or on the way there. */
  __showed = false;
  /** While the panel moves, its buttons take no input. */
  __transition = false;
  private readonly settings: PanelSettings;
  private readonly buttons: PanelButton[] = [];
  private readonly strip: HTMLElement;
  private readonly toggle: HTMLElement;
  private readonly listeners: Record<EventName, Fn[]> = { open: [], close: [], click: [] };
  private saved: SavedStates = { data: {}, flush() {} };
  private isTogglePressed = false;
  private transitionTimer = 0;

  constructor(parameters: PanelParameters) {
    super(parameters, 64);
    const { size, margin, color, time } = (this.settings = mergeSettings(defaults, parameters.config));
    this.toggle = element(
      { position: 'absolute', width: `${TOGGLE.width}px`, height: `${TOGGLE.height}px` },
      ...[36, 56, 76].map(top => this.drawDot(top)),
    );
    this.strip = element({
      position: 'absolute',
      left: `${margin.panel.x}px`,
      top: `${margin.panel.y}px`,
      borderRadius: `${size.panel.corner}px`,
      background: cssColor(color.main),
      boxShadow: `0 0 30px ${color.shadowPanel}`,
    });
    this.toggle.style.cursor = this.strip.style.cursor = 'pointer';
    this.body.append(this.toggle, this.strip);
    for (const name of parameters.buttons ?? []) this.addButton(name);
    this.listen();
    this.updateTransform();
    this.load();
    this.close(false);
    setInterval(() => this.update(), time.updateInterval);
    SettingsPanel.instance = this;
  }

  get showed(): boolean {
    return this.__showed;
  }

  on(type: EventName, listener: Fn): void {
    this.listeners[type]?.push(listener);
  }

  open(animate = true): void {
    this.__showed = true;
    this.update();
    this.move(animate);
    this.dispatch('open');
  }

  close(animate = true): void {
    this.__showed = false;
    for (const button of this.buttons) button.setSelected(false);
    this.move(animate);
    this.dispatch('close');
  }

  /** The state that the next start will find, 1 for on. */
  getSavedState(id: string): int {
    return this.saved.data[id] === 1 ? 1 : 0;
  }

  /** What the dots cover in the corner of a stage of that size, in its units. */
  cover(width: number, height: number): { width: number; height: number } {
    const scale = this.measure(width, height) / DESIGN_WIDTH;
    return { width: TOGGLE.width * scale, height: TOGGLE.height * scale };
  }

  protected measure(width: number, height: number): number {
    return Math.max(width, height);
  }

  private drawDot(top: number): HTMLElement {
    const { main, shadowToggle } = this.settings.color;
    return element({
      position: 'absolute',
      left: '40px',
      top: `${top}px`,
      width: '14px',
      height: '14px',
      borderRadius: '50%',
      background: cssColor(main),
      boxShadow: `0 0 6px ${shadowToggle}`,
    });
  }

  private addButton(name: unknown): void {
    const kind =
      typeof name === 'string' && Object.prototype.hasOwnProperty.call(switches, name) ? switches[name] : null;
    if (!kind || kind.isOffered?.() === false) return;
    const button = new PanelButton(name as string, kind, this.settings, this.buttons.length);
    this.buttons.push(button);
    this.readable.push(button.iconBox);
    this.strip.append(button.body);
  }

  private dispatch(type: EventName): void {
    for (const listener of this.listeners[type]) listener();
  }

  /** Browsers repeat touches as mouse events, unless the touch was prevented, as it is here. */
  private listen(): void {
    const press = 'touchstart mousedown';
    const release = 'touchend touchcancel mouseup';
    listen(this.body, 'contextmenu', keep);
    listen(this.strip, press, (event: DomEvent) => this.buttonEvent(event, true));
    listen(this.strip, release, (event: DomEvent) => this.buttonEvent(event, false));
    listen(this.toggle, press, (event: DomEvent) => {
      keep(event);
      this.isTogglePressed = true;
    });
    listen(window, release, ({ type, target }: DomEvent) => {
      if (this.isTogglePressed && type !== 'touchcancel' && this.toggle.contains(target as Node)) this.toggleClicked();
      this.isTogglePressed = false;
    });
    // The open strip covers the dots, so a press beside it closes it.
    listen(window, press, () => {
      if (this.__showed) this.close();
    });
  }

  private toggleClicked(): void {
    if (this.__showed) this.close();
    else this.open();
    this.dispatch('click');
  }

  private buttonEvent(event: DomEvent, isPress: boolean): void {
    keep(event);
    if (!this.__showed || this.__transition) return;
    const button = this.buttons.find(({ body }) => body.contains(event.target as Node));
    button?.setSelected(isPress);
    if (!button || isPress) return;
    if (button.click()) this.close(false);
    this.save();
  }

  private update(): void {
    for (const button of this.buttons) button.update();
  }

  /** Brings the page to the state in `__showed`: first the strip grows and then the buttons appear, or the other way round. */
  private move(animate: boolean): void {
    const { panel } = this.settings.size;
    const { panelShow, buttonsShow } = this.settings.time;
    const isOpen = this.__showed;
    const { style } = this.strip;
    const timing = animate ? `${panelShow}ms ${isOpen ? 0 : buttonsShow}ms` : '0s';
    style.transition = `width ${timing}, height ${timing}`;
    style.width = `${isOpen ? panel.width * this.buttons.length : 0}px`;
    style.height = `${isOpen ? panel.height : 0}px`;
    for (const button of this.buttons)
      button.fade(isOpen, animate ? `${buttonsShow}ms ${isOpen ? panelShow : 0}ms` : '0s');
    clearTimeout(this.transitionTimer);
    this.__transition = animate;
    if (isOpen) this.setVisible(true);
    if (animate) this.transitionTimer = window.setTimeout(() => this.moved(), panelShow + buttonsShow);
    else this.moved();
  }

  private moved(): void {
    this.__transition = false;
    this.setVisible(this.__showed);
  }

  private setVisible(isVisible: boolean): void {
    this.strip.style.visibility = isVisible ? 'visible' : 'hidden';
  }

  private load(): void {
    this.saved = SharedObject.getLocal('asc.panel-data');
    for (const button of this.buttons) if (button.kind.restore && this.getSavedState(button.id)) button.setState(1);
  }

  private save(): void {
    for (const button of this.buttons) if (button.kind.restore) this.saved.data[button.id] = button.getState();
    this.saved.flush();
  }
}
