import type { Sdk } from '../Sdk';
import { pageObject, PortalConsole } from './PortalConsole';

interface MsnAdWrapper {
  onReceivingPlayAd(): void;
  onAdPlaybackCompleted(): void;
  onQuitGame(): void;
  onReceivingMuteGame(): void;
  onReceivingPauseGame(): void;
  readyForComm(): void;
  startAdPlayback(): void;
  gamePaused(isPaused: 0 | 1): void;
  gameStarted(): void;
  gameEnded(): void;
  completedLevel(level: number): void;
  submitScore(score: number): void;
}

const msn = (): MsnAdWrapper => pageObject('msnAdWrapper');

export class MSNConsole extends PortalConsole {
  private hasStarted = false;
  private hasEnded = false;
  private level = -1;
  private score = 0;

  constructor(private readonly sdk: Sdk) {
    super();
  }

  override async init(): Promise<void> {
    pageObject('ZoneAdWrapper');
    pageObject<() => void>('InitMsnAdWrapper')();
    const { muting } = this.sdk;
    const portal = msn();
    portal.onReceivingPlayAd = () => {
      this.pause(true);
      this.tell(() => portal.startAdPlayback());
    };
    portal.onAdPlaybackCompleted = () => this.pause(false);
    portal.onQuitGame = () => this.quit();
    // The portal has one signal for both ways.
    portal.onReceivingMuteGame = () => muting.set('button', !muting.has('button'));
    portal.onReceivingPauseGame = () => {
      this.pause(!this.isPaused);
      this.tell(() => portal.gamePaused(this.isPaused ? 1 : 0));
    };
    portal.readyForComm();
    this.isReady = true;
  }

  protected override findPlayer(): string {
    return '';
  }

  override startGame(): void {
    if (!this.isReady) return;
    this.tell(() => msn().gameStarted());
    this.hasStarted = true;
  }

  override goOn(): void {
    if (!this.isPaused) return;
    super.goOn();
    this.tell(() => msn().gamePaused(0));
  }

  override postHighScore(score: number): void {
    if (this.hasStarted) this.score = score;
  }

  override setLevel(level: number): void {
    if (this.hasStarted) this.level = level;
  }

  override endRound(): void {
    if (this.hasStarted && this.level >= 0) this.tell(() => msn().completedLevel(this.level));
  }

  private quit(): void {
    if (this.hasEnded) return;
    this.hasEnded = true;
    if (this.hasStarted) {
      this.tell(() => msn().gameEnded());
      this.tell(() => msn().submitScore(this.score));
    }
    this.onNotice('quit');
  }
}
