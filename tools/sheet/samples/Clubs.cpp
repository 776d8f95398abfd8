// The guild, its domain, and the war for territory.
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Territory/ConsortiaTerritoryMgr.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/GuildBoss/BossTimingFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingShopFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendBattleFrame.h"
#include "Classes/UI/GuildDomain/CD_GuildDefendFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroPromotionFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroRecruitFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/GuildDomain/CD_MainFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaResearchFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaShopFrame.h"
#include "Classes/UI/GuildDomain/ConsortiaWelfareHouseFrame.h"
#include "tools/sheet/Play.h"
#include "tools/sheet/samples/All.h"

namespace {

enum : uint32_t { TextSoupClub = 994127, TextUmbrellas = 994129, TextMoth = 994130 };

// Opens the domain of the player's guild, and returns a building there.
Building* onClubHill(int house) {
    if (GameLogic::Instance()->GetState() == StateGuildDefend)
        GameStateMgr::Instance()->PopGameState(StateGuildDefend);
    if (GameLogic::Instance()->GetState() != StateGuildDomain) {
        if (!Guild::isMember()) foundGuild();
        until([] { return Guild::isMember(); });
        say("");  // closes the message about the new guild
        GetConsortiaPlayer()->GoToDomain(Guild::record());
    }
    until([] { return GetConsortiaPlayer()->isOpen(); });
    return GetConsortiaPlayer()->GetBuilding(house);
}

uint32_t clubGuide() {
    onClubHill(1);
    return uint32_t(GetConsortiaPlayer()->GetHeroList().begin()->first);
}

// Starts the guild's defence with a hero on a porch, and waits for the first monsters.
void fightOnClubHill() {
    constexpr int32_t porch = 7;
    ConsortiaPlayer* hill = GetConsortiaPlayer();
    Building* site = onClubHill(porch);
    hill->MyRequestSetGuildHeroBase(porch, hill->GetHeroList().begin()->second);
    until([=] { return site->GetStored() != 0; });
    hill->defence.MyRequestGuildDefend(Guild::record().defendLevel);
    until([] { return CD_GuildDefendBattleFrame::Instance()->IsShow(); });
    frames(900);
}

// Waits for a war for territory, and opens its map.
void lookAtForts() {
    if (!Guild::isMember()) foundGuild();
    until([] { return Guild::isMember(); }, 300);
    auto* war = ConsortiaTerritoryMgr::Instance();
    war->MyRequestTerritoryTime();
    until([=] { return war->time().phase == ConsortiaTerritoryMgr::Fights; }, 300);
    war->GotoTerritoryWorld();
    until([] { return Screens::isShown("TerritoryFrame"); }, 300);
    frames(60);
}

}  // namespace

void foundGuild() {
    constexpr uint32_t TextNotice = 994103;
    RequestCreateConsortia("Ladle Lovers", GetTextInfo(TextNotice), 37, 500);
}

Samples clubsSamples() {
    return {
        {"BossTimingFrame", [] { BossTimingFrame::Instance()->Show(OpenBossNow, 1, nullptr); }},
        {"CD_BuildingFrame",
         [] { CD_BuildingFrame::Instance()->Show(onClubHill(1), CD_BuildingFrame::WithNextLevel); }},
        {"CD_BuildingShopFrame", [] { onClubHill(1), CD_BuildingShopFrame::Instance()->Show(); }},
        {"CD_GuildDefendBattleFrame", fightOnClubHill},
        {"CD_GuildDefendFrame", [] { onClubHill(1), CD_GuildDefendFrame::Instance()->Show(); }},
        {"CD_HeroFrame", [] { CD_HeroFrame::Instance()->ShowHeroInfo(clubGuide()); }},
        {"CD_HeroPromotionFrame", [] { CD_HeroPromotionFrame::Instance()->Show(clubGuide()); }},
        {"CD_HeroRecruitFrame", [] { onClubHill(1), CD_HeroRecruitFrame::Instance()->Show(); }},
        {"CD_HeroSiteFrame", [] { CD_HeroSiteFrame::Instance()->Show(onClubHill(7)); }},
        {"CD_MainFrame",
         [] {
             Building* hall = onClubHill(1);
             CD_MainFrame::Instance()->Show();
             GetConsortiaPlayer()->PickUpGameObject(hall);
         }},
        {"ConsortiaViewFrame",
         [] {
             if (!Guild::isMember()) foundGuild();
             until([] { return Guild::isMember(); });
             say("");  // closes the message about the new guild
             Screens::show("MyConsortiaFrame");
             constexpr int32_t soupClub = 1;
             RequestConsortiaInfo(soupClub);
             until([] { return Screens::isShown("ConsortiaViewFrame"); });
         }},
        {"ConsortiaResearchFrame", [] { onClubHill(1), ConsortiaResearchFrame::Instance()->Show(); }},
        {"ConsortiaShopFrame", [] { onClubHill(1), ConsortiaShopFrame::Instance()->Show(); }},
        {"ConsortiaWelfareHouseFrame", [] { onClubHill(1), ConsortiaWelfareHouseFrame::Instance()->Show(); }},
        {"TerritoryFrame", lookAtForts},
        {"TerritoryResultFrame",
         [] {
             MSG_RESP_TERRITORY_RESULT war{.userId = GetMainPlayer()->GetUserId(), .count = 4, .guilds = {}};
             const std::string clubs[] = {GetTextInfo(TextSoupClub), "Ladle Lovers",
                                          GetTextInfo(TextUmbrellas), GetTextInfo(TextMoth)};
             for (int i = 0; i < war.count; ++i) {
                 war.guilds[i].guildId = i == 1 ? Guild::record().guildId : 90 + i;
                 war.guilds[i].forts = 9 - 2 * i;
                 setText(war.guilds[i].name, clubs[i]);
             }
             ConsortiaTerritoryMgr::Instance()->RespTerritoryResult(war);
             Screens::show("TerritoryResultFrame");
         }},
    };
}
