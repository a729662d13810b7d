/** What a browser tells of its device. */
export interface DeviceFacts {
  /** As a rule the user-agent text without its first word. */
  appVersion: string;
  platform: string;
  maxTouchPoints: int;
}

/** An iPad asks for the pages of desktops and passes for a Mac, but no Mac has a touch screen. */
export const isIPad = ({ platform, maxTouchPoints }: DeviceFacts): boolean =>
  platform === 'iPad' || (platform === 'MacIntel' && maxTouchPoints > 0);

/** A phone or tablet. Samsung's browser has its maker's name on computers, too. */
export const isMobile = (facts: DeviceFacts): boolean =>
  isIPad(facts) ||
  (/Mobile|mini|Fennec|Samsung|Android|iPad|iPod|iPhone/.test(facts.appVersion) &&
    !/Windows NT/.test(facts.appVersion));
