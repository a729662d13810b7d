export const device = { mobile: false, font: 'Arial' };
