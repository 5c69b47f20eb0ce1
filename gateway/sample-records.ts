/*
 * Turns table rows into reports by replaying their history through a workflow. `sampleRecords`
 * takes one of the three tables, finds the school's members, areas and units in `world`, creates
 * the report and then takes the steps that `STEPS` lists for its stage. All times are counted back
 * from now, so the reports keep the same age whenever the code runs. Each report is finished
 * before the next one is created, which matters for repairs of the same device.
 */
import type { Json } from './router.ts';
import type { Member, World } from './school.ts';
import type { State, workflow } from './workflow.ts';

/*
 * Sample reports of dangers, repairs and disputes. Ids such as "danger-1" contain the position of the row, so add new
 * rows at the end. The last row is created first, and a device with an open repair can't be reported again. So a new
 * row with an open repair needs a device that no other row reports.
 */

/** The state of a report. RETURNED: sent back by the handler. REFUSED: sent back by the acceptor. */
type Stage = State | 'RETURNED' | 'REFUSED';

/**
 * `hoursAgo` is the age of the report itself; the times of its steps are derived from it. The
 * texts up to the first "，" in `description` and `note` become photo captions, so begin both with
 * a short clause.
 */
type Row = [
  school: string,
  hoursAgo: number,
  stage: Stage,
  reporter: string,
  /** The area. In `REPAIRS`, the device follows, and in `DISPUTES`, the type and the parties. */
  place: string,
  description: string,
  /** The text that the handler entered. */
  note?: string,
];

/**
 * The reporter must be a member of the row's school: "nurse" and "teacher2" are defined for the
 * primary school only. A floor needs its building, as in "教学楼/二楼", because "综合楼" has a second
 * floor too.
 */
