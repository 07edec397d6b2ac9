/**
 * What a desk has in the place of real settings: invented texts, and pages that only the local server has. Nobody
 * should meet them in a release, so a build for a real server names the settings that are missing.
 */
export const samples = {
  VITE_OFFICIAL_ACCOUNT_ARTICLE: '/clause/account.html',
  VITE_MAP_TILES: '/desk/tiles/{z}/{x}/{y}',
  VITE_MEMBERSHIP_AGREEMENT: '/clause/membership.html',
  VITE_FEEDBACK_REWARD_ARTICLE: '/clause/reward.html',
  VITE_CUSTOMER_SERVICE_LINK: '/clause/service.html',
  VITE_HOTLINE: '400-000-0000',
  VITE_LABEL_PRINTER_LINK: '/clause/printer.html',
  VITE_COMPANY_REPRESENTATIVE: '示例代表',
  VITE_COMPANY_ADDRESS: '示例地址',
  VITE_PAYEE_ACCOUNT_NAME: 'Pagora（示例账户）',
  VITE_PAYEE_ACCOUNT_NUMBER: '0000 0000 0000 0000',
  VITE_PAYEE_BANK_BRANCH: '示例银行',
  VITE_GOODS_COUPON_PLACE: 'Pagora书阁饮料区',
}
