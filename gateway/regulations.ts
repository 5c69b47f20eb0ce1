/*
 * Serves a fixed set of safety regulations through two GET routes, one for a page of the list and
 * one for a single entry. The entries are converted once, when the feature is set up, and both
 * routes read that array, so ids and creation times stay the same between requests. List rows
 * carry only a few fields, and the id in them leads to the full text and the files.
 */
import { paged, select } from './query.ts';
import { refuse, type Feature } from './router.ts';
import type { World } from './school.ts';

interface Regulation {
  /**
   * Not unique: a draft can have the title of a published regulation, so entries are looked up by
   * id.
   */
  title: string;
  /** The publisher, by default the school. */
  unit?: string;
  /** 1 if the regulation is published, by default. 0 for drafts. */
  state?: 0;
  /**
   * Becomes `createTime`, which decides the position in the list.
   */
  daysAgo: number;
  /**
   * HTML, sent to clients under the name `conext`.
   */
  text: string;
  /**
   * File names, which become one text of URLs separated by commas. A comma within a name is
   * encoded, so it can't be mistaken for a separator. Without files, the text is empty.
   */
  files?: string[];
}

/**
 * The short regulations are written as plain text and split into a paragraph after each "。". The
 * final "。" leaves an empty paragraph at the end, which the last `replace` removes. Their ages
 * grow by 23 days from 70, so the third one is 116 days old.
 */
const sampleRegulations = (world: World): Regulation[] => [
  {
    title: '校园消防安全管理制度',
    unit: '安全办公室',
    daysAgo: 12,
    text: `<p>　　为保障全体师生的生命安全，根据<a href="https://www.example.com/law/fire">《中华人民共和国消防法》</a>和《机关、团体、企业、事业单位消防安全管理规定》，结合我校实际，制定本制度。</p>
<h3>一、责任分工</h3>
<p>校长是学校消防安全第一责任人，安全主任负责日常管理。各场所的责任人和检查要求如下：</p>
<table border="1" width="900">
  <thead><tr><th>场所</th><th>责任人</th><th>检查周期</th><th>检查内容</th><th>发现问题后的处理时限</th></tr></thead>
  <tbody>
    <tr><td>教室、办公室</td><td>班主任、办公室负责人</td><td>每天</td><td>离开前关闭电源和门窗，疏散通道不堆放物品</td><td>当天</td></tr>
    <tr><td>食堂</td><td>食堂管理员</td><td>每天</td><td>燃气阀门、油烟管道、灭火毯是否完好</td><td>立即停用并上报</td></tr>
    <tr><td>实验室</td><td>实验室管理员</td><td>每周</td><td>危险化学品双人双锁，领用记录完整</td><td>24小时内</td></tr>
    <tr><td>宿舍</td><td>宿管老师</td><td>每晚</td><td>无违规电器，安全出口保持畅通</td><td>当晚</td></tr>
  </tbody>
</table>
<h3>二、日常要求</h3>
<ol>
  <li>疏散通道、安全出口必须保持畅通，上课期间不得上锁。</li>
  <li>灭火器每月检查一次，压力不足或超过有效期的立即更换。</li>
  <li>严禁在教学楼、宿舍楼内为电动自行车充电。</li>
  <li>每学期至少组织两次全校消防疏散演练，并做好记录。</li>
</ol>
<p><img src="${world.plan('教学楼一层消防设施分布')}" width="1200" height="680" alt="教学楼一层消防设施分布图" /></p>
<h3>三、发现火情怎么办</h3>
<p>任何人发现火情都应立即呼救，并拨打<b>119</b>。报警时说清学校地址、着火位置和火势大小，派人到校门口迎接消防车。</p>
<p><img src="${world.photo('灭火器的使用：提、拔、握、压')}" width="750" height="360" alt="灭火器的使用方法" /></p>
<p>更多知识见<a href="https://www.example.com/119">消防科普网</a>。本制度自发布之日起施行。</p>`,
    files: ['消防安全检查记录表.xlsx'],
  },
  {
    title: '学生外出活动安全管理规定',
    unit: '临江区教育局',
    daysAgo: 35,
    text: `<p>　　组织学生外出，须提前七个工作日提交申请，经校长批准后方可进行。</p>
<ul><li>每二十名学生至少配备一名带队教师。</li><li>租用车辆必须具备客运资质，驾驶员三年内无重大事故记录。</li><li>出发前进行安全教育，并取得家长签字同意。</li></ul>
<p>活动中如遇恶劣天气或突发情况，带队教师有权立即终止活动，并在十分钟内向学校报告。</p>`,
    files: ['外出活动审批表.xlsx', '家长知情同意书.xlsx', '带队教师职责清单.xlsx'],
  },
  {
    title: '门卫值班与来访登记制度',
    daysAgo: 48,
    text: `<p>门卫实行二十四小时值班，交接班时当面清点防暴器材并签字。</p>
<p>来访人员须出示有效证件，由被访教师确认后登记入校；学生在校期间，家长接孩子离校须持班主任签发的出门条。</p>
<p>任何车辆不得在上学、放学时段进入校园。</p>`,
  },
  ...Object.entries({
    食堂食品安全管理制度:
      '食品采购须索证索票，每餐每样食品留样不少于125克，冷藏保存48小时以上。陪餐人员应当先于学生用餐，并如实填写陪餐记录。',
    校车安全管理制度:
      '校车每次出车前由驾驶员检查制动、轮胎和灭火器。随车照管人员逐一清点上下车人数，确认车内无学生滞留后方可锁车离开。',
    学生宿舍安全管理制度:
      '宿管老师每晚熄灯前清点人数，发现学生未归立即联系班主任和家长。宿舍内禁止使用明火和大功率电器。',
    实验室危险化学品管理制度:
      '危险化学品实行双人保管、双人领取、双人使用、双把锁、双本账。实验剩余药品当天归还，废液倒入专用容器集中处理。',
    校园周边交通安全管理规定:
      '上学、放学时段由值班领导、保安和家长志愿者共同护学。各年级错峰放学，学生按班级列队到指定区域等候家长。',
    学生伤害事故报告制度:
      '发生学生伤害事故，在场教师应当先救人、后报告。轻微伤害当天告知家长，较重伤害立即拨打120，并在一小时内书面报告教育局。',
    防溺水安全管理制度: '每年四月至十月，班主任每周进行一次防溺水提醒。节假日前向每位家长发放告知书，并收齐回执。',
    特种设备安全管理制度:
      '电梯、锅炉等特种设备须在检验有效期内使用，操作人员持证上岗。发现异响、异味应当立即停用并报修。',
    安全隐患排查治理制度:
      '各部门每周自查一次，学校每月组织一次全面排查。发现的隐患逐条登记，明确整改人和期限，整改后由安全主任验收销号。',
  }).map(([title, text], index) => ({
    title,
    unit: index % 3 ? '安全办公室' : '临江区教育局',
    daysAgo: 70 + index * 23,
    text: `<p>${text.replaceAll('。', '。</p><p>')}</p>`.replace('<p></p>', ''),
  })),
  {
    title: '校园消防安全管理制度',
    unit: '安全办公室',
    state: 0,
    daysAgo: 1,
    text: '<p>修订稿，尚未发布。</p>',
  },
];

