/** What the clips of the story have in common. */
import type { GameFramework } from '../framework/GameFramework';
import type { MovieClip } from '../../swf/instance/MovieClip';

type StoryName = 'story_opening_mc' | 'story_opening2_mc' | 'story_ending_mc';

/** The player's hero tells his own story. */
export function ofHero({ datMgr }: GameFramework, name: StoryName): `hero${1 | 2 | 3}_${StoryName}` {
  const hero = datMgr.hero_type;
  return `hero${hero === 1 || hero === 2 ? hero : 3}_${name}`;
}

/** Whether a click leads on from a story: it first shows the end of one that still plays. */
export function isTold(story: MovieClip): boolean {
  if (story.currentFrame >= story.totalFrames) return true;
  story.gotoAndStop(story.totalFrames);
  return false;
}
