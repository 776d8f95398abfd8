#include "Classes/UI/Friends/FrdLoveDialFrame.h"

#include <cmath>

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/UIEffectPlayer.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Base/Places.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int SpinSound = 1059, NoSound = -1;
constexpr int SlotShine = 206, PointerShine = 207, PrizeShine = 208, Flight = 161;  // effects
// Degrees per second.
constexpr float DiscSpeed = 280, PointerSpeed = 220, ChangeSpeed = 150;
// For how many seconds the disc turns, and how many seconds before the end it begins to slow down. It doesn't
// slow down before the server has answered.
constexpr float SpinSeconds = 5, SpinSlows = 3, ChangeSeconds = 2, ChangeSlows = 1;
constexpr float PointerStopsAfter = 0.3f;  // how many seconds after the disc the pointer stops

enum : uint32_t {
    TextTip = 34959,
    TextNewDay = 34961,
    TextTitle = 991910,
    TextTurn = 991911,
    TextChange = 991912,
};

const std::string Pan = "CanvasDial.CanvasPan";

float withinATurn(float degrees) { return std::fmod(degrees, 360.f); }
// Returns the same direction as an angle of 1 to 360 degrees, so that disc and pointer turn forward.
float forward(float degrees) {
    const int angle = int(degrees) % 360;
    return float(angle <= 0 ? angle + 360 : angle);
}

// Starts slowly, within `seconds`, and then turns at the same speed until it is stopped.
FiniteAction* spin(float seconds, float speed) {
    constexpr float forLong = 30;  // seconds; each spin is stopped earlier
    return Sequence::create(SineIn::create(RotateBy::create(seconds, seconds * speed)),
                            RotateBy::create(forLong, speed * forLong));
}

}  // namespace

void FrdLoveDialFrame::_initUI() {
    FormBase::_initUI();
    find(m_disc, Pan + ".CanvasReward");
    find(m_pointer, Pan + ".PointImg");
    m_disc->setAnchor({0.5f, 0.5f});
    m_pointer->setAnchor({0.5f, 0.5f});
    for (int i = 0; i < Slots; ++i) {
        find(m_slots[i], formatText("%s.CanvasReward.Reward%d", Pan, i + 1));
        m_slots[i]->setAnchor({0.5f, 0});
        m_slots[i]->setRotation((float(i) + 0.5f) * 360 / Slots);
    }
    onClick(
        "ImgBkg", [this] { ChangeStatus(FastStop); }, Silent);
    onClick("CanvasDial.StartBtn", [this] { startClick(); });
    onClick("CanvasDial.RefreshBtn", [this] { changeClick(); });
    onClick("HelpBtn", [this] { InfoHelpFrame::Instance()->Show(this, HelpFriendshipDial); });
    onClick("NumCanvs.ImgAdd", [] { InvitationNotifysFrame::Instance()->ShowFriend(); });
}

void FrdLoveDialFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(TextTitle));
    setText("TipLabel", TextTip);
    setText("CanvasDial.StartBtn.Label", TextTurn);
    setText("CanvasDial.RefreshBtn.Label", TextChange);
}

void FrdLoveDialFrame::Show() {
    if (FriendLove::CheckFLNeedNobility()) FormBase::Show();
}

void FrdLoveDialFrame::_initData() {
    FormBase::_initData();
    stopCountdown();
    clearPrize();
    halt();
    constexpr float startAngle = -20;
    m_disc->setRotation(startAngle);
    m_pointer->setRotation(0);
    m_status = Hidden;
    ChangeStatus(StandBy);
    checkNeedReqInfo();
}

void FrdLoveDialFrame::Close(bool animated) {
    if (IsShow()) {
        clearPrize();
        stopCountdown();
        AudioManager::Instance()->StopEffect(std::exchange(m_sound, NoSound));
    }
    FormBase::Close(animated);
}

// --- The prizes on the disc

