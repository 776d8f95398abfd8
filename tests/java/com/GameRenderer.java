package com;

/** Functions that the application's GLSurfaceView calls on its own thread; nativeTouch may be called on any. */
public class GameRenderer {
    static native void nativePrepare(String assets, String writable);
    static native void nativeInit(int width, int height);
    static native void nativeCutOut(int left, int right);
    static native void nativeRender();
    static native void nativeTouch(int phase, int id, float x, float y);
    static native void nativeKey(int key);
    static native void nativeInsertText(String text);
    static native void nativeDeleteBackward();
    static native void nativeTilt(float x, float y);
    static native void nativePause();
    static native void nativeResume();

    // Called by the game, on the same thread.
    static void showKeyboard(boolean shown) { InvokeHelper.last = "showKeyboard " + shown; }
    static int dotsPerInch() { return 420; }
}
