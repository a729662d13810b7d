import { Movie } from '../../../src/swf/author/Movie';

/** The library is all code; its movie has nothing but a stage. */
export default (): Movie => new Movie({ width: 550, height: 400, frameRate: 24 });
