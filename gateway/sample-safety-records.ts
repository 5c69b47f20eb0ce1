/** What a school's safety records are about; a record keeps the name of a topic that the school has removed. */
export const TOPICS: readonly { id: number; name: string; removed?: true }[] = [
  { id: 1, name: '消防安全' },
  { id: 2, name: '交通安全' },
  { id: 3, name: '食品安全' },
  { id: 4, name: '防溺水、防雷电' },
  { id: 5, name: '校园防欺凌' },
  { id: 6, name: '用电安全' },
  { id: 7, name: '防震减灾' },
  { id: 8, name: '疫情防控', removed: true },
  { id: 9, name: '反恐防暴' },
  { id: 10, name: '心理健康' },
];
/**
 * The id of the first removed topic, here 8. A draft in `OPEN` uses it to show a record whose
 * topic is gone. At least one topic must stay marked as removed, or this line throws while the
 * module loads.
 */
const REMOVED = TOPICS.find(({ removed }) => removed)!.id;

/**
 * The ids follow from the positions, from 1 for "日常检查" to 8 for "其他工作". The calls of `work` below
 * pass these numbers, so a type inserted in the middle would silently change the type of existing
 * samples. Add new types at the end.
 */
export const WORK_TYPES = [
  '日常检查',
  '隐患整改',
  '安全宣传',
  '设施维护',
  '食堂管理',
  '校车管理',
  '值班值守',
  '其他工作',
].map((type, index) => ({ id: index + 1, type }));

/**
 * The keys differ by kind of record. The four functions below set them, so a field added there
 * appears in all samples of that kind.
 */
type Fields = Record<string, string | number>;
/** What a record tells, its topics, how long it took in minutes, and its files: captions of photos, or whole names. */
export type Sample = [topics: number[], minutes: number, fields: Fields, files?: string[]];

/**
 * Shared by all sample meetings, since none of them passes its own `attend`.
 */
const ATTEND = '全体班主任、年级组长、校医、保安队长、食堂负责人';
/**
 * `more` is spread last, so it can replace any default, such as `site` or `attend`, as well as add
 * fields.
 */
const meeting = (title: string, content: string, more: Fields = {}): Fields => ({
  site: '综合楼会议室',
  compere: '周明远',
  record: '陈志刚',
  attend: ATTEND,
  title,
  content,
  ...more,
});
/**
 * `workTypeId` must be an id from `WORK_TYPES`: the check of the canteen kitchen passes 5, which
 * is "食堂管理". `concerned` names the people involved and is given only where they differ from the
 * default pair.
 */
const work = (workTypeId: number, theme: string, record: string, concerned = '陈志刚、吴建平'): Fields => ({
  workTypeId,
  theme,
  concerned,
  record,
});
/**
 * `number` is used twice, as a field and inside the sentence in `assess`, so the two can't
 * disagree: 68 participants give "参训68人全部通过现场提问…". Pass `sponsor` only if someone other than the
 * school's safety office holds the training.
 */
const training = (objects: string, number: number, content: string, sponsor = '学校安全办公室'): Fields => ({
  site: '多功能厅',
  sponsor,
  objects,
  number,
  duration: 2,
  content,
  assess: `参训${number}人全部通过现场提问，能说出要点并正确操作。`,
});
/**
 * `issue` is what went wrong in the drill and `measure` the answer to it, so write them as a pair.
 * `way` comes last because most drills keep the default; the others pass "桌面推演", "分组实操" or "情景模拟".
 * The `result` is the same for every drill.
 */
const drill = (name: string, content: string, issue: string, measure: string, way = '全校实地演练'): Fields => ({
  name,
  way,
  department: '安全办公室',
  content,
  issue,
  measure,
  result: '全程有序，无人受伤，用时比上次缩短。',
});

/**
 * Each kind has twelve samples, one of them about the removed topic 8, so that topic must stay in
 * `TOPICS`. The entries of `OPEN` refer to samples by number, with `like` up to 5; keep at least
 * six samples in each list, and expect other texts there after reordering. A file with an
 * extension, such as "签到表.pdf", is a whole name, while "会议现场" is the caption of a photo.
 */
