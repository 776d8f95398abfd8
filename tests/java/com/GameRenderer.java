package com;

/** What the application's GLSurfaceView calls on its own thread. */
public class GameRenderer {
    static native void nativeInit(int width, int height);
    static native void nativeRender();
    static native void nativeTouch(int phase, int id, float x, float y);
    static native void nativeKey(int key);
    static native void nativeInsertText(String text);
    static native void nativeDeleteBackward();
    static native void nativeTilt(float x, float y);
    static native void nativePause();
    static native void nativeResume();
}
