#include "Classes/UI/SignIn/SignInPage.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/SignIn/SignIn.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/SignIn/PaySignAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

constexpr engine::Color3 BegunColor{255, 255, 255}, LaterColor{201, 206, 230};
constexpr uint8_t BegunOpacity = 255, LaterOpacity = 125;
const std::string Extra = "CanvasSignInfo.CanvasRewardInfo", Chosen = "CanvasSignInfo.CanvasBottom";

enum : uint32_t {
    TextPaid = 1832,
    TextMissing = 1833,  // with a number of days
    TextNext = 1834,     // with a time
    TextTip = 1835,
    TextFree = 1840,
    TextEnough = 1841,
    TextDay = 34221,
    TextNotYet = 34222,
    TextNeedsRoom = 34377
};

std::string cellOf(int day) { return formatText("CanvasSignInfo.CanvasItem_%d", day); }

// Whether the bag has space for the rewards. If not, tells the player.
bool fits(const std::vector<Goods>& rewards, FormBase* screen) {
    if (!GetMainPlayer()->IsBuilt(Houses::LuggageRoom)) {
        say(TextNeedsRoom);
        return false;
    }
    std::vector<ItemInfo> items;
    for (const Goods& reward : rewards) items.push_back({uint16_t(reward.id), uint16_t(reward.amount)});
    return !CItemMgr::Instance()->CheckBunchItemsIsFull(items, screen);
}

}  // namespace

void SignInPage::attach(CashRewardFrame& screen) {
    m_screen = &screen;
    for (int day = 0; day < SignIn::Days; ++day)
        screen.tap(cellOf(day), [this, day] {
            m_day = day;
            refresh();
        });
    screen.tap(Chosen + ".SignCanvs", [this] { sign(); });
    screen.tap(Extra + ".RewardCanvs", [this] { takeExtra(); });
}

int SignInPage::waiting() const { return signIn->GetSignRewardNum(); }

void SignInPage::open() {
    signIn->MyReqSignInfo();
    m_today = -1;
}

void SignInPage::refresh() {
    // Chooses the current day when the page opens, and when a new day begins.
    const int today = std::min(signIn->today(), SignIn::Days - 1);
    if (std::exchange(m_today, today) != today) m_day = today;
    for (int day = 0; day < SignIn::Days; ++day) showDay(day);
    showChosen();
    showExtra();
    update();  // called last, as it may disable the buttons
}

void SignInPage::showDay(int day) {
    auto* cell = m_screen->get<D_Canvas>(cellOf(day));
    const bool hasBegun = day <= signIn->today();
    cell->Show("SelectBk", day == m_day);
    cell->Show("ImgOK", signIn->isSigned(day));
    cell->SetText("LabelDay", formatText(GetTextInfo(TextDay), day + 1));
    const std::vector<Goods> rewards = signIn->rewardOf(day);
    if (!rewards.empty()) cell->SetPicture("ImgBox", pictureOf(rewards[0]).icon);
    cell->Find<D_Image>("ImgBox")->setOpacity(hasBegun ? BegunOpacity : LaterOpacity);
    cell->Find<D_Label>("LabelDay")->SetColor(hasBegun ? BegunColor : LaterColor);
}

void SignInPage::showChosen() {
    const std::vector<Goods> rewards = signIn->rewardOf(m_day);
    m_screen->show(Chosen, !rewards.empty());
    m_screen->setText(Chosen + ".LabelTip", TextTip);
    showItems(Chosen + ".Rewards", rewards);
    const bool isOpen = m_day <= signIn->today() && !signIn->isSigned(m_day);
    const bool isMissed = isOpen && m_day < signIn->today();
    m_screen->setText(Chosen + ".SignCanvs.Label", isMissed ? TextPaid : TextFree);
    m_screen->show(Chosen + ".CostCanvas", isMissed);
    if (isMissed)
        showPrice(m_screen->get<D_Canvas>(Chosen + ".CostCanvas"),
                  {.type = RewardCredits, .amount = signIn->price()});
    m_screen->enable(Chosen + ".SignCanvs", isOpen && !SignIn::isSigning());
}

void SignInPage::showExtra() {
    const int missing = signIn->neededDays() - signIn->signedDays();
    m_screen->setText(Extra + ".LabelSign",
                      missing > 0 ? formatText(GetTextInfo(TextMissing), missing) : GetTextInfo(TextEnough));
    m_screen->setText(Extra + ".RewardCanvs.Label", signIn->isExtraTaken() ? Texts::Collected : Texts::Take);
    m_screen->enable(Extra + ".RewardCanvs", !signIn->isExtraTaken() && missing <= 0);
    showItems(Extra + ".Rewards", signIn->extraReward());
}

void SignInPage::showItems(const std::string& path, const std::vector<Goods>& rewards) {
    auto* cells = m_screen->get<D_Canvas>(path);
    showRewards(cells, rewards, m_screen);
    centerRewards(cells);
}

void SignInPage::update() {
    const int left = signIn->secondsLeft();
    // When this time is over, the label is empty until the data of the new day have arrived.
    m_screen->setText(Extra + ".LabelTime",
                      left <= 0 ? "" : formatText(GetTextInfo(TextNext), timeLeftText(left)));
    if (left > 0 && !SignIn::isAsking()) return;
    m_screen->enable(Chosen + ".SignCanvs", false);
    m_screen->enable(Extra + ".RewardCanvs", false);
}

void SignInPage::sign() {
    if (signIn->isSigned(m_day)) return say(Texts::ThisOneIsYours);
    if (m_day > signIn->today()) return say(TextNotYet);
    const std::vector<Goods> rewards = signIn->rewardOf(m_day);
    if (!fits(rewards, m_screen)) return;
    m_screen->flights.prepare(flightsFrom(m_screen->get<D_Canvas>(Chosen + ".Rewards"), rewards),
                              [day = m_day] { return signIn->isSigned(day); });
    if (m_day == signIn->today()) return RequestSignUp(m_day, SignUp::Free);
    if (GetMainPlayer()->GetCredit() < signIn->price())
        return AlertFrame::Instance()->Show(AlertNoSparks, {}, m_screen);
    PaySignAlertFrame::Instance()->Show(m_day, signIn->price(), rewards);
}

void SignInPage::takeExtra() {
    if (signIn->isExtraTaken()) return say(Texts::ThisOneIsYours);
    if (signIn->signedDays() < signIn->neededDays()) return say(TextNotYet);
    const std::vector<Goods> rewards = signIn->extraReward();
    if (!fits(rewards, m_screen)) return;
    m_screen->flights.prepare(flightsFrom(m_screen->get<D_Canvas>(Extra + ".Rewards"), rewards),
                              [] { return signIn->isExtraTaken(); });
    RequestSignReward();
}
