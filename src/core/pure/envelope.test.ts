import { expect, test } from 'vitest'
import { judgeAnswer, transportFailure } from './envelope'

test.each([
  ['a success', 200, { result: true, data: null }, { envelope: { result: true, data: null } }],
  [
    'a refusal without a message of its own',
    200,
    { result: false, data: { errorCode: '405' }, message: 'M' },
    { failure: { errorCode: '405', message: 'M' } },
  ],
  [
    'a refusal with its own message',
    200,
    { result: false, data: { message: 'A' }, message: 'B' },
    { failure: { message: 'A' } },
  ],
  ['a refusal whose data is no record', 200, { data: ['x'], message: 'M' }, { failure: { message: 'M' } }],
  [
    'a refusal whose code is a number',
    200,
    { result: false, data: { errorCode: 402, message: 'A' } },
    { failure: { errorCode: '402', message: 'A' } },
  ],
  [
    'a refusal under an error status',
    400,
    { status: 400, data: { errorCode: 402 }, message: 'M' },
    { failure: { errorCode: '402' } },
  ],
  [
    'a crash, told by the status in the body',
    400,
    { status: 500, data: { errorCode: '402' } },
    { failure: transportFailure() },
  ],
  ['an error status without a record', 404, { status: 404, error: 'x' }, { failure: transportFailure() }],
  ['a page', 502, '<html>', { failure: transportFailure() }],
  ['an empty body', 200, '', { failure: transportFailure() }],
  ['a list', 200, [{ result: true }], { failure: transportFailure() }],
])('judges %s', (_, status, body, verdict) => {
  expect(judgeAnswer(status, body)).toEqual(verdict)
})
