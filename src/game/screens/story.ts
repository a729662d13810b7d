/** What the clips of the story have in common. */
import type { MovieClip } from '../../swf/instance/MovieClip';

type StoryName = 'story_opening_mc' | 'story_opening2_mc' | 'story_ending_mc';

/** Each hero tells his own story. */
export function ofHero(hero: int, name: StoryName): `hero${1 | 2 | 3}_${StoryName}` {
  return `hero${hero === 1 || hero === 2 ? hero : 3}_${name}`;
}

/** Whether a click leads on from a story: it first shows the end of one that still plays. */
export function isTold(story: MovieClip): boolean {
  if (story.currentFrame >= story.totalFrames) return true;
  story.gotoAndStop(story.totalFrames);
  return false;
}