void FrdLoveDialFrame::updateRewards() {
    const auto& dial = playerFriendLove->dial();
    for (int i = 0; i < Slots; ++i) {
        const bool filled = dial.rewardCount == Slots;
        auto* cell = m_slots[i]->Find<D_Canvas>("Item");
        cell->setVisible(filled);
        if (filled) showReward(cell, dial.rewards[i].goods(), this);
    }
}

void FrdLoveDialFrame::updateInfo() {
    updateRewards();
    const int points = playerFriendLove->dial().points;
    setText("NumCanvs.Label", formatText("%d/%d", points, FriendLove::GetFLMaxNum()));
    const auto price = [this](const std::string& button, int amount, int held) {
        auto* label = get<D_Label>(button + ".NumLabel");
        label->SetText(std::to_string(amount));
        label->SetColor(held < amount ? Red : White);
    };
    price("CanvasDial.StartBtn", FriendLove::GetFLOne(), points);
    price("CanvasDial.RefreshBtn", FriendLove::GetFLReGemCost(), GetMainPlayer()->GetCredit());
}

void FrdLoveDialFrame::enableButton(bool on) {
    enable("CanvasDial.StartBtn", on);
    enable("CanvasDial.RefreshBtn", on);
}

void FrdLoveDialFrame::startClick() {
    if (!playerFriendLove->MyRequestFriendLoveTurnDial()) return;
    m_needsInfo = true;  // if no answer comes, the points are requested again
    updateInfo();
    ChangeStatus(Spinning);
}

void FrdLoveDialFrame::changeClick() {
    const int most = FriendLove::GetFLReGemNum(), done = playerFriendLove->dial().rerolls;
    if (most > 0 && done >= most) return AlertFrame::Instance()->Show(AlertNoNewPrizes, {most}, this);
    constexpr FormBase* noCaller = nullptr;
    constexpr bool closesOthers = false;  // this window stays open
    PayAlertFrame::Instance()->DoPay(PayCredits, FriendLove::GetFLReGemCost(), PayFriendDial, {done, most},
                                     noCaller, closesOthers);
}

void FrdLoveDialFrame::DoRefreshFrdLoveDial() {
    playerFriendLove->reroll();
    ChangeStatus(Changing);
}

// --- Changes of status

void FrdLoveDialFrame::ChangeStatus(E_FrdLoveDialFrameStatus status) {
    if (!IsShow() || status == m_status) return;
    m_status = status;
    enter();
}

void FrdLoveDialFrame::enter() {
    // While the player can stop the disc, this image covers the prizes, so a tap there stops it, too.
    show("ImgBkg", m_status == SpinAnswered || m_status == Stopping);
    const bool keepsPrize = m_status == ShowPrize || m_status == ShowChange;
    if (!keepsPrize) clearPrize();
    if (m_status != SpinAnswered && m_status != ChangeAnswered) {
        updateInfo();
        enableButton(m_status == StandBy || keepsPrize);
    }
    switch (m_status) {
        case StandBy: sway(); break;
        case Spinning: startSpin(); break;
        case Stopping: {
            constexpr float afterLateAnswer = 0.7f;
            stopSlowly(m_countdown < 1 ? afterLateAnswer : m_countdown);
            break;
        }
        case FastStop: stopAtOnce(); break;
        case ShowPrize:
            AudioManager::Instance()->StopEffect(std::exchange(m_sound, NoSound));
            presentPrize();
            break;
        case Changing: startChange(); break;
        case ChangeStopping: stopChange(); break;
        case ShowChange: standByAfter(2); break;
        case Hidden:
        case SpinAnswered:
        case ChangeAnswered: break;
    }
}

void FrdLoveDialFrame::standByAfter(float seconds) {
    const auto standBy = [this, status = m_status] {
        if (m_status == status) ChangeStatus(StandBy);
    };
    m_disc->run(Sequence::create(Delay::create(seconds), Call::create(bind(this, standBy))));
}

