// The bar in which the player writes, or holds a button to record a voice clip. The bar is a canvas with the
// switches "CanvasTypeVoice" and "CanvasTypeText", the input "CanvasEditChat", and the button "CanvasRecord".
// A tip shows the state of the recording.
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
    enum Mode { Text, Voice };

    VoiceBar() = default;
    VoiceBar(const VoiceBar&) = delete;
    VoiceBar& operator=(const VoiceBar&) = delete;
    ~VoiceBar();

    // `bar` and `tip`: paths of canvases. `target` returns the receiver of a clip, or nothing if there is
    // none.
    void attach(BaseFrame* frame, const std::string& bar, const std::string& tip,
                std::function<std::optional<VoiceTarget>()> target);
    void setMode(Mode mode);  // also ends a recording, as `cancel` does
    // Greys the switch to voice clips where they aren't allowed.
    void enableVoice(bool on);
    // If this bar records, ends the recording without sending it.
    void cancel();

    // Called by the device: `recorded` after a recording, which is empty if it has failed, and `setVolume`
    // during it, with 0 to 100.
    static void recorded(const std::vector<uint8_t>& clip, int seconds);
    static void setVolume(int volume);

private:
    enum Tip { NoTip, Recording, LetGoToCancel, Failed };

    void press();
    void release();
    void stopRecording(bool discard);
    void showTip(Tip tip, uint32_t text = 0);  // `text` 0: the text stays

    D_Canvas *m_bar = nullptr, *m_tip = nullptr;
    std::function<std::optional<VoiceTarget>()> m_target;
};

namespace VoicePlayer {

// Plays the clip with this number (VoiceClips.h) if its last piece has arrived. The button pulses meanwhile.
void play(int32_t clip, D_Control* button);
// Ends the pulsing of the button. The clip plays on: the device can't stop it.
void stopPulsing();
// Called by the device at the end of a clip: the music plays again, unless the player is recording.
void ended();

}  // namespace VoicePlayer
