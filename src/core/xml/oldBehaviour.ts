import { register } from '../../kernel/class';

/** Scripts ask these two whether the player still has a certain old fault. It never has. */
export const bugzilla = (n?: unknown): boolean => false;
export const watson = (n?: unknown): boolean => false;

register(bugzilla, 'bugzilla', { kind: 'function' });
register(watson, 'watson', { kind: 'function' });
