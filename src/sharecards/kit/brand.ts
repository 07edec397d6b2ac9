/**
 * The brand texts that both card footers print beside the code.
 */
export const productName = 'Pagora'
export const slogan = '共享共建Quillane'
