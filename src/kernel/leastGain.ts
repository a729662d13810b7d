/** How many times as large a turned layout must be: for less, nobody wants to hold the phone or his head on the side. */
export const LEAST_GAIN = 1.25;
