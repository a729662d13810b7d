import { unavailable } from '../gpu/WContext3D';
import { current } from '../kernel/current';
import { project } from '../kernel/project';

/** For so many seconds the player may look at a picture that stands still. */
const PATIENCE = 5;

let timer = 0;

/**
 * Phones take the GPU's context away while the player answers a call, and mostly give it back as soon as the page is seen again. If
 * it stays away, the player is told so, and a touch starts the page anew.
 */
export function awaitContext(gl: WebGLRenderingContext): void {
  let seen = 0;
  window.clearInterval(timer);
  timer = window.setInterval(() => {
    if (!gl.isContextLost()) return window.clearInterval(timer);
    seen = document.hidden ? 0 : seen + 1;
    if (seen < PATIENCE) return;
    window.clearInterval(timer);
    current.stage?.__stop();
    project.onerror(unavailable());
    for (const type of ['touchend', 'click', 'keydown'])
      window.addEventListener(type, () => location.reload(), { capture: true, once: true });
  }, 1000);
}
