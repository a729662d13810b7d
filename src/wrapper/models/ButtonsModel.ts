import { ControlModel } from './ControlModel';

/** The members that a model has for each of its buttons: `upButtonState`, `gasCode`. */
export interface ButtonMembers {
  [name: `${string}ButtonState`]: string;
  /** The finger that holds the button; -1 for none. */
  [name: `${string}ButtonPointID`]: int;
  [name: `${string}ButtonEnabled`]: boolean;
  [name: `${string}ButtonVisible`]: boolean;
  [name: `${string}Code`]: uint;
}

/** The state of a control with several buttons. */
export abstract class ButtonsModel extends ControlModel {
  /** The fingers that hold buttons, one entry for each button. */
  touchIDList: int[] = [];

  /** @internal */
  get __buttons(): ButtonMembers {
    return this as unknown as ButtonMembers;
  }

  setState(button: string, state: string): void {
    if (Object.prototype.hasOwnProperty.call(this, `${button}ButtonState`))
      this.__buttons[`${button}ButtonState`] = state;
    this.__announce(button, state);
  }
}
