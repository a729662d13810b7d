import { vi } from 'vitest';

// Test files share processes. None finds what another has left in a module.
vi.resetModules();