void FrdLoveDialFrame::sway() {
    constexpr float rest = 0.2f, seconds = 4, angle = 30;
    stopCountdown();
    halt();
    const auto turn = [](float degrees) { return SineInOut::create(RotateBy::create(seconds, degrees)); };
    m_disc->run(RepeatForever::create(Sequence::create(
        {Delay::create(rest), turn(angle), Delay::create(rest), turn(-angle), Delay::create(rest)})));
}

void FrdLoveDialFrame::startSpin() {
    halt();
    startCountdown(SpinSeconds);
    constexpr float startSeconds = 2;
    m_disc->run(spin(startSeconds, -DiscSpeed));
    m_pointer->run(spin(startSeconds, PointerSpeed));
    m_sound = AudioManager::Instance()->PlayEffect(SpinSound);
}

void FrdLoveDialFrame::startChange() {
    halt();
    startCountdown(ChangeSeconds);
    constexpr float startSeconds = 1;
    m_disc->run(spin(startSeconds, -ChangeSpeed));
}

void FrdLoveDialFrame::stopChange() {
    halt();
    const float left = m_countdown;
    if (left < 0) return ChangeStatus(ShowChange);
    m_disc->run(Sequence::create(SineOut::create(RotateBy::create(left, -ChangeSpeed * left)),
                                 Call::create(bind(this, [this] { ChangeStatus(ShowChange); }))));
}

void FrdLoveDialFrame::halt() {
    m_disc->stopActions();
    m_pointer->stopActions();
}

float FrdLoveDialFrame::prizeAngle() const {
    return m_slots[playerFriendLove->lastTurn().slot % Slots]->getRotation();
}

// Slows disc and pointer down. The pointer ends at the prize, wherever the disc has carried it.
void FrdLoveDialFrame::stopSlowly(float seconds) {
    halt();
    const float disc = -DiscSpeed * seconds, pointer = PointerSpeed * seconds;
    const float toPrize = m_disc->getRotation() + disc + prizeAngle() - m_pointer->getRotation() - pointer;
    m_disc->run(SineOut::create(RotateBy::create(seconds, disc)));
    stopPointer(seconds + PointerStopsAfter, pointer + forward(toPrize));
}

void FrdLoveDialFrame::stopAtOnce() {
    halt();
    const float toPrize = m_disc->getRotation() + prizeAngle() - m_pointer->getRotation();
    stopPointer(PointerStopsAfter, forward(toPrize));
}

void FrdLoveDialFrame::stopPointer(float seconds, float rotation) {
    m_pointer->run(Sequence::create(SineOut::create(RotateBy::create(seconds, rotation)),
                                    Call::create(bind(this, [this] { ChangeStatus(ShowPrize); }))));
}

void FrdLoveDialFrame::startCountdown(float seconds) {
    stopCountdown();
    layout()->GetRoot()->schedule(bind(this, &FrdLoveDialFrame::update));
    m_countdown = seconds;
    update(0);
}

void FrdLoveDialFrame::stopCountdown() {
    layout()->GetRoot()->unschedule(bind(this, &FrdLoveDialFrame::update));
    m_countdown = 0;
}

void FrdLoveDialFrame::update(float seconds) {
    const bool counts = m_status == Spinning || m_status == SpinAnswered || m_status == Changing ||
                        m_status == ChangeAnswered;
    if (!IsShow() || !counts) return stopCountdown();
    constexpr float lost = -10;  // 10 s after the time is up, no answer is expected any more
    m_countdown -= seconds;
    if (m_countdown < lost) {
        ChangeStatus(StandBy);
        return playerFriendLove->askDial();
    }
    if (m_status == SpinAnswered && m_countdown < SpinSlows) ChangeStatus(Stopping);
    if (m_status == ChangeAnswered && m_countdown < ChangeSlows) ChangeStatus(ChangeStopping);
}

// --- The prize that was won

