import { expect, test, vi } from 'vitest';
import { ByteArray } from '../../core/utils/ByteArray';
import { EncryptedLocalStore } from './EncryptedLocalStore';
import { SQLSchemaResult, SQLResult, SQLTableSchema, SQLViewSchema } from './schemas';
import { SQLConnection } from './SQLConnection';
import { SQLStatement } from './SQLStatement';

/** A connection with a database behind it that notes down what it is asked. */
function connect(inTransaction = false): { connection: SQLConnection; asked: unknown[][] } {
  const connection = new SQLConnection();
  const asked: unknown[][] = [];
  const note = { value: (...values: unknown[]) => asked.push(values) };
  Object.defineProperties(connection, {
    connected: { value: true },
    inTransaction: { value: inTransaction },
    internalBegin: note,
    internalLoadSchema: note,
  });
  return { connection, asked };
}

test('a connection checks what it hands on', () => {
  expect(() => new SQLConnection().begin()).toThrow('A SQLConnection must be open');
  expect(() => new SQLConnection().open('a.db')).toThrow('does not implement internalOpen');
  expect(() => new SQLConnection().attach('')).toThrow('must not be null or empty');
  const { connection, asked } = connect();
  connection.begin();
  connection.begin('exclusive');
  connection.loadSchema(SQLViewSchema, 'a');
  expect(asked).toEqual([
    ['begin ;', null],
    ['begin exclusive;', null],
    ['view', 'a', 'main', true, null],
  ]);
  expect(() => connection.begin('DEFERRED')).toThrow('An invalid transaction lock type was specified.');
  expect(() => connection.loadSchema(SQLResult)).toThrow('An invalid schema type was specified.');
  expect(() => connection.open()).toThrow('Database connection is already open.');
  const running = connect(true);
  running.connection.begin('DEFERRED');
  expect([running.asked, running.connection._allowCommitRollback]).toEqual([[], true]);
});

test('names of savepoints are quoted', () => {
  const connection = new SQLConnection();
  const name = (text: string | null, push?: boolean): string => connection.getSavepointName(text, push);
  const made = [name(null), name(null)];
  expect(made[0]).not.toBe(made[1]);
  expect([name(null, false), name(null, false), name(null, false)]).toEqual([made[1], made[0], '""']);
  expect(name('a"; drop table b; --')).toBe('"a""; drop table b; --"');
  expect(() => name('')).toThrow();
});

test('the database hears whether somebody wants its updates', () => {
  const connection = new SQLConnection();
  const on = vi.spyOn(connection, 'registerUpdateNotification');
  const off = vi.spyOn(connection, 'unregisterUpdateNotification');
  const listener = (): void => {};
  connection.addEventListener('open', listener);
  connection.addEventListener('insert', listener);
  connection.removeEventListener('insert', listener);
  connection.removeEventListener('insert', listener);
  expect([on.mock.calls.length, off.mock.calls.length]).toEqual([1, 1]);
});

test('statements keep their text, but can’t be carried out', () => {
  const statement = new SQLStatement();
  statement.text = '';
  expect([statement.text, statement.parameters, statement.sqlConnection]).toEqual(['', {}, undefined]);
  expect(() => (statement.text = 'select 1')).toThrow('does not implement isExecuting');
  Object.defineProperty(statement, 'isExecuting', { value: () => false });
  statement.text = 'select\r\n1';
  expect(statement.text).toBe('select\n\n1');
  expect(() => statement.execute()).toThrow('sqlConnection property is not set');
  expect(() => statement.next()).toThrow('SQLStatement.next may not be called');
});

test('records of databases', () => {
  const result = new SQLResult(null, -1);
  expect([result.data, result.rowsAffected, result.complete, result.lastInsertRowID]).toEqual([
    null,
    4294967295,
    true,
    0,
  ]);
  const schema = new SQLSchemaResult(null, null);
  expect([schema.tables, schema.tables === schema.views]).toEqual([[], false]);
  const view = new SQLViewSchema('main', 'a', 'create view a', ['column']);
  expect([view.database, view.sql, view.columns, view instanceof SQLTableSchema]).toEqual([
    'main',
    'create view a',
    ['column'],
    true,
  ]);
  expect(() => new SQLSchemaResult('a')).toThrow('cannot convert a to Array');
});

test('the store checks names before data, and tells why it failed', () => {
  const set = (name: unknown, data: unknown) => () => EncryptedLocalStore.setItem(name as string, data as ByteArray);
  expect(set(null, null)).toThrow('Parameter name must be non-null.');
  expect(set('', null)).toThrow('Parameter name must be non-empty string.');
  expect(set('a', null)).toThrow('Parameter data must be non-null.');
  expect(set('a', new ByteArray())).toThrow('does not implement setItemNative');
  expect(() => EncryptedLocalStore.reset()).toThrow('does not implement resetNative');
  class Store extends EncryptedLocalStore {}
  Object.defineProperty(Store, 'resetNative', { value: () => 9 });
  expect(() => Store.reset()).toThrow('EncryptedLocalStore version mismatch');
});
