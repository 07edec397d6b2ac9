interface Guide {
  name: string
  hint: string
  icon: string
  tone: string
  button: string
  steps: [icon: string, heading: string, text: string][]
}

/** How readers help themselves in a pavilion, by the guide page's `title`. */
export const guides: Record<string, Guide> = {
  1: {
    name: '借阅取书',
    hint: '下单后自己取书',
    icon: 'i-tabler-book-download',
    tone: 'bg-success-tint text-success',
    button: '我要取书',
    steps: [
      ['i-tabler-list-details', '打开借阅单', '点击“我要取书”，选择待自取的借阅单。'],
      ['i-tabler-books', '找到图书', '按借阅单上的书架和书号找书；智能书柜请打开蓝牙后开门。'],
      ['i-tabler-qrcode', '出示核销码', '如果页面上显示二维码，请让书阁管理员扫码。'],
      ['i-tabler-circle-check', '确认取书', '核对书号无误后，在页面上确认，就可以把书带走了。'],
    ],
  },
  2: {
    name: '借阅还书',
    hint: '读完放回书阁',
    icon: 'i-tabler-book-upload',
    tone: 'bg-price-tint text-price',
    button: '我来还书',
    steps: [
      ['i-tabler-list-details', '打开借阅单', '点击“我来还书”，在借阅中的借阅单上选择还书。'],
      ['i-tabler-books', '放入图书', '按页面指引，把图书放到指定的格子或还书处。'],
      ['i-tabler-camera', '拍照或核销', '拍下已放入的图书，或请书阁管理员扫码。'],
      ['i-tabler-circle-check', '等待核验', '书阁核验无误后借阅结束，押金原路退回。'],
    ],
  },
  3: {
    name: '共享送书',
    hint: '把闲书送到书阁',
    icon: 'i-tabler-heart-handshake',
    tone: 'bg-teal-tint text-teal',
    button: '我要送书',
    steps: [
      ['i-tabler-file-plus', '提交共享单', '填写要共享的图书，选择自己送到书阁。'],
      ['i-tabler-books', '放入图书', '按共享单的指引，把图书放到指定的位置。'],
      ['i-tabler-circle-check', '确认送达', '在共享单中点击“我已送达”。'],
      ['i-tabler-heart-handshake', '等待上架', '书阁核验后，您的图书就可以被其他读者借阅了。'],
    ],
  },
}
