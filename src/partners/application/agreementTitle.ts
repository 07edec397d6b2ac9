export const agreementTitle = 'Pagora共享阅读空间建设合作协议'
