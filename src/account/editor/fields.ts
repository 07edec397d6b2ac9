import { jiaoyan } from '@/foundation/place/addressRules'

/** A field that the editor can change. */
interface Field {
  title: string
  record: 'userHome' | 'userIndexSetting' | 'userOrganize' | 'userOrganizeSetting'
  /** Its name in that record. */
  name: string
  /** Where it is not one line of text. */
  form?: 'lines' | 'phone' | 'suffixes' | 'file'
  placeholder?: string
  maxlength?: number
  hint?: string
  inputmode?: 'numeric' | 'email'
  /** What is wrong with a text, if anything. */
  fault?: (text: string) => string | undefined
}

const tooShort = (text: string) => (text.length < 2 ? '请输入两位数以上的昵称' : undefined)

/** A number among an organisation's rules. */
const count = (missing: string, outOfRange: (value: number) => string | undefined) =>
  ({
    record: 'userOrganizeSetting',
    placeholder: '仅支持输入数字',
    maxlength: 15,
    inputmode: 'numeric',
    fault: (text) => (!text ? missing : /^\d+$/.test(text) ? outOfRange(Number(text)) : '仅支持输入数字'),
  }) satisfies Partial<Field>

/** By the query's `type`. */
const fields = {
  name: {
    title: '修改用户名',
    record: 'userHome',
    name: 'nickname',
    placeholder: '请输入用户名',
    maxlength: 12,
    hint: '2～12个中文、英文或数字',
    fault: tooShort,
  },
  phone: { title: '绑定手机号', record: 'userHome', name: 'mobile', form: 'phone' },
  email: {
    title: '修改邮箱',
    record: 'userHome',
    name: 'email',
    placeholder: '请输入邮箱',
    inputmode: 'email',
    fault: (text) => (jiaoyan('email').test(text) ? undefined : '请输入正确的邮箱'),
  },
  introduce: {
    title: '介绍语',
    record: 'userIndexSetting',
    name: 'introduction',
    placeholder: '用一句话来介绍自己吧～',
    maxlength: 100,
  },
  organizationName: {
    title: '修改名称',
    record: 'userOrganize',
    name: 'organizeName',
    placeholder: '请输入组织名称',
    maxlength: 25,
    hint: '2～25个中文、英文或数字',
    fault: tooShort,
  },
  introduction: {
    title: '修改简介',
    record: 'userOrganize',
    name: 'introduction',
    form: 'lines',
    placeholder: '组织简介',
    maxlength: 60,
  },
  originationSet: {
    title: '验证信息格式要求',
    record: 'userOrganizeSetting',
    name: 'verifyFormatContext',
    placeholder: '姓名-部门',
    maxlength: 15,
  },
  originationSetMax: {
    ...count('请输入最大续借次数', (times) => (times > 10 ? '仅支持输入0-10之间的数字' : undefined)),
    title: '最大可续借次数',
    name: 'maxRenewCount',
    placeholder: '0-10,仅支持输入数字',
  },
  maxRenewDay: {
    ...count('请输入最大可借天数', (days) => {
      if (days <= 32) return '最大可借天数需大于32天'
      if (days > 365) return '最大续借天数不可超过365天'
    }),
    title: '最大可借天数',
    name: 'maxRenewDay',
    hint: '33～365天，含续借的天数',
  },
  initBorrowTime: {
    ...count('请输入借阅天数', (days) => (days > 30 ? '借阅天数需小于等于30天' : undefined)),
    title: '借阅天数',
    name: 'initBorrowTime',
    maxlength: 2,
  },
  emailFormatContext: {
    title: '邮箱验证后缀',
    record: 'userOrganizeSetting',
    name: 'emailFormatContext',
    form: 'suffixes',
    fault: (text) =>
      text.split(',').every((suffix) => suffix && !suffix.includes('@'))
        ? undefined
        : '请确保每个邮箱后缀都填写了，且不包含@符号',
  },
  uploadPhoneFile: {
    title: '导入手机号',
    record: 'userOrganizeSetting',
    name: 'verityFileName',
    form: 'file',
  },
} satisfies Record<string, Field>

export const fieldOf = (type = ''): Field =>
  Object.hasOwn(fields, type) ? fields[type as keyof typeof fields] : fields.name
