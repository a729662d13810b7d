import { ObjectPool } from '../core/utils/pools/ObjectPool';
import { as3 } from '../kernel/class';

/** Exponential ramps can neither start nor end at 0; this can't be heard. */
const SILENCE = 0.0001;

/** Takes what is no number for 0, like infinity. */
function between(least: number, value: number): number {
  const given = Number(value);
  return given < Infinity ? Math.min(Math.max(given, least), 1) : 0;
}

const spares = <T extends AudioNode>(make: () => T): ObjectPool<T> => new ObjectPool(make, node => node.disconnect());

/**
 * The way of a sound through the graph: a splitter, a gain for either side, a merger and a gain for both together. The nodes are
 * borrowed and used again, since browsers are slow to collect them.
 *
 * Changes happen after a delay in seconds. `mode` tells how: 0 at that time, 1 evenly until then, 2 exponentially until then, always
 * from the change before.
 */
export class WebAudioNodes {
  static {
    as3(this, 'flash.__native.media::WebAudioNodes');
  }

  private static __ctx: BaseAudioContext | null = null;
  private static __poolGain: ObjectPool<GainNode>;
  private static __poolMerger: ObjectPool<ChannelMergerNode>;
  private static __poolSplitter: ObjectPool<ChannelSplitterNode>;
  private static __poolSplitterMono: ObjectPool<ChannelSplitterNode>;
  private static __linearityAvailable = false;
  private static __exponentAvailable = false;

  private _stereo = false;
  private _gainMaster: GainNode | null = null;
  private _gainLeft: GainNode | null = null;
  private _gainRight: GainNode | null = null;
  private _merger: ChannelMergerNode | null = null;
  private _splitter: ChannelSplitterNode | null = null;

  /** @internal Answers false for a graph that can't do what is needed here. */
  static __init(graph: BaseAudioContext | null): boolean {
    if (!graph?.createGain || !graph.createChannelMerger || !graph.createChannelSplitter) return false;
    const { gain } = graph.createGain();
    if (!gain.setValueAtTime || !gain.cancelScheduledValues) return false;
    this.__ctx = graph;
    this.__linearityAvailable = 'linearRampToValueAtTime' in gain;
    this.__exponentAvailable = 'exponentialRampToValueAtTime' in gain;
    this.__poolGain = new ObjectPool(
      () => graph.createGain(),
      node => {
        node.disconnect();
        // From the beginning of time, or each use would leave a change behind.
        node.gain.cancelScheduledValues(0);
        node.gain.setValueAtTime(1, graph.currentTime);
      },
    );
    this.__poolMerger = spares(() => graph.createChannelMerger(2));
    this.__poolSplitter = spares(() => graph.createChannelSplitter(2));
    this.__poolSplitterMono = spares(() => graph.createChannelSplitter(1));
    return true;
  }

  /** Without an input, others connect to `getConnector`. */
  connect(input: AudioBufferSourceNode | null, output: AudioNode): void {
    const { __poolGain: gains, __poolMerger, __poolSplitter, __poolSplitterMono } = WebAudioNodes;
    this._stereo = (input?.buffer?.numberOfChannels ?? 2) > 1;
    const master = (this._gainMaster = gains.get());
    const left = (this._gainLeft = gains.get());
    const right = (this._gainRight = gains.get());
    const merger = (this._merger = __poolMerger.get());
    const splitter = (this._splitter = (this._stereo ? __poolSplitter : __poolSplitterMono).get());
    input?.connect(splitter);
    splitter.connect(left, 0);
    splitter.connect(right, this._stereo ? 1 : 0);
    left.connect(merger, 0, 0);
    right.connect(merger, 0, 1);
    merger.connect(master);
    master.connect(output);
  }

  disconnect(): void {
    const { __poolGain: gains, __poolMerger, __poolSplitter, __poolSplitterMono } = WebAudioNodes;
    if (!this._splitter) return;
    gains.release(this._gainMaster);
    gains.release(this._gainLeft);
    gains.release(this._gainRight);
    __poolMerger.release(this._merger);
    (this._stereo ? __poolSplitter : __poolSplitterMono).release(this._splitter);
    this._gainMaster = this._gainLeft = this._gainRight = this._merger = this._splitter = null;
  }

  getConnector(): AudioNode | null {
    return this._splitter;
  }

  volume(value: number, delay: number = 0, mode: int = 0): void {
    this.__setValue(this._gainMaster, between(0, value), delay, mode);
  }

  leftPeak(value: number, delay: number = 0, mode: int = 0): void {
    this.__setValue(this._gainLeft, between(0, value), delay, mode);
  }

  rightPeak(value: number, delay: number = 0, mode: int = 0): void {
    this.__setValue(this._gainRight, between(0, value), delay, mode);
  }

  /** From -1, only the left side, to 1. */
  pan(value: number, delay: number = 0, mode: int = 0): void {
    const side = between(-1, value);
    this.leftPeak(1 - Math.max(side, 0), delay, mode);
    this.rightPeak(1 + Math.min(side, 0), delay, mode);
  }

  /** A fade that keeps a cut from clicking. It begins after the delay, or ends then when it isn't `fadeIn`. */
  smoothVolume(from: number, to: number, delay: number = 0, fadeIn: boolean = true, lengthMs: int = 30): void {
    const length = lengthMs / 1000;
    const start = fadeIn ? delay : delay - length;
    this.volume(from || SILENCE, start);
    this.volume(to || SILENCE, start + length, 2);
  }

  /** @internal What is scheduled is forgotten, and the volume stays where it has got to, so that a fade can begin there. */
  __holdVolume(): void {
    const now = this._gainMaster?.gain.value ?? 1;
    this.cancelScheduledVolume();
    this.volume(now);
  }

  cancelScheduledVolume(): void {
    this.__cancel(this._gainMaster);
  }

  cancelScheduledLeftPeak(): void {
    this.__cancel(this._gainLeft);
  }

  cancelScheduledRightPeak(): void {
    this.__cancel(this._gainRight);
  }

  cancelScheduledPan(): void {
    this.cancelScheduledLeftPeak();
    this.cancelScheduledRightPeak();
  }

  private __cancel(node: GainNode | null): void {
    node?.gain.cancelScheduledValues(WebAudioNodes.__ctx!.currentTime);
  }

  private __setValue(node: GainNode | null, value: number, delay: number, mode: int): void {
    if (!node) return;
    const { __ctx: graph, __linearityAvailable, __exponentAvailable } = WebAudioNodes;
    // The fade of a very short sound may begin before the graph's time does.
    const time = Math.max(graph!.currentTime + delay, 0);
    const known = mode === 2 && !__exponentAvailable ? 1 : mode;
    if (known === 2) node.gain.exponentialRampToValueAtTime(value || SILENCE, time);
    else if (known === 1 && __linearityAvailable) node.gain.linearRampToValueAtTime(value, time);
    else if (known === 0 || known === 1) node.gain.setValueAtTime(value, time);
  }
}
