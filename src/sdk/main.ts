// The host SDK starts here. It knows nothing of the runtime.
export {};
