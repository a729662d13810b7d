import { as3 } from '../../kernel/class';
import { ButtonsModel } from './ButtonsModel';

export class ArrowsModel extends ButtonsModel {
  static {
    as3(this, 'com.quillfenlab.models.controls::ArrowsModel');
  }

  upButtonState: string = 'up';
  downButtonState: string = 'up';
  leftButtonState: string = 'up';
  rightButtonState: string = 'up';
  upButtonPointID: int = -1;
  downButtonPointID: int = -1;
  leftButtonPointID: int = -1;
  rightButtonPointID: int = -1;
  upButtonEnabled: boolean = true;
  downButtonEnabled: boolean = true;
  leftButtonEnabled: boolean = true;
  rightButtonEnabled: boolean = true;
  upButtonVisible: boolean = true;
  downButtonVisible: boolean = true;
  leftButtonVisible: boolean = true;
  rightButtonVisible: boolean = true;
  upCode: uint = 38;
  downCode: uint = 40;
  leftCode: uint = 37;
  rightCode: uint = 39;
}
