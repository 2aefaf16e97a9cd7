package com.quendry.app.wxapi;

import ee.forgr.plugin.capacitor_wechat.WechatResponseActivity;

/** Gets WeChat's answers after a payment. WeChat looks for an activity with this name. */
public class WXPayEntryActivity extends WechatResponseActivity {}
