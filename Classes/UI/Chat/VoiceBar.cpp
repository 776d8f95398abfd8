#include "Classes/UI/Chat/VoiceBar.h"

#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/Widgets/D_ProgressEx.h"
#include "engine/actions/Actions.h"
#include "engine/base/Time.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextHold = 34379,
    TextSpeak = 34380,
    TextLetGoToCancel = 34381,
    TextTooShort = 34382,
    TextLetGo = 34386,
    TextTooLong = 34387,
    TextNoSound = 991933,
};
constexpr int FirstVolume = 10;       // until the device has reported one
constexpr float ErrorSeconds = 0.8f;  // how long a tip about an error is shown
// Milliseconds after the end of a recording. If its clip isn't delivered until then, it counts as lost.
constexpr double LongestDelivery = 3'000;
constexpr bool Discard = true, Deliver = false;  // for `stopRecording`

VoiceBar* recordingBar = nullptr;  // the bar that records now
// The recording whose clip the device will deliver.
struct Awaited {
    VoiceBar* bar = nullptr;  // null: none
    VoiceTarget target;
    double until = 0;  // set when the recording ends: after this time, the clip counts as lost
} awaited;

void stopSounds() {
    AudioManager::Instance()->StopBackground();
    AudioManager::Instance()->StopAllEffectAudio();
}
void playMusicAgain() {
    AudioManager* audio = AudioManager::Instance();
    constexpr bool save = false;
    audio->SetPlayBackgroundAudio(audio->playsMusic(), save);
}

}  // namespace

VoiceBar::~VoiceBar() {
    if (recordingBar == this) recordingBar = nullptr;
    if (awaited.bar == this) awaited.bar = nullptr;
}

void VoiceBar::attach(BaseFrame* frame, const std::string& bar, const std::string& tip,
                      std::function<std::optional<VoiceTarget>()> target) {
    m_bar = frame->get<D_Canvas>(bar);
    m_tip = frame->get<D_Canvas>(tip);
    m_target = std::move(target);
    onTap(m_bar->Find("CanvasTypeVoice"), frame, [this] {
        // The permission is requested now, since a question during the recording would spoil its beginning.
        PlatformImpl::getInstance()->checkVoicePermission();
        setMode(Voice);
    });
    onTap(m_bar->Find("CanvasTypeText"), frame, [this] { setMode(Text); });
    D_Control* record = m_bar->Find("CanvasRecord");
    record->SetTouchEnable(true);
    const auto on = [&](int event, std::function<void()> then) {
        record->AppendEvent(event, bind(frame, [then](D_Control*) { then(); }));
    };
    on(EvtTouchDown, [this] { press(); });
    on(EvtClick, [this] { release(); });
    on(EvtReleasedOutside, [this] { cancel(); });
    on(EvtMovedOut, [this] {
        if (recordingBar == this) showTip(LetGoToCancel, TextLetGoToCancel);
    });
    on(EvtMovedIn, [this] {
        if (recordingBar == this) showTip(Recording, TextSpeak);
    });
    setMode(Text);
}

void VoiceBar::setMode(Mode mode) {
    cancel();
    m_bar->Show("CanvasTypeVoice", mode == Text);
    m_bar->Show("CanvasTypeText", mode == Voice);
    m_bar->Show("CanvasRecord", mode == Voice);
    m_bar->Show("CanvasEditChat", mode == Text);
    showTip(NoTip);
}

void VoiceBar::enableVoice(bool on) { m_bar->Enable("CanvasTypeVoice", on); }

// --- Recording

void VoiceBar::press() {
    const std::optional<VoiceTarget> target = m_target();
    // Clips have no ids. If another one is still awaited, it would be sent to the receivers of this one.
    const bool isDelivered = !awaited.bar || Time::now() > awaited.until;
    if (!target || recordingBar || !isDelivered) return;
    recordingBar = this;
    awaited = {.bar = this, .target = *target};
    stopSounds();
    showTip(Recording, TextSpeak);
    PlatformImpl::getInstance()->Start_Record_Voice();
}

void VoiceBar::release() {
    if (recordingBar != this) return;
    awaited.until = Time::now() + LongestDelivery;
    stopRecording(Deliver);
}

void VoiceBar::cancel() {
    if (recordingBar != this) return;
    awaited.bar = nullptr;
    stopRecording(Discard);
}

void VoiceBar::stopRecording(bool discard) {
    recordingBar = nullptr;
    showTip(NoTip);
    PlatformImpl::getInstance()->End_Record_Voice(discard);
    playMusicAgain();
}

void VoiceBar::recorded(const std::vector<uint8_t>& clip, int seconds) {
    const Awaited recording = std::exchange(awaited, {});
    if (!recording.bar) return;
    if (clip.empty()) return say(TextNoSound);
    switch (voiceClips->SendVoiceChat(clip, seconds, recording.target)) {
        case VoiceClips::None: return;
        case VoiceClips::TooShort: return recording.bar->showTip(Failed, TextTooShort);
        case VoiceClips::TooLong: return recording.bar->showTip(Failed, TextTooLong);
    }
}

void VoiceBar::setVolume(int volume) {
    if (recordingBar)
        recordingBar->m_tip->Find<D_ProgressEx>("CanvasTip_2.ProgressVolume")->SetContentValue(volume);
}

void VoiceBar::showTip(Tip tip, uint32_t text) {
    m_tip->stopActions();
    m_tip->setVisible(tip != NoTip);
    const bool isHeld = tip == Recording || tip == LetGoToCancel;
    m_bar->SetText("CanvasRecord.Label", isHeld ? TextLetGo : TextHold);
    m_tip->Show("ImgTip_1", tip == Failed);
    m_tip->Show("CanvasTip_2", tip == Recording);
    m_tip->Show("ImgTip_3", tip == LetGoToCancel);
    if (text) m_tip->SetText("LabelTip", text);
    if (tip == Recording) setVolume(FirstVolume);
    if (tip == Failed)
        m_tip->run(Sequence::create(Delay::create(ErrorSeconds), Call::create(bind(m_tip, [](Node* shown) {
                                        shown->setVisible(false);
                                    }))));
}

// --- Listening

static Weak<D_Control> pulsing;  // the button of the clip that was started last

void VoicePlayer::stopPulsing() {
    if (D_Control* button = std::exchange(pulsing, {})) {
        button->stopActions();
        button->setScale(1);
    }
}

void VoicePlayer::play(int32_t clip, D_Control* button) {
    stopPulsing();
    const std::string file = voiceClips->GetVoiceFile(clip);
    if (file.empty()) return;
    stopSounds();
    PlatformImpl::getInstance()->Play_VoiceFile(file);
    const int seconds = voiceClips->seconds(clip);
    if (seconds < 1) return;
    constexpr float beat = 0.25f, large = 1.1f;
    constexpr int pulsesPerSecond = 2;
    pulsing = button;
    button->run(Repeat::create(Sequence::create(ScaleTo::create(beat, large), ScaleTo::create(beat, 1)),
                               pulsesPerSecond * seconds));
}

void VoicePlayer::ended() {
    if (!recordingBar) playMusicAgain();
}