void FrdLoveDialFrame::presentPrize() {
    const auto& turn = playerFriendLove->lastTurn();
    if (turn.slot >= Slots) return;
    D_Canvas* slot = m_slots[turn.slot];
    halt();
    m_disc->setRotation(withinATurn(m_disc->getRotation()));
    m_pointer->setRotation(withinATurn(m_disc->getRotation() + slot->getRotation()));
    standByAfter(8);
    m_effects.add(SlotShine, slot);
    m_effects.add(PointerShine, get(Pan + ".CanvasEffect"));

    // The prize flies from its place on the disc, in the outer part of its field, into the middle.
    constexpr float outerPart = 0.75f, smallScale = 0.4f, seconds = 0.5f;
    auto* prize = get<D_Canvas>(Pan + ".CanvasModel");
    const Size size = prize->getContentSize(), dial = get(Pan)->getContentSize();
    const Point middle{(dial.width - size.width) / 2, (dial.height - size.height) / 2};
    const Size field = slot->getContentSize();
    const Point from = positionAt(prize, slot->toWorld({field.width / 2, field.height * outerPart}));
    showReward(prize->Find<D_Canvas>("Item"), turn.won.goods(), this);
    prize->setVisible(true);
    prize->setPosition(from.x - size.width / 2, from.y - size.height / 2);
    prize->setScale(smallScale);
    prize->run(
        Together::create({SineOut::create(MoveTo::create(seconds, middle)), ScaleTo::create(seconds, 1)}));
    m_effects.add(Flight, get(Pan), {.holder = slot, .anchor = get(Pan + ".CanvasGoal")});
    m_effects.add(PrizeShine, prize);
}

void FrdLoveDialFrame::clearPrize() {
    m_effects.stop();
    auto* prize = get<D_Canvas>(Pan + ".CanvasModel");
    prize->stopActions();
    prize->setVisible(false);
}

// --- Answers of the servers

void FrdLoveDialFrame::changed(DialNews news) {
    if (news == DialNews::NewDay) return newDay();
    // After a new login, the prizes arrive without a request.
    if (news == DialNews::Prizes || news == DialNews::Won || news == DialNews::Refused) m_needsInfo = false;
    if (!IsShow()) return;
    switch (news) {
        case DialNews::Prizes:
            if (m_status == ShowPrize || m_status == ShowChange) return ChangeStatus(StandBy);
            if (m_status == Changing) return ChangeStatus(ChangeAnswered);
            updateInfo();
            return enableButton(m_status == StandBy);
        case DialNews::Refused: return ChangeStatus(StandBy);
        case DialNews::Won: return ChangeStatus(m_status == Spinning ? SpinAnswered : ShowPrize);
        case DialNews::Hearts: return updateInfo();
        case DialNews::NewDay: return;  // handled at the top of this function
    }
}

void FrdLoveDialFrame::newDay() {
    m_needsInfo = true;
    if (AlertFrame::Instance()->isOpenFor({AlertNoNewPrizes})) AlertFrame::Instance()->Close();
    if (PayAlertFrame::Instance()->isOpenFor({PayFriendDial})) PayAlertFrame::Instance()->Close();
    if (!IsShow()) return;
    checkNeedReqInfo();
    say(TextNewDay);
}

void FrdLoveDialFrame::checkNeedReqInfo() {
    if (!std::exchange(m_needsInfo, false)) return;
    playerFriendLove->askDial();
    if (m_status == StandBy) ChangeStatus(Changing);
    enableButton(false);
}

void InstallFriendDial() {
    Screens::add("FrdLoveDialFrame", [] { return FrdLoveDialFrame::Instance(); });
    FriendLove::onDial([](DialNews news) { FrdLoveDialFrame::Instance()->changed(news); });
    PaidActions::on(PayFriendDial,
                    [](const PaidArgs&) { FrdLoveDialFrame::Instance()->DoRefreshFrdLoveDial(); });
}
