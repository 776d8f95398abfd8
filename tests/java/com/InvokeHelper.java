package com;

import java.util.Arrays;

/** The Java side as the game expects it: each method has the right name and types, and returns a value that tests know. */
public class InvokeHelper {
    /** The last call, as "name(argument, …)". */
    static String last = "";

    static void load(String library) {
        System.load(library);
    }

    private static void hear(String method, Object... arguments) {
        for (int i = 0; i < arguments.length; i++)
            if (arguments[i] instanceof byte[]) arguments[i] = Arrays.toString((byte[]) arguments[i]);
        last = method + Arrays.toString(arguments);
    }

    private static String text(String method, Object... arguments) {
        hear(method, arguments);
        return "é😀 " + method;
    }

    private static int number(String method, Object... arguments) {
        hear(method, arguments);
        return 7;
    }

    private static boolean yes(String method, Object... arguments) {
        hear(method, arguments);
        return true;
    }

    static String getMacAddress() { return text("getMacAddress"); }
    static String getMacAddressEx() { return text("getMacAddressEx"); }
    static String MobileInfo() { return text("MobileInfo"); }
    static String getMobileVersion() { return text("getMobileVersion"); }
    static int MobileKernelVersion() { return number("MobileKernelVersion"); }
    static String GetGameVersion() { return text("GetGameVersion"); }
    static String GetAppID() { return text("GetAppID"); }
    static String GetAndroidId() { return text("GetAndroidId"); }
    static String getAppPackageName() { return text("getAppPackageName"); }
    static String getSysLanguage() { return text("getSysLanguage"); }
    static void setLanguage(int a) { hear("setLanguage", a); }
    static int getCurrentMemory() { return number("getCurrentMemory"); }
    static boolean IsAmazon() { return yes("IsAmazon"); }
    static void IsExpansionFilesExisted(int a) { hear("IsExpansionFilesExisted", a); }
    static boolean IsDownApkExpansion() { return yes("IsDownApkExpansion"); }
    static void registerSDKUid(int a) { hear("registerSDKUid", a); }
    static void onGameStatusChange(int a) { hear("onGameStatusChange", a); }
    static void ExitGame() { hear("ExitGame"); }
    static void buyItem(String a, String b) { hear("buyItem", a, b); }
    static void buyItemThird(String a) { hear("buyItemThird", a); }
    static void openBrowserSkip(String a) { hear("openBrowserSkip", a); }
    static void browserToJump(String a) { hear("browserToJump", a); }
    static void browserToGoogleMarket(String a) { hear("browserToGoogleMarket", a); }
    static boolean AppIsInstalled(String a) { return yes("AppIsInstalled", a); }
    static void RegisterGCM(String a) { hear("RegisterGCM", a); }
    static boolean IsRegisterGCM() { return yes("IsRegisterGCM"); }
    static void UnRegisterGCM() { hear("UnRegisterGCM"); }
    static void regGeTui(String a) { hear("regGeTui", a); }
    static boolean thirdLogin() { return yes("thirdLogin"); }
    static void getGmail() { hear("getGmail"); }
    static void getToken(String a) { hear("getToken", a); }
    static void bindingAccount() { hear("bindingAccount"); }
    static void cutoverAccount() { hear("cutoverAccount"); }
    static boolean showBBS() { return yes("showBBS"); }
    static void tapjoyLink(String a, int b) { hear("tapjoyLink", a, b); }
    static void TapjoyOfferVideo(String a) { hear("TapjoyOfferVideo", a); }
    static void TapcashOffer(String a) { hear("TapcashOffer", a); }
    static void SupersonicOffer(String a) { hear("SupersonicOffer", a); }
    static void SubmitAdxChannelInfo(int a) { hear("SubmitAdxChannelInfo", a); }
    static void onInviteClicked(String a, String b) { hear("onInviteClicked", a, b); }
    static void onInviteOldClicked(String a, String b) { hear("onInviteOldClicked", a, b); }
    static void VKSDKLogin() { hear("VKSDKLogin"); }
    static void VKSDKInviteFriend() { hear("VKSDKInviteFriend"); }
    static void VKSDKFriendInvited(int a) { hear("VKSDKFriendInvited", a); }
    static boolean IsVkLogin() { return yes("IsVkLogin"); }
    static void setUserDetails(String a, String b) { hear("setUserDetails", a, b); }
    static void openLiveWebcast(String a, int b, String c) { hear("openLiveWebcast", a, b, c); }
    static void trackingFBEvent(int a, float b, String c) { hear("trackingFBEvent", a, b, c); }
    static void trackingAFEvent(String a, String b) { hear("trackingAFEvent", a, b); }
    static void checkVoicePermission() { hear("checkVoicePermission"); }
    static void StartRecordVoice() { hear("StartRecordVoice"); }
    static void EndRecordVoice(int a) { hear("EndRecordVoice", a); }
    static void PlayVoice(byte[] a, int b) { hear("PlayVoice", a, b); }
    static void PlayLocalVoiceFile(String a) { hear("PlayLocalVoiceFile", a); }
    static void InvokerCorvastTask() { hear("InvokerCorvastTask"); }
    static String GetSBCode(int a, String b, String c) { return text("GetSBCode", a, b, c); }
    static String GetMetaConfigDecryptor(String a) { return text("GetMetaConfigDecryptor", a); }
    static void buyItem(String a, String b, int c) { hear("buyItem", a, b, c); }
    static void TumletLogin() { hear("TumletLogin"); }
    static void KXLogin() { hear("KXLogin"); }
    static void ToKxLogin() { hear("ToKxLogin"); }
    static void ToZqLogin() { hear("ToZqLogin"); }
    static void KXShare(String a, String b, String c) { hear("KXShare", a, b, c); }
    static void KXShareWithPhoto(String a) { hear("KXShareWithPhoto", a); }
    static void TumlixShare(String a, String b, String c) { hear("TumlixShare", a, b, c); }
    static void TumlixShareWithPhoto(String a) { hear("TumlixShareWithPhoto", a); }
    static boolean isInstallZQ() { return yes("isInstallZQ"); }
    static boolean isInstallKX() { return yes("isInstallKX"); }
    static String GetChannelId() { return text("GetChannelId"); }
    static String GetRegisterChannelId() { return text("GetRegisterChannelId"); }
    static void Cancellation() { hear("Cancellation"); }
    static int isDiffAccount() { return number("isDiffAccount"); }
    static void onGameSNSInit(String a, String b) { hear("onGameSNSInit", a, b); }
    static void onGameSNSClick() { hear("onGameSNSClick"); }