export const DANGERS: Row[] = [
  ['primary', 2, 'CREATED', 'teacher', '后厨', '燃气软管老化开裂，靠近能闻到燃气味'],
  ['primary', 9, 'ASSIGNED', 'teacher', '教学楼/二楼', '消火栓被储物柜挡住，柜门打不开'],
  ['primary', 28, 'PROCESSING', 'guard', '田径场', '西侧围网破损，缺口能钻过一个孩子', '已临时封堵，新围网三天后到货'],
  ['primary', 31, 'RESOLVED', 'teacher', '南大门', '伸缩门轨道翘起，放学时容易绊倒学生', '轨道已压平并重新固定'],
  [
    'primary',
    75,
    'COMPLETED',
    'teacher',
    '102教室',
    '后排插座外壳脱落，电线裸露',
    '已更换插座，并检查了同楼层的其他插座',
  ],
  ['primary', 50, 'CANCELED', 'teacher', '图书馆', '书架晃动，担心倒下'],
  ['primary', 54, 'RETURNED', 'guard', '综合楼', '外墙瓷砖空鼓，下面是学生通道', '需要专业单位高空作业，请重新分派'],
  ['primary', 60, 'REFUSED', 'teacher2', '科学实验室', '酒精和其他药品混放在一个柜子里', '已分柜存放'],
  ['primary', 5, 'CREATED', 'guard', '门卫室', '防护钢叉少了一把，登记本上没有借出记录'],
  ['primary', 22, 'CREATED', 'teacher2', '教学楼/三楼', '楼梯扶手松动，下课人多时很危险'],
  ['primary', 26, 'ASSIGNED', 'nurse', '医务室', '紫外线消毒灯开关没有警示标识，学生容易误开'],
  ['middle', 6, 'CREATED', 'teacher', '202教室', '窗户限位器失灵，窗扇能完全推开'],
  ['middle', 20, 'ASSIGNED', 'guard', '北侧门', '门外堆放建筑材料，占了消防通道'],
  ['middle', 44, 'RESOLVED', 'teacher', '篮球场', '篮球架底座螺丝锈断两颗', '已更换全部底座螺丝'],
  ['middle', 90, 'COMPLETED', 'teacher', '教学楼/四楼', '应急照明灯不亮', '已更换电池，测试正常'],
  ['primary', 98, 'COMPLETED', 'guard', '南大门', '门前减速带断裂，车辆经过时碎块弹起', '已更换减速带'],
  ['primary', 120, 'COMPLETED', 'teacher', '101教室', '吊扇运转时晃动，有异响', '已紧固吊杆并更换轴承'],
  ['primary', 146, 'COMPLETED', 'teacher2', '203教室', '窗台护栏缺少一根横杆', '横杆已补焊，并刷了防锈漆'],
  ['primary', 170, 'COMPLETED', 'guard', '配电房', '门锁损坏，学生可以推门进入', '已换锁，钥匙由电工和门卫各保管一把'],
  ['primary', 195, 'COMPLETED', 'nurse', '一楼餐厅', '洗手池前地面长期积水，有学生滑倒', '下水管已疏通，加铺防滑垫'],
  ['primary', 220, 'CANCELED', 'teacher2', '田径场', '跳远沙坑里有碎玻璃'],
  [
    'primary',
    245,
    'COMPLETED',
    'teacher',
    '器材室',
    '铅球放在架子最上层，取放时容易砸伤',
    '重物已移到底层，并贴上标签',
  ],
  ['primary', 290, 'COMPLETED', 'teacher2', '计算机教室', '插线板串联使用，外壳发热', '已拆除串联插线板，改为固定线槽'],
  ['primary', 340, 'COMPLETED', 'guard', '校门', '上学时段家长车辆占用斑马线', '已与交警中队协调，早晚各派一人疏导'],
  ['primary', 410, 'COMPLETED', 'teacher', '教学楼/一楼', '疏散指示牌方向贴反', '已按疏散图重新张贴'],
  ['primary', 480, 'COMPLETED', 'teacher2', '302教室', '投影幕布挂钩松脱', '挂钩已更换为膨胀螺栓固定'],
  ['primary', 560, 'COMPLETED', 'guard', '篮球场', '照明灯杆接线盒没有盖子', '已加装带锁的接线盒盖'],
  ['primary', 650, 'COMPLETED', 'teacher', '教学楼/二楼', '走廊地砖翘起两块', '已重新铺贴'],
];

/**
 * The device must have the exact name of a kind in that area, or the report gets no `equipmentId`.
 * Several rows may share a device if the older ones are closed: the lift's row 13 is completed
 * before row 3 opens a new repair for it.
 */
export const REPAIRS: Row[] = [
  ['primary', 3, 'CREATED', 'teacher', '教学楼/一楼 饮水机', '热水一直烧不开，指示灯不亮'],
  ['primary', 12, 'ASSIGNED', 'guard', '南大门 高清摄像头', '画面偏色，晚上几乎看不清人'],
  [
    'primary',
    30,
    'PROCESSING',
    'teacher',
    '综合楼 电梯',
    '关门时有异响，偶尔要关两次',
    '厂家已到场检查，等待更换门机皮带',
  ],
  ['primary', 34, 'RESOLVED', 'teacher2', '教学楼/二楼 饮水机', '出水口漏水，地面湿滑', '已更换密封圈'],
  ['primary', 80, 'COMPLETED', 'teacher', '教学楼/三楼 饮水机', '滤芯到期，水有异味', '已更换三级滤芯'],
  ['primary', 52, 'CANCELED', 'teacher', '门卫室 一键报警装置', '按下测试键没有声音'],
  ['primary', 58, 'RETURNED', 'guard', '田径场 高清摄像头', '支架松动，镜头朝下', '需要登高车，请安排外单位处理'],
  ['middle', 8, 'CREATED', 'teacher', '教学楼/二楼 饮水机', '插头发烫，已经先断电'],
  ['middle', 70, 'COMPLETED', 'guard', '南大门 高清摄像头', '没有画面', '网线接头氧化，已重做'],
  ['primary', 130, 'COMPLETED', 'guard', '门卫室 干粉灭火器', '压力表指针在红区', '已送检充装，换上备用灭火器'],
  ['primary', 180, 'COMPLETED', 'teacher', '教学楼/一楼 饮水机', '龙头拧不紧，一直滴水', '已更换龙头'],
  ['primary', 240, 'COMPLETED', 'teacher2', '教学楼/二楼 消火栓', '箱门玻璃破裂', '已更换玻璃'],
  ['primary', 330, 'COMPLETED', 'guard', '综合楼 电梯', '轿厢照明灯闪烁', '已更换灯管'],
  ['primary', 460, 'COMPLETED', 'teacher', '一楼餐厅 饮水机', '水温显示不准', '已校准温控器'],
];

