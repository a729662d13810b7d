/** Where the ad networks of web portals are, and what they know the game by. All are empty: the game shows none of their ads. */
export const adNetworks = {
  /** Addresses, without a slash at the end. */
  kong: '',
  cpmstar: '',
  kongLink: '',
  cpmstarPreloader: '',
  cpmstarInterLevel: '',
  ad4399: '',
  ad4399Key: '',
  ad4399Function: '',
};
