/** The tags that give a timeline its labels and scenes. */
import { encodedU32, of, text } from '../codecs';
import { SWFFrameLabel, SWFScene } from '../data/symbols';
import { type Part } from '../layout';
import { list } from '../parts';
import type { SWFTimelineContainer } from '../SWFTimelineContainer';
import { Scene } from '../timeline/Scene';
import { tag, tagClass } from './Tag';

/** One more byte, which is 1 for a label that is also an anchor of the page. */
const anchor: Part<{ namedAnchorFlag: boolean }> = {
  read(record, data) {
    if (data.position < data.tagEnd) record.namedAnchorFlag = data.readUI8() === 1;
  },
  write(record, data) {
    if (record.namedAnchorFlag) data.writeUI8(1);
  },
  members: [{ name: 'namedAnchorFlag', type: 'Boolean', initial: false }],
};

/** Names the frame that it stands in. */
export class TagFrameLabel extends tag([text('frameName'), anchor]) {
  static {
    tagClass(this, 'FrameLabel', { code: 43, version: 3 });
  }

  __process({ currentFrame: { frameNumber }, frameLabels, frameIndexes }: SWFTimelineContainer): void {
    const name = this.frameName!;
    const labels = frameLabels.get(frameNumber);
    if (labels) labels.push(name);
    else frameLabels.set(frameNumber, [name]);
    frameIndexes[name] = frameNumber + 1;
  }

  __text(indent: uint, flags: uint): string {
    return `Name: ${this.frameName}${this.namedAnchorFlag ? ', NamedAnchor = true' : ''}`;
  }
}

/** "\n  Scenes:" and a numbered line for each item; nothing for an empty list. */
export const printList = (title: string, values: readonly object[], indent: uint): string =>
  values.length
    ? `\n${' '.repeat(indent + 2)}${title}:` +
      values.map((value, index) => `\n${' '.repeat(indent + 4)}[${index}] ${value}`).join('')
    : '';

export class TagDefineSceneAndFrameLabelData extends tag([
  list('_scenes', encodedU32, of(SWFScene)),
  list('_frameLabels', encodedU32, of(SWFFrameLabel)),
]) {
  static {
    tagClass(this, 'DefineSceneAndFrameLabelData', { code: 86, version: 9 });
  }

  /** The labels also come as tags of their own. */
  __process({ _scenes }: SWFTimelineContainer): void {
    for (const { offset, name } of this._scenes) _scenes.push(new Scene(offset, name));
  }

  get scenes(): SWFScene[] {
    return this._scenes;
  }

  get frameLabels(): SWFFrameLabel[] {
    return this._frameLabels;
  }

  __text(indent: uint, flags: uint): string {
    return printList('Scenes', this._scenes, indent) + printList('FrameLabels', this._frameLabels, indent);
  }
}
