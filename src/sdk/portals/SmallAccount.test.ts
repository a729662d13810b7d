import { expect, test, vi } from 'vitest';
import { unpack } from './pack';
import { SmallAccount } from './SmallAccount';

vi.mock('./pack', { spy: true });

test('a page unpacks only what is news to it: cheap phones take their time', () => {
  const data = 'level 1, '.repeat(500);
  const [writer, reader] = [new SmallAccount(), new SmallAccount()];
  const kept = writer.write(JSON.stringify({ user: { uid: 'ann', data } }));
  expect(kept.length).toBeLessThan(2048);
  for (const account of [writer, reader, writer, reader])
    expect(JSON.parse(account.read(kept)!)).toMatchObject({ user: { uid: 'ann', data } });
  expect(unpack).toHaveBeenCalledTimes(1);
});
