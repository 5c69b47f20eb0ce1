import type { ParamsOf } from '../core/navigation/nav.service';

it('derives the parameters of a page from its inputs', () => {
  expectTypeOf({ id: '3' }).toExtend<ParamsOf<'LeaveDetailPage'>>();
  expectTypeOf({ id: 3 }).not.toExtend<ParamsOf<'LeaveDetailPage'>>();
});
