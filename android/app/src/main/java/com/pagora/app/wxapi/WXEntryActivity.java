package com.pagora.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** WeChat looks for this class by its name to answer a sign-in or a share. */
public class WXEntryActivity extends WechatResponseActivity {}
