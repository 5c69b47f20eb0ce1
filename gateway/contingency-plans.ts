import { paged, select } from './query.ts';
import { refuse, type Feature } from './router.ts';
import type { Role } from './sample.ts';

interface Plan {
  name: string;
  /** 0 if the plan is in force, 1 if it has been withdrawn. */
  enabled?: 1;
  text: string;
  /** The titles of the floor plans with escape routes. */
  routes: string[];
  equipment: [name: string, number: number, position: string][];
  /** The roles of the people to call, in this order. */
  team: Role[];
}

const steps = (goal: string, ...texts: string[]) =>
  `<p>　　${goal}</p><ol>${texts.map((text) => `<li>${text}</li>`).join('\n')}</ol>`;

const PLANS: Plan[] = [
  {
    name: '火灾应急处置预案',
    text: steps(
      '发现火情，先报警、先救人，不组织学生灭火。',
      '<b>发现火情的人</b>大声呼救，按下最近的手动报警按钮，并拨打119。',
      '<b>广播室</b>立即播放疏散警报，各任课教师带领学生按路线图撤离，用湿毛巾捂住口鼻，弯腰前行，不乘电梯。',
      '<b>班主任</b>在操场集合点清点人数，两分钟内报告安全主任；有人未到，立即告诉消防员其最后所在位置。',
      '<b>保安</b>打开校门，清空消防通道，引导消防车进入。',
      '<b>校医</b>在集合点设立救护点，伤员优先送医。',
    ),
    routes: ['教学楼一层疏散路线', '教学楼二层疏散路线', '食堂疏散路线'],
    equipment: [
      ['干粉灭火器', 24, '各楼层楼梯口'],
      ['防烟面罩', 60, '各楼层值班室'],
      ['应急手电', 12, '安全办公室'],
    ],
    team: ['dispatcher', 'principal', 'guard', 'repairer'],
  },
  {
    name: '地震应急处置预案',
    text: steps(
      '震时就近躲避，震后迅速撤离。',
      '教师立即喊出“地震，躲到桌下”，学生护住头颈，远离窗户和吊灯。',
      '晃动停止后，按路线图有序下楼，到操场中央集合，不得返回取物。',
      '清点人数，安抚学生，关闭全校燃气和电源总闸。',
      '未经专业人员检查，任何人不得重新进入楼内。',
    ),
    routes: ['教学楼一层疏散路线'],
    equipment: [
      ['急救箱', 6, '医务室、体育器材室'],
      ['扩音喇叭', 8, '年级组办公室'],
    ],
    team: ['principal', 'dispatcher', 'repairer'],
  },
  {
    name: '食物中毒应急处置预案',
    text: steps(
      '同一餐后有两名以上学生呕吐、腹痛或腹泻，即按本预案处置。',
      '立即停止供餐，拨打120，校医对学生进行初步救治。',
      '封存留样食品、餐具和剩余食材，保护厨房现场。',
      '班主任通知家长，逐一登记进食情况和症状。',
      '一小时内向教育局和市场监管部门报告。',
    ),
    routes: [],
    equipment: [['食品留样柜', 1, '食堂备餐间']],
    team: ['dispatcher', 'principal'],
  },
  {
    name: '校门口可疑人员应急处置预案',
    text: steps(
      '把危险挡在校门外，首要任务是让学生远离。',
      '保安关闭校门，使用钢叉、盾牌保持距离，同时按下一键报警并拨打110。',
      '值班教师引导门口的学生和家长退到传达室后方，教学楼关闭一楼大门。',
      '广播通知各班锁好教室门，学生远离门窗，等待解除通知。',
    ),
    routes: ['校门口学生撤离路线'],
    equipment: [
      ['防暴钢叉', 4, '南大门传达室'],
      ['防暴盾牌', 4, '南大门传达室'],
      ['防刺背心', 4, '南大门传达室'],
    ],
    team: ['guard', 'dispatcher', 'principal'],
  },
  {
    name: '学生走失应急处置预案',
    text: steps(
      '发现学生不在校，十分钟内必须启动查找。',
      '班主任联系家长和同学，查看校门监控，确认最后出现的时间和地点。',
      '安全主任分组查找校内各处，特别是水池、楼顶和厕所。',
      '三十分钟内仍未找到，拨打110报警。',
    ),
    routes: [],
    equipment: [],
    team: ['dispatcher', 'guard'],
  },
  {
    name: '火灾应急处置预案',
    enabled: 1,
    text: steps('2019年版，已由新预案代替。', '发现火情的人拨打119，并报告值班领导。'),
    routes: [],
    equipment: [],
    team: ['principal'],
  },
];

/** The schools' plans differ only in the people to call. */
export const contingencyPlans: Feature = ({ campus }, world) => {
  const createTime = (index: number) => Math.floor(Date.now() / 1000) - (20 + index * 31) * 24 * 3600;
  campus.get('/v1/app/emergencyPlan/page', ({ member, query }) => {
    if (!world.hasPermission(member, 'contingen:read')) throw refuse(1004, '您没有对应操作权限');
    const rows = PLANS.map(({ name, enabled = 0 }, index) => ({
      id: index + 1,
      name,
      enabled,
      images: index % 2 ? '' : world.photo(name.slice(0, 2)),
      updateBy: index ? '安全办公室' : '',
      createTime: createTime(index),
    }));
    return paged(select(rows, { filters: [{ name: 'enabled', value: query['enabled'] }] }), query);
  });
  campus.get('/v1/app/emergencyPlan/:id', ({ params, member: { domain } }) => {
    const index = Number(params.id) - 1;
    const plan = PLANS[index];
    if (!plan) throw refuse(404, '该预案不存在或已被删除');
    const team = plan.team.flatMap((role) => {
      const found = world.members.find((each) => each.domain === domain && each.role === role);
      return found ? { name: found.name, mobile: found.phone } : [];
    });
    return {
      name: plan.name,
      createTime: createTime(index),
      createName: index ? '安全办公室' : '',
      content: plan.text,
      pictureList: plan.routes.map((title) => ({ title, image: world.plan(title) })),
      equipmentList: plan.equipment.map(([name, number, position]) => ({ name, number, position })),
      personList: [{ name: '韩秋月', mobile: '' }, ...team],
    };
  });
};
