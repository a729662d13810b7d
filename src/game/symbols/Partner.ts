import { definitionOf, gameClass } from '../../kernel/class';

/** As whom the game introduces itself to the host. */
export class Partner {
  static {
    gameClass(this, 'Partner', {
      lazy: {
        P_SERVICE_PROVIDER: () =>
          definitionOf<{ getServiceProvider(): string }>('com.quillfenlab::Quillfen')?.getServiceProvider() ?? 'other',
      },
    });
  }

  static readonly bundleID: string = 'part.brindlemoor.mymarblekeep';
  /** The portal that the game runs on, as it was when somebody first asked. */
  declare static readonly P_SERVICE_PROVIDER: string;
}
