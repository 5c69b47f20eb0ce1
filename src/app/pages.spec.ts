import type { ParamsOf } from '../core/navigation/nav.service';

it('ParamsOf a page has the types of its inputs', () => {
  expectTypeOf({ id: '3' }).toExtend<ParamsOf<'LeaveDetailPage'>>();
  expectTypeOf({ id: 3 }).not.toExtend<ParamsOf<'LeaveDetailPage'>>();
});
