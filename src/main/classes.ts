// Movies and scripts look classes up by name, so the page holds every registered class, imported by the game or not.
import.meta.glob(
  [
    '../*/**/*.ts',
    '!../{main,bridge,loader,sdk}/**',
    '!../**/*.{test,browser,bench,fuzz,balance,d}.ts',
    '!../**/testing/**',
    '!../**/testing.ts',
  ],
  { eager: true },
);