    /** The functions that the game must offer to Java, one a line, as class and name. */
    static String natives() {
        StringBuilder names = new StringBuilder();
        for (Class<?> caller : new Class<?>[] {InvokeHelper.class, GameRenderer.class})
            for (java.lang.reflect.Method method : caller.getDeclaredMethods())
                if (java.lang.reflect.Modifier.isNative(method.getModifiers()))
                    names.append(caller.getSimpleName()).append('_').append(method.getName()).append('\n');
        return names.toString();
    }

    static void throwsAlways() {
        throw new IllegalStateException("on purpose");
    }

    // What the game offers to Java.
    static native void DoInit();
    static native void HUBKInited();
    static native int GetState();
    static native String MainPlayerName();
    static native String AccountAccessKey();
    static native String GetWritablePath();
    static native String GetGameSrvIP();
    static native String GetGameSrvPort();
    static native String GetVekId();
    static native String GetVelmoraZoneID();
    static native void LoginGame(String a, String b, String c, String d);
    static native void GMailToken(String a);
    static native void GMailTokenImpower();
    static native void GMailAccountName(String a, String b);
    static native void ThirdLogin(String a);
    static native void BindAccount(String a);
    static native void SwitchAccount(String a);
    static native void AccountOpError(String a);
    static native void onVKLoginBack(String a, String b, String c);
    static native void ShowDiffAccountFrame(int a);
    static native void WebColosed();
    static native void onPlacementShowLoadingFrame();
    static native void onPlacementCloseLoadingFrame();
    static native void onPlacementContentStatus(int a);
    static native void onVerifyPurchaseBack(int a, String b);
    static native void onInviteFriendCallBack(int a);
    static native void CompleteCorvastTaskCallback();
    static native void onOfflineNotifyReceiverCallBack(String a);
    static native void onVKInviteFriendBack(String a);
    static native void SendVoiceData(byte[] a, int b, int c);
    static native void PassVolume(int a);
    static native void PlayVoiceEndCallback();
    static native void LoginVelmora(String a, String b, String c, String d, String e, String f);
    static native void RefreshCash();
    static native void ShowLoginVelmoraBtn(boolean a);
    static native void SetVelmoraShareRet(boolean a, int b);
    static native void onGameSNSReddot(boolean a);
}
