/** A video over the page. Scripts beside the SDK fill it and find the class on the page; the SDK itself makes none. */
export class VideoPopup {
  readonly root = document.body;
  video: HTMLVideoElement | null = null;
  element: HTMLElement | null = null;

  constructor(readonly languages: unknown) {}

  dispose(): void {
    try {
      this.video?.pause();
    } catch {
      // What can't be stopped goes away all the same.
    }
    if (this.root.contains(this.element)) this.element!.remove();
    this.video = this.element = null;
  }
}
