package com.quendry.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** The same for payments. */
public class WXPayEntryActivity extends WechatResponseActivity {}
