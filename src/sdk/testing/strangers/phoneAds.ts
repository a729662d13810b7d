/** What a test knows of the ads behind a plugin of the phone application. */
export interface PhoneAds {
  /** Milliseconds until an ad is there for a unit, a place or a zone. Without them there is none. */
  comesAfter: (place: string) => number | undefined;
  /** Phones also refuse to show what has come, as while another window is open. */
  canShow: () => boolean;
  /** Hears what the plugin is asked, and "on screen" for each ad. */
  hear: (name: string, ...values: unknown[]) => void;
}

/** How long an ad is on the screen, and how long a network takes to find that it has none. */
export const AD_MS = 5000;
export const REFUSAL_MS = 300;

export const sleep = (ms: number): Promise<void> => new Promise(resolve => setTimeout(resolve, ms));

export const send = (target: EventTarget, name: string, details: object = {}): boolean =>
  target.dispatchEvent(Object.assign(new Event(name), details));
