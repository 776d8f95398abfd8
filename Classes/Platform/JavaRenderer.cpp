// Functions that a device's Java renderer calls on its own thread, which has the surface.
#include "Classes/Platform/Game.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/MainThread.h"
#include "engine/files/Files.h"
#include "engine/java/Java.h"
#include "engine/java/Jni.h"
#include "engine/render/Viewport.h"

#define FROM_RENDERER(name, ...)                                                                         \
    extern "C" JNIEXPORT void JNICALL Java_com_GameRenderer_##name([[maybe_unused]] JNIEnv* env, jclass, \
                                                                   ##__VA_ARGS__)

namespace {

constexpr const char* renderer = "com/GameRenderer";

class Phone : public engine::Host {
    void showKeyboard(bool shown) override { engine::callJava(renderer, "showKeyboard", "(Z)V", {shown}); }
    float dotsPerInch() override {
        const auto answer = engine::callJava(renderer, "dotsPerInch", "()I", {});
        const int* dots = answer ? std::get_if<int>(&*answer) : nullptr;
        return dots && *dots > 0 ? float(*dots) : Host::dotsPerInch();
    }
};

}  // namespace

// Called first: where the game's files are, which may be inside the package, and where it may write.
FROM_RENDERER(nativePrepare, jstring assets, jstring writable) {
    static Phone phone;
    engine::hostFolders(engine::fromJava(env, assets), engine::fromJava(env, writable));
    engine::setHost(&phone);
}
// Called for every new surface and size; only the first call starts the game. That surface is upright if the
// phone is still being turned, but the game never is.
FROM_RENDERER(nativeInit, jint width, jint height) {
    engine::hostInit(std::max(width, height), std::min(width, height), makeGame);
    if (width < height) engine::hostInit(width, height, makeGame);
}
// Called after that, and when the phone has been turned: the pixels that its camera takes at the left and at
// the right.
FROM_RENDERER(nativeCutOut, jint left, jint right) {
    // Bars at both sides are equally wide.
    const auto inGame = [](int pixels) {
        return std::max(0, int(std::ceil(engine::viewport.toGame({float(pixels), 0}).x)));
    };
    PlatformImpl::getInstance()->SetScreenOffset(inGame(left), inGame(right));
}
// Called as often as the display shows a frame.
FROM_RENDERER(nativeRender) {
    engine::hostWait();
    engine::hostFrame();
}
// May be called on any thread. On the renderer's, it would have to wait for `nativeRender`, and the touch
// would arrive a frame late.
FROM_RENDERER(nativeTouch, jint phase, jint id, jfloat x, jfloat y) {
    engine::runOnMainThread([=] {
        const engine::Point at = engine::viewport.toGame({x, y});
        engine::hostTouch(phase, id, at.x, at.y);
    });
}
FROM_RENDERER(nativeKey, jint key) { engine::hostKey(key); }
FROM_RENDERER(nativeInsertText, jstring text) { engine::hostText(engine::fromJava(env, text)); }
FROM_RENDERER(nativeDeleteBackward) { engine::hostBackspace(); }
FROM_RENDERER(nativeTilt, jfloat x, jfloat y) { engine::hostTilt(x, y); }
FROM_RENDERER(nativePause) { engine::hostPause(); }
FROM_RENDERER(nativeResume) { engine::hostResume(); }
