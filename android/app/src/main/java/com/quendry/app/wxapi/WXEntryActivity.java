package com.quendry.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** WeChat finds it by this name, and brings it the outcome of a login, of sharing and of mini programs. */
public class WXEntryActivity extends WechatResponseActivity {}
