/*
 * Describes how a scanned code binds a further member to the account. The proof is that the new
 * school can then be chosen when switching schools.
 */
import { expect } from '../app.ts';
import type { Submissions } from '../submission.ts';

export const RELATIONS: Submissions = {
  'a member is bound to the account': {
    person: 'teacher',
    async begin(phone) {
      await phone.open('HomePage');
      await phone.scan('quillon:bind:middle-class-1-pupil-3-parent');
      await expect(phone.front.getByText('云溪市第三中学·家长')).toBeVisible();
    },
    send: (phone) => phone.tap('添加绑定'),
    path: '/profile-app/v1/relation/create',
    message: '绑定成功',
    sentOnce: true,
    recoversFromLostReply: true,
    async expectResult(phone) {
      await phone.expectPage('HomePage', {});
      await phone.device('back');
      await phone.tap('切换学校');
      await phone.tap('云溪市第三中学');
      // The heading, not just the entry in the list, shows that the switch worked.
      await expect(phone.front.getByRole('heading', { name: '云溪市第三中学' })).toBeVisible();
    },
  },
};
