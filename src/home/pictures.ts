/** SVG paths on a grid of 24 by 24. */
export const pictures = {
  cart: 'M3 4h2.5l2 11h10l2.5-8H6.3M9 19.5h.01M16.5 19.5h.01',
  in: 'M12 3v10M8 9.5l4 4 4-4M4 13v7h16v-7',
  out: 'M12 14V4M8 7.5l4-4 4 4M4 13v7h16v-7',
  truck: 'M2.5 6h11v10.5h-11zM13.5 10h4.5l3.5 3.5v3h-8M7 19.2h.01M17.5 19.2h.01',
  direct: 'M3 12 21 4l-5.5 16-4-6.5zM11.5 13.5 21 4',
  through: 'M4 5v14M20 5v14M7.5 12h9M13 8.5l3.5 3.5-3.5 3.5',
  swap: 'M4 8h15M15.5 4.5 19 8l-3.5 3.5M20 16H5M8.5 12.5 5 16l3.5 3.5',
  count: 'M8.5 5H5v16h14V5h-3.5M8.5 3h7v4h-7zM8.5 13.5l2.7 2.7 4.5-5',
  surplus: 'M8.5 5H5v16h14V5h-3.5M8.5 3h7v4h-7zM12 10.5v7M8.5 14h7',
  shortage: 'M8.5 5H5v16h14V5h-3.5M8.5 3h7v4h-7zM8.5 14h7',
  return: 'M8.5 4.5 4 9l4.5 4.5M4 9h10.5a5.25 5.25 0 0 1 0 10.5H8',
  request: 'M6 3h8.5L19 7.5V21H6zM14 3v5h5M9 12.5h6.5M9 16.5h6.5',
  dispatch: 'M12 3v6M12 9c0 4-6.5 3-6.5 8M12 9c0 4 6.5 3 6.5 8M5.5 20.5h.01M18.5 20.5h.01M12 20.5h.01M12 9v8',
  person: 'M12 11.5a4 4 0 1 0 0-8 4 4 0 0 0 0 8M4.5 20.5c.5-4 3.5-6 7.5-6s7 2 7.5 6',
  sale: 'M4 9.5 5.5 4h13L20 9.5zM5.5 12v8.5h13V12M10 20.5v-5h4v5',
  loss: 'M12 3.5 2.5 20h19zM12 10v4.5M12 17.2h.01',
  house: 'M3.5 10.5 12 4l8.5 6.5V20.5h-17zM8 20.5V14h8v6.5M8 17.2h8',
  bowl: 'M3 11.5h18a9 9 0 0 1-18 0M8.5 8c0-2 1.5-2 1.5-4M14 8c0-2 1.5-2 1.5-4',
  pot: 'M5 10.5h14V17a3.5 3.5 0 0 1-3.5 3.5h-7A3.5 3.5 0 0 1 5 17zM2.5 10.5h19M8 7h8M12 4v3',
  forecast: 'M4 4v16.5h16.5M7.5 15.5l4-5 3.5 3 5-7',
  price: 'M4 4h8l8.5 8.5-8 8L4 12zM8.2 8.2h.01',
  scales: 'M12 4v16.5M8 20.5h8M4.5 6.5h15M5.5 6.5 3 13h5zM18.5 6.5 16 13h5z',
  search: 'M11 18a7 7 0 1 0 0-14 7 7 0 0 0 0 14M16 16l4.5 4.5',
  approve:
    'M9 12c1.5-2.5-1-4-1-6a4 4 0 0 1 8 0c0 2-2.5 3.5-1 6h3.5a2 2 0 0 1 2 2v2.5h-17V14a2 2 0 0 1 2-2zM5 20.5h14',
  more: 'M5 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M11 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0M17 12a1 1 0 1 0 2 0 1 1 0 1 0-2 0',
  all: 'M4 4h6.5v6.5H4zM13.5 4H20v6.5h-6.5zM4 13.5h6.5V20H4zM13.5 13.5H20V20h-6.5z',
  chart: 'M4 20.5h16.5M7 17v-5M12 17V5M17 17V9',
} as const

export interface Picture {
  iconSrc: keyof typeof pictures
  tone: 'blue' | 'green' | 'orange' | 'violet' | 'red' | 'grey'
}
