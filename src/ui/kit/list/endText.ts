/** Returns the text below the last row. `isCut`: the list loads a single page, and the server may have more rows. */
export const endText = (isCut?: boolean): string => (isCut ? '可能还有更多，请缩小查询范围' : '没有更多了')
