#include "Classes/UI/Activity/ActivityGameFrame.h"

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Mail/Mail.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Activity/ActivityExFrame.h"
#include "Classes/UI/Bag/ItemUsePopFrame.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/actions/Actions.h"

using namespace engine;

namespace {
constexpr uint32_t TextNoTicket = 1919;
}  // namespace

std::string activityTime(double seconds) {
    constexpr bool roundUp = true;
    const auto left = int64_t(seconds + 0.5);
    return left < 1 ? secondsText(0) : timeLeftText(left, roundUp);
}

bool showCoinPrice(D_Canvas* canvas, int price) {
    const bool enough = activities->canPay(price);
    canvas->SetPicture("Icon", "ui/res/ActivityEx/coin.png");
    canvas->SetText("Num", std::to_string(price));
    canvas->Find<D_Label>("Num")->SetColor(enoughColor(enough));
    return enough;
}

void useFairTicket() {
    if (playerItemUse->CanUseItem(FairTicket) < 1) return say(TextNoTicket);
    ItemUsePopFrame::Instance()->UseItem(UsePlainly, FairTicket);
}

void rock(Node* picture, float pause, float rest) {
    picture->setAnchor({0.5f, 0.4f});
    picture->run(RepeatForever::create(
        Sequence::create({Delay::create(pause), RotateBy::create(0.12f, -20), RotateBy::create(0.08f, 35),
                          RotateBy::create(0.06f, -30), RotateBy::create(0.03f, 15), Delay::create(rest)})));
}

void ActivityGameFrame::Show(int mark) {
    if (IsShow()) return;
    m_mark = mark;
    if (mayOpen()) FormBase::Show();
}

void ActivityGameFrame::ShowFor(const ScreenTarget& target) { Show(target.id); }

void ActivityGameFrame::ShowFrame() {
    if (IsShow() || !mayOpen()) return;
    FormBase::ShowFrame();
    if (IsShow()) _initData();
}

void ActivityGameFrame::Close(bool animated) {
    m_shine.stop();
    m_flights.stop();
    FormBase::Close(animated);
}

void ActivityGameFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackBtn", [this] {
        Close();
        Screens::showAgain("ActivityExFrame");
    });
    if (optional("CanvasCoin")) onClick("CanvasCoin", useFairTicket);
}

void ActivityGameFrame::_setText() {
    FormBase::_setText();
    SetTitle(GetTextInfo(m_title));
}

void ActivityGameFrame::_initData() {
    FormBase::_initData();
    m_shine.stop();
    m_flights.stop();
    begin();
    Reflash();
}

void ActivityGameFrame::Reflash() {
    if (!IsShow()) return;
    if (optional("CanvasCoin")) setText("CanvasCoin.Num", std::to_string(activities->coins()));
    refresh();
    Update();
}

void ActivityGameFrame::Update() {
    if (!IsShow()) return;
    show("Time", isRunning());
    setText("Time.Label", besideClock(activityTime(activities->GetAcTime(m_mark))));
    tick();
}

bool ActivityGameFrame::answered(uint8_t mark, uint8_t result, uint8_t seen,
                                 std::initializer_list<Refusal> refusals) {
    bool ended = eventHasEnded(result);
    for (const Refusal& refusal : refusals) {
        if (refusal.result != result) continue;
        if (refusal.text == GameIsOver)
            ended = true;
        else if (refusal.text == Texts::LettersFull)
            Mail::openFullMail();
        else
            say(refusal.text);
    }
    if (ended) Close();
    if (result == ActivityDone) ActivityExFrame::Instance()->SetHitFlag(ActivityEntry, mark, seen);
    return result == ActivityDone && mark == m_mark;
}

bool ActivityGameFrame::canPay(int price) const {
    const bool can = activities->canPay(price);
    if (!can) say(Texts::TooFewButtons);
    return can;
}

void ActivityGameFrame::showCells(const std::string& path, std::span<const AC_Reward_Info> rewards,
                                  size_t room) {
    for (size_t i = 0; i < room; ++i) {
        auto* cell = get<D_Canvas>(path + std::to_string(i + 1));
        cell->setVisible(i < rewards.size());
        if (i < rewards.size()) showReward(cell, goodsOf(rewards[i]), this);
    }
}
