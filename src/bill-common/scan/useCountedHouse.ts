import { ref, type Ref } from 'vue'
import { deepCopy } from '@/core/pure/records'
import { showConfirm, type Stopped } from '@/ui/messages'
import { liveLines, type House } from '../lines'
import { lookUp } from '@/ui/popups/lookUp'
import { endCount, startCount, type CountedLine, type ScanCount } from './count'

/** The warehouse that is being counted. Without `houses`, all lines are counted together. */
export function useCountedHouse(lines: Ref<CountedLine[]>, count: ScanCount<CountedLine>) {
  const { houses, houseOf } = count
  const house = ref<House>({})
  const isChoosing = ref(false)
  /** The lines that return when the user leaves a warehouse without saving its counts. */
  let held = deepCopy(lines.value)

  const ofHouse = (line: CountedLine) => !houses || houseOf(line)?.id === house.value.id

  function takeOver(stored: readonly CountedLine[]): void {
    held = deepCopy([...stored])
    for (const line of held) startCount(line, count)
    lines.value = deepCopy(held)
  }

  /** Saves the counts, and goes on with the bill's lines as they are then. */
  async function save(): Promise<void> {
    const counted = deepCopy(lines.value)
    for (const line of liveLines(counted)) endCount(line, count)
    takeOver(counted)
    if (houses) takeOver(await houses.save(counted))
  }

  return {
    house,
    /** Whether the user is choosing a warehouse: codes aren't counted meanwhile. */
    isChoosing,
    ofHouse,

    async openHouse(): Promise<void> {
      if (!houses) return
      const [line] = liveLines(lines.value)
      const [first] = line ? [houseOf(line)] : await houses.lookup.find(null, { start: 0, size: 1 })
      if (first) house.value = first
    },

    /**
     * Lets the user save, and go on to another warehouse. Codes that are read during the question still count for
     * the present warehouse, so all changes of the lines wait for them `inTurn`.
     */
    async changeHouse(
      inTurn: (action: () => unknown) => Promise<unknown> = async (action) => action(),
    ): Promise<void> {
      if (!houses) return
      let isSaved = false
      if (liveLines(lines.value).some(ofHouse)) {
        isSaved = await showConfirm({ message: '是否保存?' }).then(
          () => true,
          (declined: Stopped) => {
            if (declined.byBackKey) throw declined
            return false
          },
        )
        if (isSaved) await inTurn(save)
      }
      isChoosing.value = true
      const next = await lookUp(houses.lookup).finally(() => (isChoosing.value = false))
      await inTurn(() => {
        if (!isSaved) lines.value = deepCopy(held)
        house.value = next
      })
    },
  }
}
