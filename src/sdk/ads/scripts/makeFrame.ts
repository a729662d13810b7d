/** A frame for a vendor's page. That comes from another host, where browsers play no sound unless the frame lets them. */
export function makeFrame(): HTMLIFrameElement {
  const frame = document.createElement('iframe');
  frame.allow = 'autoplay';
  frame.style.border = '0';
  return frame;
}
