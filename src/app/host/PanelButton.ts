import { cssColor, element } from '../../kernel/element';
import type { Switch } from './panelButtons';
import { drawIcon } from './panelIcons';
import type { PanelSettings } from './SettingsPanel';

/** A square button of the settings panel that switches something on and off. */
export class PanelButton {
  readonly body: HTMLElement;
  /** Holds both pictures; the one for the state shows. */
  readonly iconBox: HTMLElement;
  private readonly icons: readonly SVGElement[];
  private state: int = 0;

  constructor(
    readonly id: string,
    readonly kind: Switch,
    private readonly settings: PanelSettings,
    index: int,
  ) {
    const { size, color, margin } = settings;
    const { width, height, corner } = size.panel;
    this.icons = kind.icons.map(name => drawIcon(name, cssColor(color.icon)));
    this.iconBox = element({
      position: 'absolute',
      left: `${(width - size.icon.width) / 2}px`,
      top: `${(height - size.icon.height) / 2}px`,
      width: `${size.icon.width}px`,
      height: `${size.icon.height}px`,
    });
    this.body = element(
      {
        position: 'absolute',
        left: `${index * width}px`,
        width: `${width}px`,
        height: `${height}px`,
        borderRadius: `${corner}px`,
      },
      // A finger that lands between the button and the edges of the screen means the button.
      element({
        position: 'absolute',
        left: `${index === 0 ? -margin.panel.x : 0}px`,
        top: `${-margin.panel.y}px`,
        right: '0',
        bottom: '0',
      }),
      this.iconBox,
    );
    this.showState();
  }

  getState(): int {
    return this.state;
  }

  /** Switches to a state. Answers true when the panel is to close. */
  setState(state: int): boolean {
    this.state = state;
    this.showState();
    return !!this.kind.apply(state === 1);
  }

  click(): boolean {
    return this.setState(this.state === 1 ? 0 : 1);
  }

  /** Follows what has been switched elsewhere. */
  update(): void {
    const { kind } = this;
    if (!kind.read || kind.read() === (this.state === 1)) return;
    this.state = this.state === 1 ? 0 : 1;
    this.showState();
  }

  /** The timing is a duration and a delay, as style sheets have them. */
  fade(isVisible: boolean, timing: string): void {
    const { style } = this.body;
    style.transition = `opacity ${timing}, background-color ${this.settings.time.buttonsSelect}ms`;
    style.opacity = isVisible ? '1' : '0';
  }

  /** Otherwise the strip's own colour shows. */
  setSelected(isSelected: boolean): void {
    this.body.style.backgroundColor = isSelected ? cssColor(this.settings.color.buttonSelect) : '';
  }

  private showState(): void {
    this.iconBox.textContent = '';
    this.iconBox.append(this.icons[this.state]!);
  }
}
