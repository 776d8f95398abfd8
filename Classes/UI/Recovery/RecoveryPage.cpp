#include "Classes/UI/Recovery/RecoveryPage.h"

#include "Classes/Data/EventTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Logic/Recovery/Recovery.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/Price.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr const char* Page = "CanvasResRecovery";

enum : uint32_t {
    TextNothing = 2101,
    TextTip = 2102,
    TextStackFull = 34840,
    TextHalf = 990730,
    TextAll = 990731
};

std::string titleOf(int activity) {
    const int id = activity + 1;  // activities count from 0, the table's rows from 1
    if (const T_ResRecovery* row = eventTables().GetResourceRecovery(id))
        return GetTextInfo(uint32_t(row->Text));
    // The names if the table lacks this row.
    switch (MissedActivity(activity)) {
        case MissedDungeons: return GetTextInfo(Texts::FogRoad);
        case MissedNights: return GetTextInfo(Texts::NightOnHedge);
        case MissedContests: return GetTextInfo(Texts::Races);
        case MissedLuggage: return GetTextInfo(Texts::Bag);
        case MissedLeague: return GetTextInfo(Texts::League);
    }
    return "";
}

// The rewards that a row has room for. An item is shown alone.
std::vector<Goods> shownOf(const ResourcesBackReward& offer) {
    constexpr size_t most = 3;
    std::vector<Goods> rewards = offer.rewards(AllForSparks);
    if (offer.item.count) rewards.erase(rewards.begin(), rewards.end() - 1);
    rewards.resize(std::min(rewards.size(), most));
    return rewards;
}

}  // namespace

void RecoveryPage::attach(CashRewardFrame& screen) {
    m_screen = &screen;
    m_list = screen.get<D_ListBox>(std::string(Page) + ".ResListBox");
}

int RecoveryPage::waiting() const { return int(recovery->offers().size()); }

void RecoveryPage::open() { RequestResourceRecoveryInfos(); }

void RecoveryPage::refresh() {
    auto* page = m_screen->get<D_Canvas>(Page);
    const bool any = waiting() > 0;
    page->SetText("NullInfoCanvs.TipLabel", TextNothing);
    page->SetText("TipClew.Label", TextTip);
    for (const char* part : {"NullInfoCanvs", "TipClew"}) page->Show(part, !any);
    page->Show("ResListBox", any);
    const auto& offers = recovery->offers();
    if (int(offers.size()) < m_list->Count()) m_list->markAsNew();  // later offers have moved up
    buildInPlace(m_list, int(offers.size()));
    for (int i = 0; i < m_list->Count(); ++i)
        showOffer(m_list->Data(i)->Find<D_Canvas>("ItemCanvas"), offers[size_t(i)]);
}

void RecoveryPage::showOffer(D_Canvas* row, const ResourcesBackReward& offer) {
    row->SetText("LabelComment", titleOf(offer.activity));
    row->SetText("HalfLabel", TextHalf);
    row->SetText("AllLabel", TextAll);
    row->SetText("PecentHalf.Label", Texts::Free);
    showPrice(row->Find<D_Canvas>("PecentAll.Price"), {RewardCredits, 0, offer.price()});
    showRewards(row->Find<D_Canvas>("Rewards"), shownOf(offer), m_screen);
    for (MissedShare share : {HalfForFree, AllForSparks})
        onTap(row->Find(share == HalfForFree ? "PecentHalf" : "PecentAll"), m_screen,
              [this, share, activity = offer.activity] { take(activity, share); });
}

void RecoveryPage::fly(int activity) {
    const ResourcesBackReward* offer = recovery->offer(activity);
    if (!offer || !m_screen || !m_screen->isOn(RecoveryTab)) return;
    const auto row = int(offer - recovery->offers().data());
    if (row < m_list->Count())
        m_screen->flights.take(
            m_screen, flightsFrom(m_list->Data(row)->Find<D_Canvas>("ItemCanvas.Rewards"), shownOf(*offer)));
}

void RecoveryPage::take(int activity, MissedShare share) {
    const ResourcesBackReward* offer = recovery->offer(activity);
    if (!offer) return;
    const bool exceedsStores = recovery->exceedsStores(activity, share);
    switch (recovery->CheckResFullState(activity, share)) {
        case Recovery::NoCell: return say(Texts::BagTooFull);
        case Recovery::StackFull: return say(TextStackFull);
        case Recovery::ResourceFull:
            if (!exceedsStores) return say(Texts::StoresFull);
            break;  // coins and dew can be taken even if they exceed the stores
        case Recovery::Fits: break;
    }
    const int price = share == HalfForFree ? 0 : offer->price();
    if (ownCredit() < price) return say(Texts::NeedSparks);
    if (exceedsStores && !std::exchange(m_warned, true))
        return AlertFrame::Instance()->Show(AlertRecoveryOverflows, {share, activity, price}, m_screen);
    if (share == HalfForFree) return RequestGetResourceRecovery(activity, share);
    PayAlertFrame::Instance()->DoPay(PayCredits, price, PayRecovery, {activity}, m_screen);
}
