// Installs the screens of the Sand Table.
#include "Classes/Data/RewardKinds.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/SandTable/PuzzlePlayer.h"
#include "Classes/Logic/SandTable/SandTableBattles.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Bag/GetRewardFrame.h"
#include "Classes/UI/SandTable/STAlertFrame.h"
#include "Classes/UI/SandTable/STL_EventInfoFrame.h"
#include "Classes/UI/SandTable/STL_SrResBuildFrame.h"
#include "Classes/UI/SandTable/STMainFrame.h"
#include "Classes/UI/SandTable/ST_BossFrame.h"
#include "Classes/UI/SandTable/ST_EventShopFrame.h"
#include "Classes/UI/SandTable/ST_StreasureChestFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterBattleReportFrame.h"
#include "Classes/UI/SandTable/SandTableMonsterFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"

namespace {

template <class Frame>
void add(const char* name) {
    Screens::add(name, [] { return Frame::Instance(); });
}

// Shows what was in a find.
void showFind(const MSG_RESP_GETCURRENTEVENT& m) {
    Won won;
    for (const auto& item : Message::entries(m.items, m.count))
        won.rewards.push_back({.type = RewardItem, .id = item.id, .amount = item.count});
    if (!won.rewards.empty()) GetRewardFrame::Instance()->Show(std::move(won));
}

void listenToMap() {
    PuzzlePlayer::infoChanged.listen([] { STMainFrame::Instance()->UpdateSTInfo(); });
    PuzzlePlayer::levelRises.listen([] { STAlertFrame::Instance()->ShowSTLvlUp(); });
    PuzzlePlayer::ownerChanged.listen(
        [](const SandTableField& field) { STL_SrResBuildFrame::Instance()->Reflash(field); });
    SandTableField::offersChanged.listen(
        [] { STMainFrame::Instance()->RefreshTipBtn(STMainFrame::Animated); });
    SandTableField::contentRemoved.listen([] { STMainFrame::Instance()->ResetControl(); });
    SandTableField::inkChanged.listen([](int cell) { STAlertFrame::Instance()->Reflash(cell); });
}

// What the player finds on the map: the chest and the shop. For the boss, see `listenToBoss`.
void listenToGuests() {
    SandTableEvents::found.listen(
        [](uint8_t kinds) { STAlertFrame::Instance()->ShowAdvancedEventTrigger(kinds); });
    SandTableEvents::chestOpened.listen(
        [](const MSG_RESP_CHESTOPEN& m) { ST_StreasureChestFrame::Instance()->UpdateChest(m); });
    SandTableEvents::shopChanged.listen([] {
        ST_EventShopFrame* shop = ST_EventShopFrame::Instance();
        if (GetPuzzlePlayer()->events().HasSandTableShopEvent()) return shop->Refresh();
        shop->Close();
        PayAlertFrame* question = PayAlertFrame::Instance();
        if (question->isOpenFor({PaySandTableEvent})) question->Close();
    });
}

void listenToBattles() {
    SandTableBattles::ended.listen([](const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
        SandTableMonsterBattleFrame::Instance()->ShowBattleReport(result);
    });
    SandTableBattles::bought.listen([](const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
        SandTableMonsterBattleFrame::Instance()->ShowBattleSnatchReport(result);
    });
}

void listenToPlayer() {
    PlayerHub::onRefreshUI([](float seconds) {
        SandTableMonsterBattleFrame::Instance()->Update(seconds);
        STMainFrame::Instance()->Update();
        STL_SrResBuildFrame::Instance()->Update();
        ST_StreasureChestFrame::Instance()->Update();
        ST_BossFrame::Instance()->Update();
    });
    PlayerHub::onValue([](int type) {
        STMainFrame::Instance()->UpdatePlayerInfoData(type, STMainFrame::Animated);
        ST_EventShopFrame::Instance()->showBalance();
        ST_StreasureChestFrame::Instance()->showInk();
    });
    CHeroTeamMgr::changed.listen([](EType_Team kind) {
        if (kind == TeamSandTable) STMainFrame::Instance()->RefreshHeroTeamNum();
    });
}

void listenToBoss() {
    SandTableEvents::helpersChanged.listen([] { ST_BossFrame::Instance()->RefreshFriend(); });
    SandTableEvents::attacksChanged.listen([] { ST_BossFrame::Instance()->RefreshTime(); });
    SandTableEvents::lineupKnown.listen([](int64_t user) { ST_BossFrame::Instance()->showLineup(user); });
    SandTableEvents::bossFell.listen([](const MSG_RESP_SAND_TABLE_BATTLE_RESULT& result) {
        STAlertFrame::Instance()->ShowBossReward(result);
    });
    NC::AddListener(NC::TableBossSeen, [] {
        STMainFrame::Instance()->RefreshBoss();
        const bool goesToBoss = NC::GetCurrentArg<bool>(1);
        if (goesToBoss) ST_BossFrame::Instance()->Show();
    });
    NC::AddListener(NC::TableBossChanged, [] {
        STMainFrame::Instance()->RefreshBoss();
        ST_BossFrame::Instance()->RefreshHp();
    });
    NC::AddListener(NC::TableBossFought, [] { ST_BossFrame::Instance()->RefreshHp(); });
}

// Sets what the player gets when he has confirmed a price.
void listenToPayments() {
    PaidActions::on(PaySandTableSnatch, [](const PaidArgs&) {
        SandTableMonsterBattleFrame::Instance()->waitAgain();
        RequestSandTableBattleSnatch();
    });
    PaidActions::on(PaySandTableBoss, [](const PaidArgs&) { ST_BossFrame::Instance()->AttackBossByPay(); });
    PaidActions::on(PaySandTableChest, [](int box) { ST_StreasureChestFrame::Instance()->BuyItem(box); });
    PaidActions::on(PaySandTableEvent, [](size_t index) { ST_EventShopFrame::Instance()->BuyItem(index); });
}

}  // namespace

void InstallSandTableScreens() {
    add<STMainFrame>("STMainFrame");
    add<STAlertFrame>("STAlertFrame");
    add<STL_EventInfoFrame>("STL_EventInfoFrame");
    add<STL_SrResBuildFrame>("STL_SrResBuildFrame");
    add<ST_BossFrame>("ST_BossFrame");
    add<ST_EventShopFrame>("ST_EventShopFrame");
    add<ST_StreasureChestFrame>("ST_StreasureChestFrame");
    add<SandTableMonsterFrame>("SandTableMonsterFrame");
    add<SandTableMonsterBattleFrame>("SandTableMonsterBattleFrame");
    add<SandTableMonsterBattleReportFrame>("SandTableMonsterBattleReportFrame");
    StageHub::get().reports.push_back("SandTableMonsterBattleReportFrame");

    Messages::on<MSG_RESP_GETCURRENTEVENT>(showFind);
    listenToMap();
    listenToGuests();
    listenToBattles();
    listenToPlayer();
    listenToBoss();
    listenToPayments();
}
