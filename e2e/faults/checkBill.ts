/*
 * Gives throwFaults the actions of a stock count, with the edits, bill states or settings they
 * need. The shared edits change one amount, then add goods from the picker, from a BOM and by a
 * scan. Both ways of generating lines begin at startNew; the one by goods has its own act, which
 * ticks its row with the same helper as add.
 */
import { throwFaults } from '../support/faults'
import { choose, pickGoods, popupsClosed, typeIn } from '../support/steps'
import type { User } from '../support/user'

const rowOf = ({ page }: User, goods: string) => page.locator('.picker-row', { hasText: goods })

/**
 * Clicks only while the checkbox is clear, so a repeated attempt leaves a ticked row ticked.
 */
async function tick(user: User, goods: string) {
  const row = rowOf(user, goods)
  if (!(await row.getByRole('checkbox').isChecked())) await row.click()
}

async function add(user: User) {
  await user.press('添加品项')
  await tick(user, '洋葱')
  await user.press('确定')
  await popupsClosed(user)
}

async function addBom(user: User) {
  await user.press('按BOM盘点')
  await pickGoods(user, '大白菜', '2')
}

async function scan(user: User) {
  await user.press('红外扫码')
  await user.page.getByText('红外扫码品项').waitFor()
  await user.page.evaluate(() => window.playedDevices.scanCode('6904001000000'))
  await user.settle()
  // The search is limited to the popup, because 保存 is also an action of the bill itself.
  await user.press('保存', user.page.locator('.popup-page'))
  await popupsClosed(user)
}

const edits = [typeIn('上海青', '7'), add, addBom, scan]

const startNew = async (user: User) => {
  await user.press('添加单据')
  await user.page.getByText('厨房库').waitFor()
}

throwFaults({ list: 'checkBill', account: 'store', resource: 'checkbills' }, [
  { name: '保存', edits },
  { name: '审核', edits },
  { name: '刷新账存', edits },
  { name: '加入有库存品项', edits },
  { name: '下发称重', edits },
  { name: '取消称重', change: { weightState: 1 } },
  { name: '结束称重', change: { weightState: 2 }, settings: { systemParams: { sysDZCManyLower: 1 } } },
  { name: '删除' },
  { name: '反审', change: { billState: 1 } },
  { name: '复审', change: { billState: 1 } },
  { name: '取消复审', change: { billState: 1, billReState: 1 } },
  {
    name: '按方案生成',
    press: '生成',
    async start(user) {
      await startNew(user)
      await choose(user, '盘点方案', '每日必盘')
    },
  },
  {
    name: '按品项生成',
    start: startNew,
    // Picks up where an earlier attempt stopped: with the picker open, 生成 isn't pressed again. The
    // result is false if 生成 can't be pressed, and true if it was pressed but no picker came up.
    async act(user) {
      const picker = user.page.getByText('选择品项')
      if (!(await picker.isVisible())) {
        if (!(await user.press('生成'))) return false
        await user.settle()
        if (!(await picker.isVisible())) return true
      }
      // An open picker without the 洋葱 row is taken as a failed load, so the goods are requested
      // again before the tick.
      if (!(await rowOf(user, '洋葱').isVisible())) {
        await user.page.getByText('请求失败，点击重新加载').click()
        await user.settle()
      }
      await tick(user, '洋葱')
      return user.press('确定')
    },
  },
])
