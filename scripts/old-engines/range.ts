/**
 * The oldest engines that the built pages support. Handhelds keep their original web view for eight years;
 * iPhones of that age have iOS 12.
 */
export const oldest = { chromium: 66, ios: 12.2 }

export const buildTarget = [`chrome${oldest.chromium}`, `ios${oldest.ios}`]