/** The safety regulations, the newest first. All schools have the same ones. */
export const regulations: Feature = ({ campus }, world) => {
  // Ids are positions in the sample list, starting at 1, so inserting an entry shifts the ids of
  // those after it. `createTime` is in seconds, not milliseconds.
  const all = sampleRegulations(world).map(({ daysAgo, text, files = [], state = 1, ...regulation }, index) => ({
    ...regulation,
    state,
    id: index + 1,
    createTime: Math.floor(Date.now() / 1000) - daysAgo * 24 * 3600,
    conext: text,
    fileUrl: files.map((name) => `${world.url}/storage/document/${encodeURIComponent(name)}`).join(),
  }));
  // Sorting comes before paging, so page 1 has the newest entries. The state is compared as text,
  // so "1" from the query matches the number 1. Without a state, the filter is ignored and drafts
  // are listed too.
  campus.get('/v1/appapi/safetyDocument/page', ({ member, query }) => {
    if (!world.hasPermission(member, 'sdocument:read')) throw refuse(1004, '您没有对应操作权限');
    const found = select(all, { sort: 'createTime DESC', filters: [{ name: 'state', value: query['state'] }] });
    return paged(
      found.map(({ id, title, unit, createTime }) => ({ id, title, unit, createTime, updateBy: 'admin' })),
      query,
    );
  });
  // The id in the path is text, so the numeric ids are converted before comparing.
  campus.get('/v1/appapi/safetyDocument/:id', ({ params }) => {
    const found = all.find(({ id }) => `${id}` === params.id);
    if (!found) throw refuse(404, '该制度不存在或已被删除');
    return found;
  });
};
