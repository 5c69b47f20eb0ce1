/*
 * Describes how a school police patrol is signed off. The text filled in by `begin` is also what
 * finds the patrol's article afterwards, which has to show 已签离.
 */
import { expect } from '../app.ts';
import type { Submissions } from '../submission.ts';

const TEXT = '放学护学，秩序良好';

export const POLICE: Submissions = {
  'a patrol of the school police is signed off': {
    person: 'police',
    async begin(phone) {
      await phone.open('PoliceSigninPage');
      await phone.tap('填写今日巡查记录');
      await phone.front.getByLabel('巡查情况').fill(TEXT);
    },
    send: (phone) => phone.tap('完成巡查并签离'),
    path: '/v1/sigin/log/patrolSignOff/police-sign-1',
    message: '保存成功',
    expectResult: ({ front }) => expect(front.getByRole('article').filter({ hasText: TEXT })).toContainText('已签离'),
  },
};