/**
 * The text after the space names no device here. It reaches the report only through `extraFields`,
 * which the caller supplies.
 */
export const DISPUTES: Row[] = [
  ['primary', 3, 'CREATED', 'guard', '南大门 言语冲突/家长之间', '两位家长为停车位争吵，围观的人堵住了校门'],
  ['primary', 14, 'ASSIGNED', 'teacher', '102教室 肢体冲突/学生之间', '课间抢球时互相推搡，一人手臂擦伤'],
  [
    'primary',
    33,
    'PROCESSING',
    'teacher2',
    '一楼餐厅 收费争议/家长与学校',
    '家长对伙食费的退费金额有异议，已两次到校询问',
    '已约家长周五对账，后勤正在整理明细',
  ],
  [
    'primary',
    40,
    'RETURNED',
    'teacher',
    '田径场 伤害赔偿/家长之间',
    '体育课上撞伤牙齿，两家谈不拢治疗费',
    '需要保险公司一起参加，请重新安排负责人',
  ],
  [
    'primary',
    70,
    'COMPLETED',
    'teacher',
    '图书馆 财物纠纷/学生之间',
    '平板屏幕碎裂，两人都说不是自己弄坏的',
    '看过监控后弄清了经过，两家各承担一半维修费',
  ],
  ['primary', 52, 'CANCELED', 'teacher', '201教室 言语冲突/学生之间', '同桌为课桌中间的线争吵'],
  ['primary', 8, 'CREATED', 'teacher', '医务室 管理争议/家长与教师', '家长认为孩子受伤后通知太晚，情绪激动'],
  ['middle', 10, 'CREATED', 'teacher', '篮球场 肢体冲突/学生之间', '两个班争场地动了手，有人约放学后再打'],
  [
    'middle',
    90,
    'COMPLETED',
    'guard',
    '北侧门 管理争议/学校与居民',
    '门外晨练音乐影响早读，居民不愿调低音量',
    '社区出面协调，改在七点半以后活动',
  ],
];

/**
 * The steps in the order in which they are taken. Some stages share a list and differ only in what
 * the step's body says: RETURNED and RESOLVED through `processState`, REFUSED and COMPLETED
 * through the result of the acceptance.
 */
const STEPS: Record<Stage, string[]> = {
  CREATED: [],
  CANCELED: ['cancel'],
  ASSIGNED: ['dispatch'],
  PROCESSING: ['dispatch', 'process'],
  RETURNED: ['dispatch', 'process'],
  RESOLVED: ['dispatch', 'process'],
  REFUSED: ['dispatch', 'process', 'accept'],
  COMPLETED: ['dispatch', 'process', 'accept'],
};

