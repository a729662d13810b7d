import { CornerOverlay, type CornerParameters } from './CornerOverlay';
import { cssColor, element, type Style } from '../../kernel/element';
import { mergeSettings } from './mergeSettings';

const defaults = {
  size: { width: 250, height: 100 },
  margin: { x: 0, y: 0 },
  font: { family: 'Verdana', size: { main: 14, frameRate: 22, frameTime: 22 } },
  color: {
    main: 'rgba(0,0,0,0.62)',
    line: 'rgba(255,255,255,0.2)',
    text: {
      main: 'white',
      frameRate: 'rgba(67,255,85,1)',
      frameTime: 'rgba(67,178,255,1)',
      warning: 'rgb(255, 85, 67)',
      info: 'rgb(190, 190, 190)',
    },
  },
  warning: { frameRateThreshold: 15, frameRate: 1.4, frameTime: 1.4 },
  time: { updateInterval: 500, resetInterval: 1000 },
};

/** A row of the table: a marker in its colour and five values, of which the second is the important one. */
class Row {
  readonly marker = element({});
  readonly cells = Array.from({ length: 5 }, () => element({ whiteSpace: 'pre-line' }, '-'));
  private readonly shown: unknown[] = [];
  private isWarning = false;

  constructor(
    private readonly color: string,
    private readonly warningColor: string,
    fontSize: number,
    info: string,
  ) {
    const styles: Style[] = [{}, { fontSize: `${fontSize}px` }];
    this.cells.forEach(({ style }, i) => Object.assign(style, styles[i] ?? { color: info, fontStyle: 'italic' }));
    this.paint();
  }

  /** Only what has changed touches the page. */
  show(index: int, value: string | number): void {
    if (this.shown[index] === value) return;
    this.shown[index] = value;
    this.cells[index]!.textContent = String(value);
  }

  warn(isWarning: boolean): void {
    if (this.isWarning === isWarning) return;
    this.isWarning = isWarning;
    this.paint();
  }

  private paint(): void {
    const color = this.isWarning ? this.warningColor : this.color;
    this.marker.style.background = this.cells[1]!.style.color = color;
  }
}

/** Shows the frame rate over a corner of the stage, and where the time of a frame goes. */
export class FrameStats extends CornerOverlay {
  private readonly settings;
  private readonly rateRow: Row;
  private readonly timeRow: Row;
  private targetRate = 0;
  private targetMs = 0;
  /** Since the last reset. */
  private drawnFrames = 0;
  private movieFrames = 0;
  private images = 0;
  private batches = 0;
  private singles = 0;
  /** Of the last frame. */
  private logicMs = 0;
  private prepareMs = 0;
  private renderMs = 0;
  private totalMs = 0;
  private updatedAt = 0;
  private resetAt: number;

  constructor(parameters: CornerParameters) {
    super(parameters, 65);
    const { size, margin, font, color, time } = (this.settings = mergeSettings(defaults, parameters.config));
    const rowOf = (key: 'frameRate' | 'frameTime'): Row =>
      new Row(cssColor(color.text[key]), cssColor(color.text.warning), font.size[key], cssColor(color.text.info));
    this.rateRow = rowOf('frameRate');
    this.timeRow = rowOf('frameTime');
    const rows = [this.rateRow, this.timeRow];
    this.readable.push(...rows.flatMap(row => row.cells));
    Object.assign(this.body.style, { width: `${size.width}px`, height: `${size.height}px`, pointerEvents: 'none' });
    const table = element(
      {
        position: 'absolute',
        left: `${margin.x}px`,
        top: `${margin.y}px`,
        width: '100%',
        height: '100%',
        display: 'grid',
        gridTemplate: '1fr 1fr / 2% repeat(5, 1fr)',
        alignItems: 'center',
        textAlign: 'center',
        font: `${font.size.main}px ${font.family}, sans-serif`,
        color: cssColor(color.text.main),
        background: cssColor(color.main),
      },
      ...rows.flatMap(row => [row.marker, ...row.cells]),
      // Between the measured values and their details.
      element({
        position: 'absolute',
        left: `${2 + (2 * 98) / 5}%`,
        width: '1px',
        height: '100%',
        background: cssColor(color.line),
      }),
    );
    for (const { marker } of rows) marker.style.height = '100%';
    this.body.append(table);
    this.resetAt = Date.now() - time.resetInterval;
    this.setFrameRate(60);
    this.updateTransform();
  }

  get visible(): boolean {
    return this.body.style.display !== 'none';
  }
  set visible(value) {
    this.body.style.display = value ? '' : 'none';
  }

  /** The frames per second that the movie asks for. */
  setFrameRate(rate: number): void {
    this.targetRate = rate | 0;
    this.targetMs = Math.round(1000 / rate);
    this.check();
  }

  /** Once a frame of the screen: how many frames the movie ran in it, and how long its parts took. */
  frame(count: number, logicMs: number, prepareMs: number, renderMs: number): void {
    this.movieFrames += count | 0;
    this.drawnFrames++;
    this.logicMs = logicMs | 0;
    this.prepareMs = prepareMs | 0;
    this.renderMs = renderMs | 0;
    this.totalMs = (logicMs + prepareMs + renderMs) | 0;
    this.check();
  }

  draw(images: number, batches: number, singles: number): void {
    this.images = images | 0;
    this.batches = batches | 0;
    this.singles = singles | 0;
  }

  protected measure(width: number): number {
    return width;
  }

  private check(): void {
    const { resetInterval, updateInterval } = this.settings.time;
    const now = Date.now();
    if (now - this.resetAt >= resetInterval) this.reset(now);
    else if (now - this.updatedAt >= updateInterval) this.update(now);
  }

  private reset(now: number): void {
    this.update(now);
    this.resetAt = now;
    this.drawnFrames = this.movieFrames = this.images = this.batches = this.singles = 0;
    this.logicMs = this.prepareMs = this.renderMs = this.totalMs = 0;
  }

  private update(now: number): void {
    const { rateRow, timeRow } = this;
    const { warning } = this.settings;
    const perSecond = 1000 / (now - this.resetAt);
    const rate = (this.drawnFrames * perSecond) | 0;
    rateRow.show(0, this.targetRate);
    rateRow.show(1, rate);
    rateRow.show(2, (this.movieFrames * perSecond) | 0);
    rateRow.show(3, this.images);
    rateRow.show(4, `${this.batches}\n${this.singles}`);
    rateRow.warn(rate < Math.max(this.targetRate / warning.frameRate, warning.frameRateThreshold));
    timeRow.show(0, this.targetMs);
    timeRow.show(1, this.totalMs);
    timeRow.show(2, this.logicMs);
    timeRow.show(3, this.prepareMs);
    timeRow.show(4, this.renderMs);
    timeRow.warn(this.totalMs > this.targetMs * warning.frameTime);
    this.updatedAt = now;
  }
}
