// Handles the message with the values of a player: of the main player after a login, of another player before
// a visit or an attack.
#include <algorithm>
#include <cstring>

#include "Classes/Battle/BattleHub.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Heroes/HeroRecruits.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/PlayerNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/NetMessage.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/device/PlatformImpl.h"
#include "engine/base/Log.h"

namespace {

constexpr uint32_t BanReasons = 122;         // text id of reason 0; texts begin with reason 2
constexpr float WholePlunderScale = 10'000;  // with this `plunderScale` all resources can be robbed

// At most 31 bytes, even if the last byte isn't 0.
std::string nameOf(const MSG_RESP_ROLEINFO& role) {
    return {role.name, strnlen(role.name, sizeof role.name - 1)};
}

// Sets the values that are read for the player himself as well as for others.
void fillCommon(PlayerBase& player, const MSG_RESP_ROLEINFO& role) {
    player.SetName(nameOf(role));
    player.SetCredit(role.credit);
    player.SetMoney(role.money);
    player.SetHonorPoint(uint32_t(role.honor));
    player.SetCrystal(role.crystal);
    player.SetExp(role.exp);
    player.SetMutetime(role.muteTime);
    player.SetLogoutTime(role.logoutTime);
    player.SetLevel(uint8_t(role.level + 1));  // the message counts from 0
    player.SetBattlePower(role.battlePower);
    player.SetBuildingQueueMax(role.buildingQueueMax);
}

E_Game_State raidState() {
    switch (g_BattleType) {
        case BattleLeague: return StateLeague;
        case BattleGuild: return StateGuildBattle;
        case BattleFriend: return StateFriendBattle;
        default: return StateRaid;
    }
}

// Begins the attack or the visit for which the values of another player were requested.
void enterOtherTown(const MSG_RESP_ROLEINFO& role) {
    ChoosePlayer* other = ChoosePlayer::Instance();
    other->SetUserId(role.userId);
    fillCommon(*other, role);
    other->praise = role.praise;
    other->SetPlunderSacle(float(role.plunderScale) / WholePlunderScale);
    if (other->forBattle) {
        Battles::Arrival arrival{.state = raidState(),
                                 .enemy = other,
                                 .defenderPower = int32_t(role.battlePower),
                                 .plunderScale = role.plunderScale};
        for (auto [id, hero] : other->GetHeroList())
            if (hero->site) arrival.defenders.push_back(hero);
        if (!Battles::begin(arrival)) return;
    } else {
        if (!Battles::arrived()) return;
        Interlude::hide();
        GameStateMgr::Instance()->PushGameState(StateVisit);
        GameAIManager::Instance()->setCurrHome(other);
    }
    other->UpdateConsortiaBuilding();
    if (IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle)) scene->Reshow();
}

}  // namespace

void Player::Server_RespRoleInfo(const MSG_RESP_ROLEINFO& role) {
    if (role.userId != GetUserId()) return enterOtherTown(role);
    if (role.ban) {
        engine::note("login: the account is locked, reason %d", role.ban);
        Alerts::ask(AlertAccountLocked);
        if (role.ban > 1) Alerts::setTip(GetTextInfo(BanReasons + role.ban));
        enterState(StateLogin);
        return;
    }
    m_role = role;
    BattleHub::get().recordsVideos = role.flags & RecordsBattles;
    PlatformImpl::getInstance()->AdxChannelInfo(int(GetUserId()));
    PlatformImpl::getInstance()->SetUserDetails();

    fillCommon(*this, role);
    SetShopStauts(role.shopStatus);
    SetHeroClip(role.heroClip);
    PlayerNews::heroClipsChanged();
    SetUnlockedHeroGridNum(role.heroGrids);
    playerRecruits->honorRecruits = role.honorRecruits;
    SetProtectEndTime(role.protectTime);
    SetDeathSoldierCount(role.deadSoldiers);
    SetEctypeNum(role.dungeonAttempts);
    SetEctypeRefreshTime(float(role.dungeonRefreshTime));
    SetServerTime(role.clock, role.clock2);
    SetConsortiaWealth(role.guildWealth);
    SetNobilityGainAward(role.nobilityAwardTaken);
    leagueWins = role.leagueWins;
    leagueAttempts = role.leagueAttempts;
    leaguePoints = role.leaguePoints;
    racingNum = std::max(MostRaces - role.racingUsed, 0);
    noticeVersion = role.agreement;

    GameLogic::Instance()->RegisterLoad(LoadEnd, {}, 0);
    SetLogined(true);
    PlayerNews::arrived();
    StepManager::Instance()->SetGuide(role.guides, role.guideStep);
    g_WeakNetSwitch = role.mayResume != 0;
    SetMeritWealth(role.merit);
    SetBlueEssence(role.blueEssence);
    SetRedEssence(role.redEssence);
    SetConsumptiveScore(role.score);
    SetGuildIntegral(role.guildPoints);
    SetHeroRecruitFreeTime(role.recruitFreeTime);
    SetHeroRefreshTalentFreeTime(role.talentFreeTime);
    PlayerHub::fill(role);
}
