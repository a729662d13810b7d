/*
 * Passes mouse events that fall on a stretch of a line on to another dispatcher, and tells it when
 * the line comes to the stage or leaves it. A mouse event has to pass the bounds first and, over a
 * picture, the picture's shape as well. What the constructor is given stays fixed; only
 * `_hasStage` changes, which keeps the mirror from being told the same thing twice.
 */
import { Point } from '../../core/geom/Point';
import type { Rectangle } from '../../core/geom/Rectangle';
import type { Stage } from '../../display/Stage';
import { Event } from '../../events/Event';
import type { EventDispatcher } from '../../events/EventDispatcher';
import type { MouseEvent } from '../../events/input/MouseEvent';
import { as3 } from '../../kernel/class';
import { native, version } from '../../kernel/metaTags';
import type { ContentElement } from './ContentElement';
import { LineElementGraphic } from './LineElement';
import type { TextLine } from './TextLine';

/** The part of a line whose mouse events an event mirror hears, too. */
export class TextLineMirrorRegion {
  static {
    as3(this, 'flash.text.engine::TextLineMirrorRegion', {
      final: true,
      meta: [native('TextLineMirrorRegionObject', 'TextLineMirrorRegionClass', { construct: 'none' }), version('10')],
    });
  }

  /** What the mirror was told last. */
  private _hasStage: boolean = false;

  constructor(
    private readonly _textLine: TextLine,
    private readonly _nextRegion: TextLineMirrorRegion | null,
    private readonly _previousRegion: TextLineMirrorRegion | null,
    private readonly _mirror: EventDispatcher,
    private readonly _element: ContentElement,
    private readonly _bounds: Rectangle,
  ) {}

  get textLine(): TextLine {
    return this._textLine;
  }

  /** Regions of one mirror on several lines don't know each other. */
  get nextRegion(): TextLineMirrorRegion | null {
    return this._nextRegion;
  }

  get previousRegion(): TextLineMirrorRegion | null {
    return this._previousRegion;
  }

  get mirror(): EventDispatcher {
    return this._mirror;
  }

  get element(): ContentElement {
    return this._element;
  }

  /** In the line's space. */
  get bounds(): Rectangle {
    return this._bounds;
  }

  /** @internal An event that the line has had. On a picture, only its own shape counts. */
  __dispatchMouse(event: MouseEvent): boolean {
    const { localX, localY } = event;
    if (!this._bounds.__contains(localX, localY)) return false;
    const atom = this._textLine.__getAtomIndexAtLocalPoint(localX, localY);
    // Above a low letter, beside a taller one, the point can be within the bounds and yet on no
    // atom. The index is then −1, and the event is still passed on.
    const element = atom < 0 ? null : this._textLine._clusters[atom]!._element;
    if (element instanceof LineElementGraphic) {
      const { x, y } = this._textLine.localToGlobal(new Point(localX, localY));
      // `hitTestPoint` wants stage coordinates, hence the conversion. A picture element whose
      // graphic is null counts as missed.
      if (!element._graphicElement.graphic?.hitTestPoint(x, y, true)) return false;
    }
    // The mirror gets a copy, as the event itself has already been dispatched by the line.
    this._mirror.dispatchEvent(event.clone());
    return false;
  }

  /** @internal */
  __broadcastSetStage(stage: Stage | null, stageInternal: boolean, suppress: boolean): void {
    const hasStage = stage !== null;
    if (hasStage === this._hasStage) return;
    // Noted before the dispatch, so a listener that sets off another stage change meets the new
    // state. It is noted when suppressed, too: a region set up silently on the stage still reports
    // the removal later.
    this._hasStage = hasStage;
    if (!suppress) this._mirror.dispatchEvent(new Event(hasStage ? Event.ADDED_TO_STAGE : Event.REMOVED_FROM_STAGE));
  }
}
