// Installs the nights on the hedge, in which Grumbles attack the player's town.
#include "Classes/Battle/BattleGround.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Goods.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/HeroHallows/HeroHallows.h"
#include "Classes/Logic/Notice/Notices.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/DefenceMessages.h"
#include "Classes/Platform/base/AlertKinds.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/device/StageHub.h"
#include "Classes/UI/Base/FrameManager.h"
#include "Classes/UI/Defence/DefendsiveBattleWatchFrame.h"
#include "Classes/UI/Defence/DefensiveBattleFrame.h"
#include "Classes/UI/Defence/DefensiveBattleReportFrame.h"
#include "Classes/UI/Dungeons/CleanHeroSetting.h"
#include "engine/base/FormatText.h"

namespace {

void begin(const MSG_RESP_INSTANCE_START& m) {
    DefensiveBattleFrame::Instance()->answered();
    if (!Battles::answered(BattleNight)) return;
    if (m.refused) return Battles::giveUp();
    DefensiveBattleFrame::Instance()->Close();
    CreateDefensiveBattle(StateDefence);
    // If the player has returned to the town meanwhile, the battle hasn't begun, and it stays day.
    if (GameLogic::Instance()->GetState() == StateDefence) BattleGround::showNight();
}

void swept(const MSG_RESP_INSTANCE_CLEAN& m) {
    const bool isAwaited = DefensiveBattleFrame::Instance()->answered();
    const T_DefensiveBattleInfo* level = defenceTables().GetDefensiveBattleInfoByBattleID(m.battle);
    if (m.refused || !level) return;
    playerDefence->currentNight = level->EndID;
    if (!isAwaited || GameLogic::Instance()->GetState() != StateMainCity) return;
    playerNotices->tell(
        [m, night = level->EndID, gains = GetMainPlayer()->defensiveHeroExp] {
            // Another battle may have begun and ended since.
            playerDefence->currentNight = night;
            GetMainPlayer()->defensiveHeroExp = gains;
            DefensiveBattleReportFrame::Instance()->ShowInstanceCleanInfo(m);
        },
        {"CleanHeroSetting", "DefensiveBattleFrame", "DefensiveBattleReportFrame"});
}

void installMessages() {
    Messages::on<MSG_RESP_INSTANCE_START>(begin);
    Messages::on<MSG_RESP_INSTANCE_CLEAN>(swept);
    Messages::on<MSG_RESP_INSTANCE_INFO>([](auto& m) {
        playerDefence->Server_RespInstanceInfo(m);
        DefensiveBattleFrame::Instance()->UpdateBattleCount();
    });
    Messages::on(*DefendsiveBattleWatchFrame::Instance(), &DefendsiveBattleWatchFrame::RespInstanceStatus);
    Messages::on(*DefendsiveBattleWatchFrame::Instance(), &DefendsiveBattleWatchFrame::RespInstanceReward);
    Messages::on(*DefensiveBattleFrame::Instance(), &DefensiveBattleFrame::AppendRankItem);
}

}  // namespace

void InstallDefence() {
    Screens::add("DefensiveBattleFrame", [] { return DefensiveBattleFrame::Instance(); });
    Screens::add("DefensiveBattleReportFrame", [] { return DefensiveBattleReportFrame::Instance(); });
    StageHub::get().reports.push_back("DefensiveBattleReportFrame");
    Screens::add("DefendsiveBattleWatchFrame", [] { return DefendsiveBattleWatchFrame::Instance(); });
    FrameManager::Instance()->addPopTest(
        [] { return DefensiveBattleReportFrame::Instance()->isSweepShown(); });
    installMessages();

    PlayerHub::on(PlayerHub::Tick::DefensiveBattle, [](float seconds) {
        if (playerDefence->nextAttempt <= 0) return;
        playerDefence->tick(seconds);
        DefensiveBattleFrame::Instance()->Update();
    });
    PlayerHub::onRefreshUI([](float seconds) { DefendsiveBattleWatchFrame::Instance()->Update(seconds); });
    HomeNews::on(News::DefensiveBattle, {.waits = [] { return Player::CheckCanEnterDefenviseBattle(); }});
    HeroHallows::on(HeroHallows::DefensiveProgress,
                    {.isMet = [](int32_t night) { return playerDefence->cleared() >= night; },
                     .go = [] { Shortcuts::go(From::Signpost, ChoiceDefence); }});

    // After either question the player returns to his town, whatever he has answered.
    for (const int alert : {AlertHeldOut, AlertHeldOutToday}) {
        const auto leave = [](const AlertArgs&) { DefendsiveBattleWatchFrame::Instance()->ReturnHome(); };
        Alerts::ok(alert, leave);
        Alerts::closed(alert, leave);
        Alerts::text(alert, [alert](const AlertArgs&) {
            return engine::formatText(GetTextInfo(findAlertKind(alert)->text), playerDefence->currentNight);
        });
    }

    CItemMgr::onCountChanged([](ItemInfo item) {
        if (item.id == DefenceTicket) DefensiveBattleFrame::Instance()->UpdateAddTimeBtn();
    });
    // If the player uses a ticket because he had no attempt left, the battle starts at once.
    ItemUse::onUsed(DefensiveBattleFrame::TicketAndStart,
                    [] { DefensiveBattleFrame::Instance()->DoRequestInstanceStart(); });
    // The window in which the player chooses heroes for a sweep requests the sweep with these functions.
    CleanHeroSetting::Instance()->defence = {
        .request = [](int night) { DefensiveBattleFrame::Instance()->requestClean(uint16_t(night)); },
        .waits = [] { return DefensiveBattleFrame::Instance()->isWaiting(); },
        .screen = "DefensiveBattleFrame"};
}
