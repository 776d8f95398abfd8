#include "Classes/UI/Activity/CashRewardList.h"

#include <algorithm>

#include "Classes/Auth/AuthManager.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/RewardKinds.h"
#include "Classes/Platform/PlatformImpl.h"
#include "Classes/Platform/base/ClientConfig.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/UI/Base/Screens.h"
#include "Classes/UI/Common/RewardCell.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

// What a row asks for.
enum Kind {
    Praise = 0,
    RateInStore = 1,
    BuySparks = 2,
    OfferWall = 3,
    SeeEvents = 4,
    ReadNews = 5,
    LinkAccount = 6,
    InviteFriends = 7,
    Rate = 8,
    VideoOffers = 9,
    OtherGames = 10,
    BringBackFriends = 11,
    FollowPictures = 12,
    Kinds
};
enum : uint32_t {
    TextGo = 34048,
    TextTake = 34049,
    TextInviteAgain = 34149,
    TextInvite = 34150,
    TextInvitation = 34151
};

constexpr uint32_t NoStorePages[] = {4071183302, 4071153302, 4071133302, 4071183309};
bool hasStorePages() { return !std::count(std::begin(NoStorePages), std::end(NoStorePages), g_GameID); }

bool isShown(int kind, CashRewards::Status status) {
    const auto& shown = GameLogic::Instance()->serverConfig().shown;
    const uint32_t power = GetMainPlayer()->GetBattlePower();
    if (status == CashRewards::Taken && kind != InviteFriends) return false;
    switch (kind) {
        case Praise:
        case LinkAccount: return hasStorePages();
        case RateInStore: return hasStorePages() && shown.rating && power >= 500;
        case OfferWall: return clientConfig().offerWall && (hasStorePages() || g_GameID == 4071183309);
        case InviteFriends: return hasStorePages() && g_GameID != 4071153315;
        case Rate: return false;
        case VideoOffers: return shown.videoOffers && g_GameID == 4071183305;
        case OtherGames: return shown.promotion && power >= 300;
        case BringBackFriends: return false;  // for those who have somebody to bring back
        case FollowPictures: return IsInstagrameOpen();
        default: return true;
    }
}

// These lead to what pays by itself.
bool paysElsewhere(int kind) { return kind == OfferWall || kind == SeeEvents || kind == OtherGames; }

}  // namespace

void CashRewardList::attach(CashRewardFrame& screen) {
    m_screen = &screen;
    m_list = screen.get<D_ListBox>("CashRewardListBox");
}

int CashRewardList::waiting() const {
    int count = 0;
    for (int kind = 0; kind < Kinds; ++kind)
        count += !paysElsewhere(kind) && cashRewards->GetRewardStatus(kind) == CashRewards::Done;
    return count;
}

void CashRewardList::refresh() {
    m_list->RemoveAll();
    // What is on comes first, whatever its number.
    addRow(SeeEvents);
    for (int kind = 0; kind < Kinds; ++kind)
        if (kind != SeeEvents) addRow(kind);
    m_list->AdjustViewAtIndex(0);
}

void CashRewardList::addRow(int kind) {
    const T_CashRewardInfo* row = StaticDB::Instance()->GetCashRewardInfo(uint8_t(kind));
    const CashRewards::Status status = cashRewards->GetRewardStatus(kind);
    if (!row || !isShown(kind, status)) return;
    // Whoever has linked his account already needn't do it again.
    if (kind == LinkAccount && status == CashRewards::Open && AuthManager::Instance()->isBound)
        cashRewards->CompletedCashReward(kind);
    auto* item = m_list->Append()->Find<D_Canvas>("ItemCanvas");
    const bool done = status != CashRewards::Open && !paysElsewhere(kind);
    const bool again = kind == InviteFriends && status == CashRewards::Taken;
    item->SetPicture("Img", row->ImageIcon);
    item->SetText("LabelComment", uint32_t(row->NameID));
    item->Show("Reward", row->Cash > 0 && !again);
    if (row->Cash > 0 && !again) showReward(item->Find<D_Canvas>("Reward"), {RewardCredits, 0, row->Cash});
    item->SetText("CompletedLabel", done                                               ? "1/1"
                                    : kind == OfferWall || status != CashRewards::Open ? ""
                                                                                       : "0/1");
    item->SetText("RewardCanvs.Label", again ? TextInviteAgain : done ? TextTake : TextGo);
    onTap(item->Find("RewardCanvs"), m_screen, [=, this] { take(kind, status); });
}

void CashRewardList::take(int kind, CashRewards::Status status) {
    if (status == CashRewards::Done && !paysElsewhere(kind) && kind != VideoOffers)
        return cashRewards->GainCashReward(kind);
    leadOut(kind);
}

void CashRewardList::leadOut(int kind) {
    constexpr int sparks = 4, accounts = 1;  // tabs
    auto* platform = PlatformImpl::getInstance();
    const int64_t user = GetMainPlayer()->GetUserId();
    const auto report = [kind] { cashRewards->CompletedCashReward(kind); };
    switch (kind) {
        case Praise:
        case RateInStore:
        case Rate: report(); return platform->BrowerToMarket(platform->GetScoreURL());
        case BuySparks: return Screens::show("ShopFrame", {.tab = sparks});
        case OfferWall: report(); return platform->TapjoyLink(user, 0);
        case SeeEvents:
            report();
            m_screen->Close();
            return Screens::show("ActivityExFrame");
        case ReadNews: report(); return platform->OpenGrowserSkip(clientConfig().facebook);
        case LinkAccount: m_screen->Close(); return Screens::show("SettingFrame", {.tab = accounts});
        case InviteFriends:
            report();
            return platform->InviteFriend(GetTextInfo(TextInvite), GetTextInfo(TextInvitation));
        case VideoOffers: return platform->TapjoyOffer(user);
        case OtherGames:
            report();
            m_screen->Close();
            return Screens::show("AppPromotionFrame");
        case FollowPictures: report(); return platform->OpenGrowserSkip(clientConfig().instagram);
        default: return;
    }
}
