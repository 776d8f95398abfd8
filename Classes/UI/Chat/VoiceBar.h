// Where the player writes, or holds a button and speaks. The bar is a canvas with the switches
// "CanvasTypeVoice" and "CanvasTypeText", with "CanvasEditChat" and "CanvasRecord"; the tip says how it goes
// while he speaks.
//
//     m_voice.attach(this, "CanvasTop", "CanvasVoiceTip", [this] { return target(); });
//     m_voice.setMode(VoiceBar::Text);     whenever the page is turned: ends a recording, too
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "Classes/Logic/Chat/VoiceClips.h"

class BaseFrame;
class D_Canvas;
class D_Control;

class VoiceBar {
public:
    enum Mode { None, Text, Voice };

    VoiceBar() = default;
    VoiceBar(const VoiceBar&) = delete;
    VoiceBar& operator=(const VoiceBar&) = delete;
    ~VoiceBar();

    // To whom; nobody when there is none who could hear it.
    void attach(BaseFrame* frame, const std::string& bar, const std::string& tip,
                std::function<std::optional<VoiceTarget>()> target);
    void setMode(Mode mode);
    // Where nobody may speak, the switch is grey.
    void enableVoice(bool on);
    // Nothing is sent. The microphone never runs without its tip.
    void cancel();

    // The device's side.
    static void recorded(const std::vector<uint8_t>& clip, int seconds);
    static void setVolume(int volume);

private:
    enum Tip { NoTip, Recording, LetGoToCancel, Failed };

    void press();
    void release();
    void showTip(Tip tip, uint32_t text = 0);

    D_Canvas *m_bar = nullptr, *m_tip = nullptr;
    std::function<std::optional<VoiceTarget>()> m_target;
};

namespace VoicePlayer {

// Nothing happens while pieces of the clip are missing. The button throbs as long as it lasts.
void play(int32_t clip, D_Control* button);
void stop();
void ended();

}  // namespace VoicePlayer
