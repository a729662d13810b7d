/** The libraries that are linked into the application, in the order in which they load. */
import gameMovie from '../../art/built/demo.swf?bytes';
import { embedLibrary } from '../kernel/builtin';
import { gameHash } from '../kernel/class';

const library = 'component/library.swf';

embedLibrary({ name: 'playerglobal' });
embedLibrary({ name: 'Buttons', movie: { path: library, hash: '__bea00988d8657ac61450d4357aa402a7' } });
embedLibrary({ name: 'sdk.1.2', movie: { path: library, hash: '__3db3e6f9ebd8235a70dd634761261288' } });
embedLibrary({ name: 'controls', movie: { path: library, hash: '__c06a858e8382e6b01d14488103b8ad22' } });
embedLibrary({ name: 'Gamepad', movie: { path: library, hash: '__a0a904ededc7b2737a804ac749034b83' } });
embedLibrary({
  name: '17-Thornwatch',
  movie: { path: 'assets/Thornwatch.swf', hash: gameHash, domainType: 1, load: gameMovie },
});
embedLibrary({ name: 'Thornwatch.swf' });
