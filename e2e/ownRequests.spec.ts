import { expect, test } from './support/practice'
import { attachments, choosePicture, linePhoto, quickIssue, scoring } from './support/steps'
import { User, type Action, type Family } from './support/user'

/** Attaches a picture to a cloud bill, whose pictures are stored at once. */
const cloudPicture: Action = {
  name: '附件',
  async start(user) {
    await user.openBill()
    await user.page.getByText('更多', { exact: true }).first().click()
    if (user.family.list === 'stockInBill4cld') await user.page.getByText('附件', { exact: true }).click()
  },
  async act(user) {
    await choosePicture(user)
    return true
  },
}

const receipt: Family = { list: 'stockInBill', account: 'store', resource: 'stockinbills' }
const loss: Family = { list: 'breakBill', account: 'store', resource: 'breakBills' }
const centre = (list: string): Family => ({ list, resource: list, server: 'cld', account: 'center' })
const scores = { ...scoring, settings: { systemParams: { sysSupplierEvaluate: 2 } } }

const whosePicture = '?新增的图片是刚才上传的吗?'

test.describe('does not take the same work of a colleague for a request that got lost', () => {
  /** `sent`: the user's requests until the end. With one, the colleague has left nothing to do. */
  const cases: [Family, Action, path: RegExp, told: string, sent: number][] = [
    [receipt, quickIssue, /quickAccess/, '?所选品项已有领用，是刚才提交的吗?', 1],
    [receipt, scores, /saveEvaluate/, '他人已保存：', 1],
    [receipt, attachments, /uploadPictures/, whosePicture, 2],
    // The same request also reads the photos.
    [loss, linePhoto('西红柿'), /uploadDetailPictures/, whosePicture, 3],
    [centre('stockInBill4cld'), cloudPicture, /hsm\/upload/, whosePicture, 2],
    [centre('distributionOutBill4cld'), cloudPicture, /hsm\/upload/, whosePicture, 1],
  ]
  for (const [family, action, path, told, sent] of cases) {
    test(`${family.list} ${action.name}`, async ({ browser }) => {
      const user = await User.enter(browser, family, { ...action, decline: [told.slice(1)] })
      const token = await user.practice.signInElsewhere('admin')
      await user.begin()
      let requests = 0
      await user.page.route(path, async (route) => {
        if (requests++) return route.continue()
        const url = route
          .request()
          .url()
          .replace(/loginFlag=[^&]+/, `loginFlag=${token}`)
        const response = await route.fetch({ url })
        expect(await response.json()).toMatchObject({ result: true })
        return route.abort()
      })
      await user.act()
      await user.settle()
      expect(user.seen).toContain('?请求失败！')

      user.seen = []
      await user.act()
      await user.settle()
      const seen = user.seen.join('\n')
      expect(seen).toContain(told)
      expect(requests).toBe(sent)
      if (sent === 1) expect(seen).not.toContain('成功')
      await user.leave()
    })
  }
})