export const RECORDS: Record<'meeting' | 'work' | 'training' | 'drill', Sample[]> = {
  meeting: [
    [
      [1, 6],
      60,
      meeting('冬季消防与用电安全部署', '各班放学前关闭电源；宿舍和食堂每周检查一次线路；灭火器失压的本周内更换。'),
      ['会议现场', '签到表.pdf'],
    ],
    [[2], 45, meeting('上下学高峰期校门口交通疏导', '南大门实行分年级错峰放学，护学岗提前二十分钟到位。'), ['护学岗']],
    [[3], 50, meeting('食堂食品安全例会', '通报本月留样和晨检情况，确定陪餐名单，更换一家蔬菜供应商。')],
    [[4], 40, meeting('防溺水家访工作安排', '班主任一周内完成重点学生家访，并请家长签收告知书。'), ['告知书']],
    [[5, 10], 70, meeting('校园欺凌防治专题会', '公布求助电话和信箱，课间由值班教师巡查楼梯间和卫生间。')],
    [
      [9],
      30,
      meeting('门卫与来访登记制度落实', '来访人员须经被访教师确认后进校，外卖一律不得进入校园。'),
      ['门卫室', '会议.mp4'],
    ],
    [[7, 1], 45, meeting('应急疏散路线调整', '综合楼西侧楼梯维修期间，二楼班级改走东侧楼梯。')],
    [[8, 3], 60, meeting('春季传染病防控部署', '落实晨午检和因病缺勤追踪，教室每天通风三次。'), ['晨检']],
    [[2, 9], 50, meeting('春游活动安全预案审议', '每车配两名教师，出发前核对车辆和驾驶员资质。')],
    [[6], 35, meeting('实验室危险化学品管理', '双人双锁，领用和归还当天登记，过期药品统一交回。')],
    [[1], 40, meeting('假期值班与封闭管理安排', '值班领导每天在岗，进出校园一律登记。'), ['值班表']],
    [[10], 55, meeting('学生心理健康月度会商', '对重点关注的学生实行一人一案，由班主任和心理教师共同跟进。')],
  ],
  work: [
    [[1], 90, work(1, '教学楼消防器材检查', '检查灭火器三十六具，更换失压两具。'), ['灭火器', '检查清单.pdf']],
    [[6], 60, work(2, '更换三楼走廊老化线路', '走廊照明线路全部更换并穿管，已通电测试。'), ['走廊线路', '施工.mp4']],
    [[2], 40, work(3, '致家长的一封信：骑行安全', '发放四百八十份，回执全部收回。', '全体班主任')],
    [[3], 50, work(5, '食堂后厨卫生突击检查', '冷藏柜温度正常，一处下水口滤网破损，当天更换。'), ['后厨']],
    [[4], 30, work(3, '张贴防溺水警示牌', '在操场、校门和宣传栏张贴警示牌十二块。'), ['警示牌']],
    [[9], 120, work(7, '节假日值班巡逻', '每两小时巡逻一次，未发现异常。', '赵铁山、田大勇')],
    [[6, 1], 45, work(4, '配电房除尘与紧固', '断电后除尘，紧固接线端子，测温正常。', '马德顺')],
    [[2], 60, work(6, '校车车况月检', '六辆校车灭火器、安全锤和安全带齐全，一辆更换雨刮。'), ['校车']],
    [[8], 30, work(4, '洗手池感应龙头维修', '一楼东侧三个龙头恢复使用。', '吴建平')],
    [[7], 40, work(1, '疏散指示标志检查', '十四处指示灯正常，两处更换电池。')],
    [[5], 50, work(8, '更新楼道监控盲区清单', '新增盲区两处，已安排值班教师课间巡查。'), ['楼道']],
    [[1], 35, work(2, '清理楼梯间堆放的桌椅', '旧桌椅移至仓库，疏散通道恢复畅通。'), ['楼梯间']],
  ],
  training: [
    [
      [1],
      120,
      training('全体教职工', 68, '灭火器和消火栓的使用，现场扑灭油盆火。', '临江区消防救援大队'),
      ['灭火操作', '课件.pdf'],
    ],
    [[2], 60, training('护学岗志愿者', 24, '手势、站位和突发情况的处置。', '临江区交警大队'), ['护学岗']],
    [[3], 90, training('食堂从业人员', 18, '留样、消毒和生熟分开的操作要求。', '临江区市场监督管理局')],
    [[4], 60, training('五年级学生', 96, '认识野外水域的危险，学会呼救和抛物施救。'), ['讲座', '示范.mp4']],
    [[5], 90, training('全体班主任', 22, '发现、制止和上报校园欺凌的步骤。')],
    [[9], 120, training('保安队', 8, '防暴盾牌、钢叉的配合使用和报警流程。', '望江派出所'), ['防暴训练']],
    [[7], 60, training('三年级学生', 92, '地震时就近躲避、震后有序撤离。')],
    [[10], 120, training('心理辅导小组', 12, '识别学生情绪危机的信号和转介办法。')],
    [[8], 60, training('保洁人员', 9, '教室、卫生间和餐厅的消毒步骤。')],
    [[6], 60, training('实验室管理员', 5, '用电设备的日常检查和断电顺序。')],
    [[1, 7], 120, training('新入职教师', 11, '校园安全制度、疏散路线和应急电话。'), ['新教师']],
    [[10, 5], 90, training('家长委员会', 30, '怎样和孩子谈论同伴冲突。')],
  ],
  drill: [
    [
      [1],
      30,
      drill(
        '消防疏散演练',
        '警报响起后各班沿指定路线撤到操场，清点人数后上报。',
        '二楼楼梯口拥堵',
        '二楼班级错开三十秒下楼',
      ),
      ['操场集合', '演练方案.pdf'],
    ],
    [
      [7],
      25,
      drill('防震避险演练', '先在课桌下躲避，再护头撤离到操场。', '个别学生没有护头', '班会课再练一次护头动作'),
      ['课桌下躲避', '撤离.mp4'],
    ],
    [
      [9],
      40,
      drill('防暴力闯入演练', '门卫处置并一键报警，各班锁门拉帘。', '对讲机有杂音', '更换两台对讲机'),
      ['门卫处置'],
    ],
    [
      [3],
      45,
      drill('食物中毒处置演练', '校医初步处置、封存留样、联系家长。', '联系家长用时过长', '更新家长电话表', '桌面推演'),
    ],
    [
      [2],
      30,
      drill('校车紧急逃生演练', '使用安全锤和应急门，三分钟内全部下车。', '后排动作偏慢', '每学期增加一次'),
      ['校车逃生'],
    ],
    [[4], 40, drill('溺水救援演练', '呼救、抛救生圈和心肺复苏。', '抛投不够准确', '体育课增加抛投练习', '分组实操')],
    [
      [8],
      30,
      drill('发热学生处置演练', '临时隔离、通知家长、教室消毒。', '隔离室缺少指示牌', '已补装指示牌', '桌面推演'),
    ],
    [
      [6],
      20,
      drill(
        '触电急救演练',
        '先断电，再施救，同时拨打急救电话。',
        '找不到总开关位置',
        '在门后张贴开关位置图',
        '分组实操',
      ),
    ],
    [
      [1],
      30,
      drill('宿舍夜间疏散演练', '熄灯后响警报，用湿毛巾捂住口鼻撤离。', '应急灯一盏不亮', '已更换应急灯'),
      ['夜间疏散'],
    ],
    [[5], 30, drill('学生冲突处置演练', '值班教师隔开双方并上报。', '上报时缺少地点', '统一上报用语', '情景模拟')],
    [
      [7, 1],
      35,
      drill('极端天气停课演练', '通知家长、分批放学、留校学生统一看护。', '低年级等待过长', '低年级先走'),
      ['分批放学'],
    ],
    [
      [10],
      40,
      drill('心理危机干预演练', '专人陪伴、联系家长、转介医院。', '陪伴人员交接不清', '制定交接单', '情景模拟'),
    ],
  ],
};

/** What its writer still has to finish: a returned record, then drafts. They read like one of the samples above. */
export const OPEN: readonly { state: 0 | 2; like: number; topics: number[]; files: string[] }[] = [
  { state: 2, like: 0, topics: [4, 1], files: ['现场', '签到', '情况说明.pdf'] },
  { state: 0, like: 1, topics: [2, REMOVED], files: ['现场'] },
  { state: 0, like: 3, topics: [3], files: [] },
  { state: 0, like: 5, topics: [9], files: [] },
];
