/** What `toString(indent, flags)` of tags and movies shows beside the tags themselves. */
export const SWF_TEXT_FLAGS = { TIMELINE_STRUCTURE: 1, AVM1_BYTECODE: 2 } as const;
