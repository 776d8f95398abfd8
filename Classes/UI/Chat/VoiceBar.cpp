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
constexpr int FirstVolume = 10;
constexpr float ErrorSeconds = 0.8f;
constexpr double Delivery = 3'000;  // milliseconds

// `recordingBar` is the bar that records, and `waiting` the one whose clip the device will deliver.
VoiceBar* recordingBar = nullptr;
struct Waiting {
    VoiceBar* bar = nullptr;
    VoiceTarget target;
    double until = 0;  // after this time, the clip counts as lost
} waiting;

void stopSounds() {
    AudioManager::Instance()->StopBackground();
    AudioManager::Instance()->StopAllEffectAudio();
}
void playMusicAgain() {
    AudioManager* audio = AudioManager::Instance();
    audio->SetPlayBackgroundAudio(audio->playsMusic(), false);
}

}  // namespace

VoiceBar::~VoiceBar() {
    if (recordingBar == this) recordingBar = nullptr;
    if (waiting.bar == this) waiting.bar = nullptr;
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
    const bool isDelivered = !waiting.bar || Time::now() > waiting.until;
    if (!target || recordingBar || !isDelivered) return;
    recordingBar = this;
    waiting = {this, *target};
    stopSounds();
    showTip(Recording, TextSpeak);
    PlatformImpl::getInstance()->Start_Record_Voice();
}

void VoiceBar::release() {
    if (recordingBar != this) return;
    recordingBar = nullptr;
    waiting.until = Time::now() + Delivery;
    showTip(NoTip);
    PlatformImpl::getInstance()->End_Record_Voice(false);
    playMusicAgain();
}

void VoiceBar::cancel() {
    if (recordingBar != this) return;
    recordingBar = nullptr;
    waiting.bar = nullptr;
    showTip(NoTip);
    PlatformImpl::getInstance()->End_Record_Voice(true);
    playMusicAgain();
}

void VoiceBar::recorded(const std::vector<uint8_t>& clip, int seconds) {
    const Waiting to = std::exchange(waiting, {});
    if (!to.bar) return;
    if (clip.empty()) return say(TextNoSound);
    const VoiceClips::Refusal why = voiceClips->SendVoiceChat(clip, seconds, to.target);
    if (why != VoiceClips::None)
        to.bar->showTip(Failed, why == VoiceClips::TooLong ? TextTooLong : TextTooShort);
}

void VoiceBar::setVolume(int volume) {
    if (recordingBar)
        recordingBar->m_tip->Find<D_ProgressEx>("CanvasTip_2.ProgressVolume")->SetContentValue(volume);
}

void VoiceBar::showTip(Tip tip, uint32_t text) {
    m_tip->stopActions();
    m_tip->setVisible(tip != NoTip);
    m_bar->SetText("CanvasRecord.Label", tip == Recording || tip == LetGoToCancel ? TextLetGo : TextHold);
    m_tip->Show("ImgTip_1", tip == Failed);
    m_tip->Show("CanvasTip_2", tip == Recording);
    m_tip->Show("ImgTip_3", tip == LetGoToCancel);
    if (text) m_tip->SetText("LabelTip", text);
    if (tip == Recording) setVolume(FirstVolume);
    if (tip == Failed)
        m_tip->run(Sequence::create(Delay::create(ErrorSeconds),
                                    Call::create(bind(m_tip, [](Node* over) { over->setVisible(false); }))));
}

// --- Listening

static Weak<D_Control> pulsing;

void VoicePlayer::stop() {
    if (D_Control* button = std::exchange(pulsing, {})) {
        button->stopActions();
        button->setScale(1);
    }
}

void VoicePlayer::play(int32_t clip, D_Control* button) {
    stop();
    const std::string file = voiceClips->GetVoiceFile(clip);
    if (file.empty()) return;
    stopSounds();
    PlatformImpl::getInstance()->Play_VoiceFile(file);
    const int seconds = voiceClips->seconds(clip);
    if (seconds < 1) return;
    constexpr float beat = 0.25f, large = 1.1f;
    pulsing = button;
    button->run(Repeat::create(Sequence::create(ScaleTo::create(beat, large), ScaleTo::create(beat, 1)),
                               2 * seconds));
}

void VoicePlayer::ended() {
    if (!recordingBar) playMusicAgain();
}
