/** People who live or work at a school temporarily. */
export const RESIDENTS = [
  {
    name: '金桂香',
    gender: 'FEMALE',
    mobile: '13700000101',
    education: 'junior',
    nativePlace: '云江省青石乡',
    jobPosition: 'workforce',
    job: '食堂面点师',
    politicalReview: '经核查，无违法犯罪记录',
  },
  {
    name: '孟庆海',
    gender: 'MALE',
    mobile: '13700000102',
    education: 'HIGH',
    nativePlace: '安徽省安庆市',
    jobPosition: 'workforce',
    job: '操场翻新工程队长',
    politicalReview: '经核查，无违法犯罪记录',
  },
  {
    name: '丁茂才',
    gender: 'MALE',
    mobile: '13700000103',
    education: 'primary',
    nativePlace: '江西省上饶市',
    jobPosition: 'workforce',
    job: '工程队工人',
    politicalReview: '2011年因盗窃被判拘役，有犯罪前科，不得进入教学区',
  },
  {
    name: '安娜·彼得罗娃',
    gender: 'FEMALE',
    mobile: '13700000104',
    education: 'master',
    nativePlace: '俄罗斯',
    jobPosition: 'teacher',
    job: '交流项目外教',
    politicalReview: '出入境管理部门已备案',
  },
  {
    name: '翁秀珍',
    gender: 'FEMALE',
    mobile: '',
    education: 'junior',
    nativePlace: '云江省云溪市',
    jobPosition: 'other',
    job: '宿舍管理员家属',
    politicalReview: '待核查',
  },
];

/**
 * The schedule in `content` is free text for display, such as "每周三午间排练", so nothing can be
 * calculated from it. `icon` holds a bare name, not a path or an image, so a new club needs a name
 * that the code showing the icon knows.
 */
export const CLUBS = [
  { name: '篮球社', content: '每周二、四放学后训练', icon: 'basketball', size: 24 },
  { name: '合唱团', content: '每周三午间排练', icon: 'musical-notes', size: 18 },
  { name: '小小消防员', content: '每月一次体验活动', icon: 'flame', size: 12 },
  { name: '书画社', content: '每周五兴趣课', icon: 'brush', size: 9 },
];

/** The first entry gets the name and phone number of the school police officer. */
export const OFFICERS = [
  { name: '', phone: '', dutyPolice: '社区民警；校园安全联络', dutySchool: '法治副校长' },
  {
    name: '秦朗',
    phone: '13700000202',
    mobile: '',
    dutyPolice: '派出所副所长；校园周边治安巡逻',
    dutySchool: '',
  },
  {
    name: '白雪梅',
    phone: '',
    mobile: '13700000203',
    dutyPolice: '交警中队民警；上下学时段护学岗',
    dutySchool: '交通安全辅导员',
  },
];

/**
 * Builds a contact for `LINKAGE`, which calls this while the module loads, so the constant must
 * stay above it. Both number fields are always present, with empty text for a number that isn't
 * known: to give only a mobile number, pass '' as `phone`. The name may be empty as well, as for
 * the duty post of the school's medical room. Two of the police contacts also appear in `OFFICERS`
 * with the same number in the same field, so change both places together.
 */
const person = (name: string, duty: string, mainDuty: string, phone: string, mobile = '') => ({
  name,
  duty,
  mainDuty,
  phone,
  mobile,
});

/** Contacts for safety: the education bureau, the school's own team and the police. */
export const LINKAGE = [
  {
    type: 'EDUCATION_BUREAU',
    name: '临江区教育局安全科',
    schoolOrgPersonList: [
      person('殷建华', '科长', '全区校园安全工作', '0579-82204410'),
      person('舒敏', '科员', '校车与交通安全', '', '13700000302'),
    ],
  },
  {
    type: 'EDUCATION_SCHOOL',
    name: '学校安全工作小组',
    schoolOrgPersonList: [
      person('陈志刚', '安全主任', '校内突发事件处置、对外联络', '13800000003'),
      person('赵铁山', '保安队长', '门卫与校内巡逻', '13800000005'),
      person('', '校医室值班', '伤病学生初步处理和送医', '0579-82204420'),
    ],
  },
  {
    type: 'POLICE_STATION',
    name: '望江街道派出所',
    schoolOrgPersonList: [
      person('郑国栋', '社区民警', '校园及周边警情处置', '13800000007'),
      person('秦朗', '副所长', '重大警情指挥', '13700000202'),
    ],
  },
  {
    type: 'traffic_police',
    name: '临江区交警大队三中队',
    schoolOrgPersonList: [person('白雪梅', '民警', '上下学时段交通疏导', '', '13700000203')],
  },
  { type: 'POLICE_STATION', name: '临江区公安分局指挥中心', schoolOrgPersonList: [] },
];
