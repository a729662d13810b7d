// Inside the phone application its own bridge stands in this script's place. A browser has none, and needs none.
export {};
