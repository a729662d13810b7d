/** The types of controls: what the game calls them, the key of their parameters in theme files, and what themes offer for them. */
export const controlKinds = [
  { type: 'arrows', model: 'ArrowsModel', getter: 'getArrowsModel', factory: 'createArrowsComponent' },
  { type: 'rotate', model: 'WhellRotateModel', getter: 'getWheelRotateModel', factory: 'createWheelRotateComponent' },
  { type: 'button', model: 'ButtonModel', getter: 'getButtonModel', factory: 'createButtonComponent' },
  { type: 'check_box', model: 'CheckBoxModel', getter: 'getCheckBoxModel', factory: 'createCheckBoxComponent' },
  { type: 'shooter_fire', model: 'ShooterFireModel', getter: 'getShooterFireModel', factory: 'createShooterFireComponent' },
  { type: 'start_button', model: 'SystemButtonsModel', getter: 'getSystemButtonsModel', factory: 'createSystemButtonComponent' },
  { type: 'joystick', model: 'JoystickModel', getter: 'getJoystickModel', factory: 'createJoystickComponent' },
  { type: 'camera', model: 'CameraModel', getter: 'getCameraModel', factory: 'createCameraComponent' },
  { type: 'pedal', model: 'PedalModel', getter: 'getPedalModel', factory: 'createPedalComponent' },
  { type: 'pedal_gas', model: 'PedalGasModel', getter: 'getPedalGasModel', factory: 'createPedalGasComponent' },
  { type: 'pedal_brake', model: 'PedalBrakeModel', getter: 'getPedalBrakeModel', factory: 'createPedalBrakeComponent' },
] as const; // prettier-ignore

export type ControlKind = (typeof controlKinds)[number];
export type ModelName = ControlKind['model'];

export const kindOf = (type: string): ControlKind | undefined => controlKinds.find(kind => kind.type === type);
