// Installs the screens of heroes who invade the town.
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/HeroBattle/HeroBattle.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Logic/Marketing/Marketing.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroBattle/HeroBattleFrame.h"
#include "Classes/UI/HeroBattle/HeroBattleShowHeroFrame.h"
#include "Classes/UI/HeroBattle/HeroBattleWatchFrame.h"

namespace {

void installMessages() {
    Messages::on<MSG_RESP_HERO_INVADE_INFO>([](auto& m) {
        HeroBattleFrame::Instance()->RespHeroBattleInfo(m);
        if (GameLogic::Instance()->GetState() == StateMainCity)
            SceneManager::GetInstance()->GetSelfScene()->UpdateDefensiveBattleTip();
        // Lets the guide begin if it has waited for these data.
        if (Player_Power::Instance()->IsFeatureOpen(FeatureHeroBattle) &&
            !StepManager::Instance()->IsGuideFinish(Guide::HeroBattle))
            StepManager::Instance()->checkStep(true);
    });
    Messages::on(*HeroBattleFrame::Instance(), &HeroBattleFrame::RespHeroBattleStart);
    Messages::on(*HeroBattleFrame::Instance(), &HeroBattleFrame::RespHeroBattleRank);
    Messages::on(*HeroBattleFrame::Instance(), &HeroBattleFrame::RespHeroInvadeRefresh);
    Messages::on(*HeroBattleWatchFrame::Instance(), &HeroBattleWatchFrame::RespHeroBattleResult);
    Messages::on(*HeroBattleWatchFrame::Instance(), &HeroBattleWatchFrame::RespHeroBattleReward);
}

}  // namespace

void InstallHeroBattle() {
    Screens::add("HeroBattleFrame", [] { return HeroBattleFrame::Instance(); });
    Screens::add("HeroBattleShowHeroFrame", [] { return HeroBattleShowHeroFrame::Instance(); });
    Screens::add("HeroBattleWatchFrame", [] { return HeroBattleWatchFrame::Instance(); });
    installMessages();

    // The login data has the invaders, so that they are known before the first answer.
    PlayerHub::on(PlayerHub::Snapshot::HeroInvasion, [](const MSG_RESP_ROLEINFO& role) {
        for (const HeroInvadeData& offer : role.heroInvasions) playerHeroBattle->PushHeroInvade(offer);
    });
    PlayerHub::on(PlayerHub::Tick::HeroBattle, [](float seconds) {
        if (playerHeroBattle->nextAttempt <= 0 && playerHeroBattle->nextRefresh <= 0) return;
        playerHeroBattle->tick(seconds);
        HeroBattleFrame::Instance()->Update();
    });
    PlayerHub::onRefreshUI([](float seconds) { HeroBattleWatchFrame::Instance()->Update(seconds); });
    GameLogic::onSwitch([](const GameStateInfo& from, const GameStateInfo& to) {
        if (from.state == StateLoading && to.state == StateMainCity) RequestHeroBattleInfo();
    });
    HomeNews::on(News::HeroBattle, {.waits = [] { return Player::CheckCanEnterHeroBattle(); }});
    HeroHallows::on(HeroHallows::HeroBattleProgress,
                    {.isMet = [](int32_t level) { return playerHeroBattle->cleared >= level; },
                     .go = [] { Shortcuts::go(From::Growth, Texts::HeroBattles); }});
    PaidActions::on(PayHeroInvasion, [](bool paid, bool hard) {
        HeroBattleFrame::Instance()->DoRequestHeroInvadeRefresh(paid, hard);
    });
    CItemMgr::onCountChanged([](ItemInfo item) {
        if (item.id == HeroBattleTicket) HeroBattleFrame::Instance()->Update();
    });
    // If the player uses a ticket because he had no attempt left, the battle starts at once.
    ItemUse::onUsed(HeroBattleFrame::TicketAndStart, [] { HeroBattleFrame::Instance()->DoStartFight(); });
    offersChanged.listen([](bool noVideo) {
        if (noVideo) HeroBattleFrame::Instance()->ResetTapJoyStatus();
    });
}
