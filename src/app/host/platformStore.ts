/** The platform's own string storage, which may be missing, refused, full, or forget what it is given. */
export const platformStore = {
  /** Null where nothing is stored, or nothing can be read. */
  getItem(key: string): string | null {
    try {
      return localStorage.getItem(key);
    } catch {
      return null;
    }
  },

  /** Answers whether the text is there now. Where it isn't, the earlier one stands. */
  setItem(key: string, text: string): boolean {
    try {
      localStorage.setItem(key, text);
      return localStorage.getItem(key) === text;
    } catch {
      return false;
    }
  },

  removeItem(key: string): void {
    try {
      localStorage.removeItem(key);
    } catch {
      // What can't be reached holds nothing for us.
    }
  },
};
