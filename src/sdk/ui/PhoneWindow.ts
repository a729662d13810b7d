import { svg } from '../core/EmbeddedFiles';
import { Event } from '../core/events';
import { phone } from '../phone';
import type { Sdk } from '../Sdk';
import { FONT } from './font';

interface Button {
  text: string;
  picture: string;
  /** Without one the click closes the window. */
  action?: () => void;
}

const leave = (): void => phone()?.app?.exit();

const windows = {
  offline: {
    message: 'Enable Internet connection',
    letters: { wide: 0.1, tall: 380 / 4400 },
    buttons: [{ text: 'Ok', picture: 'btn_yes' }] as Button[],
  },
  exit: {
    message: 'Would you like to quit the game?',
    letters: { wide: 0.125, tall: 400 / 4400 },
    buttons: [
      { text: 'Yes', picture: 'btn_yes', action: leave },
      { text: 'No', picture: 'btn_no' },
    ] as Button[],
  },
};

/** In parts of the panel's width and height. */
const layouts = {
  wide: { message: [0.71875, 0.285, 0.15], button: [0.28125, 0.1825, 0.165] },
  tall: { message: [1850 / 2200, 0.25, 270 / 2200], button: [960 / 2200, 400 / 2200, 0.175] },
} as const;

function setBox(element: HTMLElement | SVGElement, left: number, top: number, width: number, height: number): void {
  const box = { left, top, width, height };
  for (const [side, length] of Object.entries(box)) element.style.setProperty(side, `${length}px`);
}

function make(parent: Element, text = ''): HTMLElement {
  const element = document.createElement('div');
  element.style.cssText = `position:absolute;text-align:center;font-family:${FONT}`;
  element.textContent = text;
  parent.append(element);
  return element;
}

function makePicture(parent: Element, name: string): SVGElement {
  const picture = svg(`ExitWnd/${name}.svg`)!;
  picture.style.position = 'absolute';
  parent.append(picture);
  return picture;
}

/** A question or a notice of the phone application, over the game. */
export class PhoneWindow {
  isShown = false;
  private screen: HTMLElement | null = null;
  private layOut = (): void => {};

  constructor(
    private readonly sdk: Sdk,
    private readonly kind: keyof typeof windows,
  ) {}

  show(): void {
    if (this.isShown) return;
    this.isShown = true;
    this.stopGame(true);
    this.build();
    this.sdk.layers.addLayer(this.screen);
    this.layOut();
    window.addEventListener('resize', this.layOut);
  }

  hide(): void {
    if (!this.isShown) return;
    this.isShown = false;
    window.removeEventListener('resize', this.layOut);
    this.sdk.layers.removeChild(this.screen);
    this.stopGame(false);
  }

  /** The game hears of the question whether to leave it. Under a notice it only falls silent. */
  private stopGame(isNeeded: boolean): void {
    if (this.kind === 'exit') this.sdk.hub.dispatch(isNeeded ? Event.PAUSE : Event.RESUME);
    else this.sdk.muting.set('offline', isNeeded);
  }

  private build(): void {
    const { buttons, letters, message } = windows[this.kind];
    const screen = (this.screen = document.createElement('div'));
    screen.id = 'screen';
    screen.style.cssText = 'width:100%;height:100%;left:0;top:0;pointer-events:auto;background:rgba(21,18,42,.5)';
    const panel = make(screen);
    const backs = { tall: makePicture(panel, 'panel_vert'), wide: makePicture(panel, 'panel_hor') };
    const label = make(panel, message);
    label.style.color = '#ffe09a';
    const parts = buttons.map(button => {
      const parts = { picture: makePicture(panel, button.picture), text: make(panel, button.text) };
      parts.text.style.cursor = 'pointer';
      parts.text.style.color = button.picture === 'btn_yes' ? '#2b1f42' : '#fff6cf';
      parts.text.onclick = button.action ?? (() => this.hide());
      return parts;
    });

    this.layOut = () => {
      const { width, height } = this.sdk.layers.getWindowSize();
      const shape = width > height ? 'wide' : 'tall';
      const p = shape === 'wide' ? 0.4 * width : (2200 / 4500) * width;
      const q = shape === 'wide' ? 0.625 * p : p;
      setBox(panel, (width - p) / 2, (height - q) / 2, p, q);
      for (const [name, back] of Object.entries(backs)) {
        setBox(back, 0, 0, p, q);
        back.style.visibility = name === shape ? 'visible' : 'hidden';
      }
      const [messageWidth, messageHeight, messageTop] = layouts[shape].message;
      const [buttonWidth, buttonHeight, lineHeight] = layouts[shape].button;
      setBox(label, (p - Math.floor(messageWidth * p)) / 2, messageTop * q, messageWidth * p, messageHeight * q);
      label.style.fontSize = `${letters[shape] * q}px`;
      const b = Math.floor(buttonWidth * p);
      const columns = shape === 'wide' ? parts.length : 1;
      const gap = (p - columns * b) / (columns + 1);
      parts.forEach(({ picture, text }, i) => {
        const left = shape === 'wide' ? gap + i * (b + gap) : gap;
        const top = shape === 'wide' ? 0.6 : (1600 - 550 * (parts.length - 1 - i)) / 2200;
        for (const element of [picture, text]) setBox(element, left, top * q, buttonWidth * p, buttonHeight * q);
        text.style.fontSize = `${(buttonHeight * q) / 2}px`;
        text.style.lineHeight = `${lineHeight * q}px`;
      });
    };
  }
}
