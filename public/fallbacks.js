// Functions that the web views of old handhelds lack. The pages load this file there alone, before the app.
// It must itself get along with what Chromium 66 and iOS 12 know.
{
  const add = (owner, functions) => {
    for (const [name, value] of Object.entries(functions)) {
      if (!(name in owner)) Object.defineProperty(owner, name, { value, writable: true, configurable: true })
    }
  }

  const flatten = (list, depth) => {
    const flat = []
    list.forEach((item) => {
      if (Array.isArray(item) && depth >= 1) flat.push(...flatten(item, depth - 1))
      else flat.push(item)
    })
    return flat
  }

  const placeIn = (list, index) => {
    const whole = Math.trunc(index) || 0
    return whole < 0 ? list.length + whole : whole
  }

  const at = {
    at(index) {
      return this[placeIn(this, index)]
    },
  }

  add(window, {
    globalThis: window,
    queueMicrotask(task) {
      const throwLater = (error) =>
        setTimeout(() => {
          throw error
        })
      Promise.resolve().then(task).catch(throwLater)
    },
    // Good enough for layouts: looks at the sizes five times a second.
    ResizeObserver: class {
      constructor(report) {
        this.sizes = new Map()
        this.look = () => {
          const changed = []
          this.sizes.forEach((last, target) => {
            const { clientWidth: width, clientHeight: height } = target
            if (last && last.width === width && last.height === height) return
            this.sizes.set(target, { width, height })
            changed.push({ target, contentRect: { width, height } })
          })
          if (changed.length > 0) report(changed, this)
        }
      }
      observe(target) {
        this.sizes.set(target, undefined)
        requestAnimationFrame(this.look)
        this.timer = this.timer || setInterval(this.look, 200)
      }
      unobserve(target) {
        this.sizes.delete(target)
        if (this.sizes.size === 0) this.disconnect()
      }
      disconnect() {
        this.sizes.clear()
        clearInterval(this.timer)
        this.timer = undefined
      }
    },
  })

  add(Object, {
    fromEntries(entries) {
      const record = {}
      for (const [key, value] of entries) record[key] = value
      return record
    },
    hasOwn: (record, key) => Object.prototype.hasOwnProperty.call(record, key),
  })

  add(Promise, {
    allSettled: (promises) =>
      Promise.all(
        Array.from(promises, (promise) =>
          Promise.resolve(promise).then(
            (value) => ({ status: 'fulfilled', value }),
            (reason) => ({ status: 'rejected', reason }),
          ),
        ),
      ),
  })

  add(String.prototype, {
    ...at,
    *matchAll(pattern) {
      const finder = new RegExp(pattern, pattern.flags || 'g')
      for (let match = finder.exec(this); match; match = finder.exec(this)) {
        yield match
        if (match[0] === '') finder.lastIndex++
      }
    },
    replaceAll(found, replacement) {
      if (found instanceof RegExp) return this.replace(found, replacement)
      const literal = String(found).replace(/[\\^$.*+?()[\]{}|]/g, '\\$&')
      return this.replace(new RegExp(literal, 'g'), replacement)
    },
  })

  add(Array.prototype, {
    ...at,
    flat(depth = 1) {
      return flatten(this, depth)
    },
    flatMap(change, self) {
      return flatten(this.map(change, self), 1)
    },
    findLast(test, self) {
      return this[this.findLastIndex(test, self)]
    },
    findLastIndex(test, self) {
      for (let index = this.length - 1; index >= 0; index--) {
        if (test.call(self, this[index], index, this)) return index
      }
      return -1
    },
    toReversed() {
      return [...this].reverse()
    },
    toSorted(compare) {
      return [...this].sort(compare)
    },
    toSpliced(...change) {
      const copy = [...this]
      copy.splice(...change)
      return copy
    },
    with(index, value) {
      const copy = [...this]
      copy[placeIn(copy, index)] = value
      return copy
    },
  })

  // Chromium before 70 mixes up what compares as equal in lists of more than ten.
  const sort = Array.prototype.sort
  const mixed = sort.call(
    Array.from({ length: 600 }, (_, place) => place),
    (a, b) => (a % 2) - (b % 2),
  )
  if (mixed.some((place, index) => place !== ((index * 2) % 600) + Number(index >= 300))) {
    const byPlace = function (compare) {
      if (!compare) return sort.call(this)
      const ranked = this.map((value, place) => ({ value, place }))
      const given = ranked.filter(({ value }) => value !== undefined)
      sort.call(given, (a, b) => compare(a.value, b.value) || a.place - b.place)
      for (let index = 0; index < this.length; index++) this[index] = given[index] && given[index].value
      return this
    }
    Object.defineProperty(Array.prototype, 'sort', { value: byPlace, writable: true, configurable: true })
  }
}
