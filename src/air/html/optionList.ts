/** How the page with the options of a select box looks, and how large it is. */
import type { Point } from '../../core/geom/Point';
import { XML } from '../../core/xml/XML';

export interface Size {
  width: number;
  height: number;
}

const MAX_POPUP_HEIGHT = 400;
/** Room for a scroll bar. */
const POPUP_WIDTH_DELTA = 16;

/** The page without any options. */
export const listPage = (fontSize: number): XML =>
  new XML(`<html><head><script>var selectedIndex = -1;
function updateSelectedIndexJS(index) {
  var last = document.getElementById(selectedIndex), next = document.getElementById(index);
  if (last) last.className = last.className.replace("Selected", "");
  if (next) next.className = "Selected" + next.className;
  selectedIndex = index;
}</script><style>body { margin: 0; font: ${fontSize > 0 ? fontSize : 12}px sans-serif; cursor: default }
#popupItemsRoot { position: absolute; overflow: auto; border: 1px solid #5a5d5a; background: #fff }
[class*=Group] { padding-left: 1em } .GroupLabel, .DisabledGroupLabel { padding: 0; font-weight: bold }
[class^=Disabled] { color: #888 } [class^=Selected] { color: #fff; background: #36c }</style></head><body><div id="popupItemsRoot"/></body></html>`);

/** A disabled option is never a selected one. */
export const classOfOption = (isSelected: boolean, isDisabled: boolean, isInGroup: boolean): string =>
  `${isDisabled ? 'Disabled' : isSelected ? 'Selected' : ''}${isInGroup ? 'Group' : ''}PopupItem`;

/** The size of a list for options of the measured size, at least as wide as its select box. */
export function boxOfItems(items: Size, minWidth: number, border: Point): Size {
  let { width, height } = items;
  if (height > MAX_POPUP_HEIGHT) {
    height = MAX_POPUP_HEIGHT;
    if (width > minWidth) width += POPUP_WIDTH_DELTA;
  }
  return { width: width < minWidth ? minWidth + border.x : width, height: height + border.y };
}

/** Over the stage a list is a box in the middle, or takes all the room there is. */
export function styleOnStage(height: number, stage: Size, border: Point): Partial<CSSStyleDeclaration> {
  const width = `${stage.width - border.x}px`;
  if (height >= stage.height)
    return { width, height: `${stage.height - border.y}px`, position: 'absolute', top: '0px' };
  return {
    width,
    height: `${height - border.y}px`,
    position: 'absolute',
    top: `${(stage.height - height) / 2}px`,
    webkitBoxShadow: '0px 0px 10px #000000',
    border: '1px solid #5a5d5a',
    background: '#e7e7e7',
  };
}