/** Creates sample reports and takes the steps that lead to their states. */
export function sampleRecords(
  world: World,
  records: ReturnType<typeof workflow>,
  path: string,
  rows: Row[],
  { handler = 'repairer', extraFields = (_about: string): Json => ({}) } = {},
) {
  // Only the index is used, to count backwards: with the 9 rows of `DISPUTES`, `number` runs from
  // 9 to 1.
  rows.forEach((_, index) => {
    const number = rows.length - index;
    const [domain, hoursAgo, stage, reporter, place, description, note = ''] = rows[number - 1]!;
    const person = (key: string): Member => world.member(`${domain}-${key}`)!;
    // Only the first two parts are kept, so neither an area nor a device may contain a space.
    const [areaName = '', device] = place.split(' ');
    // The added slashes make the match cover whole parts of the path: "门卫室" finds "校门/门卫室", but
    // "卫室" would find nothing. If several areas match, the first one wins.
    const area = world.areas.find((each) => each.domain === domain && `/${each.fullName}`.endsWith(`/${areaName}`))!;
    const helper = number % 2 ? person('guard').id : null;
    // The remainder decides how many photos there are: report 3 has none, report 4 the one of the
    // description, and report 5 also the one of the area.
    const photos = [description.split('，')[0]!, area.name].slice(0, number % 3).map((text) => world.photo(text));

    // A workflow may lack some steps, and these are skipped. Canceling is kept even if
    // `records.steps` doesn't list it.
    const steps = STEPS[stage].filter((step) => step === 'cancel' || records.steps.includes(step));
    const hour = 3_600_000;
    // Spreads the steps evenly between the creation and now, so none lies in the future. With 75
    // hours and three steps, the creation is 75 hours ago and the steps follow 56.25, 37.5 and
    // 18.75 hours ago.
    const time = (step: number) => Date.now() - hoursAgo * hour * (1 - step / (steps.length + 1));
    // The fields of `extraFields` come last and so replace equal ones. Without a device, no unit
    // matches and `equipmentId` stays undefined.
    records.createReport(
      {
        state: 'CREATED',
        description,
        images: photos.join(',') || undefined,
        audio: number % 4 === 1 ? `${world.url}/storage/voice.wav` : null,
        contactPhone: person(reporter).phone,
        areaIds: [area.id],
        equipmentId: world.units.find((unit) => unit.areaId === area.id && unit.device.name === device)?.id,
        ...extraFields(device ?? ''),
      },
      person(reporter),
      time(0),
      number,
    );
    steps.forEach((step, index) => {
      const now = new Date(time(index + 1)).toISOString();
      const by = { cancel: reporter, dispatch: 'dispatcher', process: handler, accept: 'principal' }[step]!;
      // Only a REFUSED report fails its acceptance. Its handler still reports "PROCESSED", as
      // every stage does except PROCESSING and RETURNED.
      const passed = stage !== 'REFUSED';
      // The fields for all steps and kinds. Each step reads only its own fields.
      const body = {
        handler: person(handler).id,
        assistors: helper,
        assistor: helper,
        acceptor: `${person('principal').id},${person('dispatcher').id}`,
        level: number % 5 === 1 ? 'SERIOUS' : 'NORMAL',
        type: 'ON_CAMPUS',
        solveEndTime: new Date(time(index + 1) + 72 * hour).toISOString(),
        dispatchTime: now,
        processRequirement: '处理前先做好隔离，注意安全',
        processRequire: '修好后请试用并拍照',
        shareable: true,
        plan: number % 2 ? 'STABLE' : 'DEFUSE',
        defuseSuggest: '先分开安抚，再请双方坐下来把经过说清楚',
        processState: { PROCESSING: 'PROCESSING', RETURNED: 'RETURN' }[stage as string] ?? 'PROCESSED',
        processDescription: note,
        processResources: world.photo(note.split('，')[0]!),
        processImages: world.photo(note.split('，')[0]!),
        amount: 20 + number * 15,
        processTime: now,
        verifyState: passed ? 'PASSED' : 'UNPASSED',
        acceptResult: passed ? 'PASS' : 'NOPASS',
        ...(!passed && { suggestion: '柜门没有上锁，标签也不全', acceptDescription: '试用后仍有问题' }),
        acceptanceTime: now,
      };
      // The id is built from the same `number` that `createReport` received, so the step reaches
      // the report created above.
      records.takeStep(`${path}-${number}`, step, body, person(by), Date.parse(now));
    });
  });
}
