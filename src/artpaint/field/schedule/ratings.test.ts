/*
 * Checks how a customer's rating is put into words, first on plain data and then on the page that
 * lists the ratings of an order.
 */
import { expect, test } from 'vitest'
import { findView } from '@/platform/views'
import { startTestApp } from '../../../../test/app'
import { signInAs } from '../../../../test/sign-in'
import { surveyRatingTexts } from './ratings'

test('whoever has rated the worker is quoted on him alone', () => {
  const ofSeller = { objectType: 'SELLER', title: '服务态度', score: 5, directions: '' } as const
  const ofWorker = {
    objectType: 'TECHNICIAN',
    title: '施工质量',
    score: '8',
    directions: '准时,整洁',
  } as const
  // The worker's answer pushes out the seller's. The score "8" comes as text and still finds its
  // words, and the missing remark reads "无".
  const both = surveyRatingTexts({ questionnaireDetailList: [ofSeller, ofWorker], satisfy: '颜色很正' })
  expect(both).toMatchObject({
    answers: [{ title: '施工质量', score: '8分相对满意', tags: ['准时', '整洁'] }],
    remarks: [{ text: '颜色很正' }, { text: '无' }],
  })
  // A score of 5 has no words of its own, so only "5分" remains. Without answers about the worker,
  // missing remarks read "-".
  expect(surveyRatingTexts({ questionnaireDetailList: [ofSeller] })).toMatchObject({
    time: '-',
    answers: [{ score: '5分', tags: [] }],
    remarks: [{ text: '-' }, { text: '-' }],
  })
})

test('the ratings of an order are listed, and others can be asked for theirs', async () => {
  const { world, open, sent, user } = await startTestApp()
  await signInAs('seller')
  const path = '/qdr/applets/get/satisfactionSurvey'
  // Months count from zero, so 2 is March. The time is local, like the text expected below.
  const createTime = new Date(2026, 2, 5, 9, 7, 4).getTime()
  world.answer(path, { body: { code: 0, content: [{ mobile: '13800004001', createTime }] } })
  const extrasobj = { depositOrderNo: 'XG1' }
  const ratings = await open({ view: 'page/artPaint/artPaintOwnerRating', extrasobj })
  await ratings.findByText('评价人：138****4001')
  ratings.getByText('2026-03-05 09:07:04')
  expect(sent(path)).toEqual([{ number: 'XG1' }])

  await user.click(ratings.getByText('满意度评价'))
  // The link must carry the same order number with which the ratings were asked for.
  expect(findView('qdrShareView')?.extras).toMatchObject({ shareUrl: expect.stringMatching(/\?number=XG1$/) })
})
