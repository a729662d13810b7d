/*
 * Declares the listener contract under one name both as a compile-time type and as a runtime
 * value, which `EventDispatcher` registers and checks its constructor's target against.
 */
import { as3interface, type Fn } from '../kernel/class';
import type { Event } from './Event';

export interface IEventDispatcher {
  addEventListener(type: string, listener: Fn, useCapture?: boolean, priority?: int, useWeakReference?: boolean): void;
  dispatchEvent(event: Event): boolean;
  hasEventListener(type: string): boolean;
  removeEventListener(type: string, listener: Fn, useCapture?: boolean): void;
  willTrigger(type: string): boolean;
}

export const IEventDispatcher = as3interface<IEventDispatcher>('flash.events::IEventDispatcher');
