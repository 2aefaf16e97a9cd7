package com.quendry.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** Gets WeChat's answers after a login, sharing or a mini program. WeChat looks for an activity with this name. */
public class WXEntryActivity extends WechatResponseActivity {}
