/** True inside the phone application, whose page has loaded the bridge to the phone. */
export const hasPhoneBridge = (): boolean => 'phoneBridge' in globalThis;
