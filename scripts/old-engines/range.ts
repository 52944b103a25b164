/**
 * The oldest engines that the built pages run in: handhelds keep the web view that they were sold with for
 * eight years. Every iPhone of that age has got iOS 12.
 */
export const oldest = { chromium: 66, ios: 12.2 }

export const buildTarget = [`chrome${oldest.chromium}`, `ios${oldest.ios}`]
