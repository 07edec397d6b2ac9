package com.pagora.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** WeChat looks for this class by its name to answer a payment. */
public class WXPayEntryActivity extends WechatResponseActivity {}
