#include "Classes/Logic/TeamDefend/TeamDefend.h"

#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/Items.h"
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/LocalData/UserLocalData.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/Messages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

using engine::formatText;

PerAccount<TeamDefend> playerTeamDefend{PlayerHub::Clear::TeamDefend};

namespace {

enum : uint32_t {
    TextError = 994317,
    TextNoRoom = 34420,
    TextNotOpen = 34421,
    TextSavePlan = 34422,
    TextNoTry = 34423,
    TextOnlyWalls = 992905
};

// The player's saved plan in this slot; null if it is empty.
const BuildingLayout* planIn(int slot) {
    const BuildingLayout* layout = UserLocalData::Instance()->GetLayout(LocalTeamDefend, slot);
    return layout && !layout->empty() ? layout : nullptr;
}

// Reads what the servers send about the player himself when he enters a room.
template <class Record>
TeamDefendPlayerInfo ownInfo(const Record& m) {
    return {.nobility = m.nobility, .area = m.area, .layout = m.layout, .helpers = m.helpers};
}

}  // namespace

// --- The members of the room

const T_TeamDefendInfo* TeamDefend::stage() const { return teamTables().GetTeamDefendInfo(m_stage); }
int TeamDefend::group() const { return teamTables().GetTeamDefendGroupId(m_stage); }

const TeamDefendPlayerInfo* TeamDefend::memberAt(int area) const {
    for (const auto& [id, member] : m_members)
        if (member.area == area) return &member;
    return nullptr;
}

int32_t TeamDefend::GetTeamDefendPowerByUserId(int64_t) const {
    const TeamDefendPlayerInfo* own = member(me());
    return own ? GetTeamDefendPower(own->layout) : 0;
}

void TeamDefend::enterRoom(int32_t room, uint16_t stage, int64_t leader, TeamDefendPlayerInfo own) {
    if (!open(room, stage, leader)) return;
    own.userId = me();
    own.name = myName();
    add(std::move(own));
    news(RoomNews::Entered);
}

void TeamDefend::sayRefusal(uint8_t result) {
    using Answer = MSG_RESP_TEAMDEFEND_ROOM;
    switch (Answer::Result(result)) {
        case Answer::Entered: break;
        case Answer::NoRoom: say(TextNoRoom); break;
        case Answer::InBattle: say(Texts::InBattle); break;
        case Answer::NotOpen: say(TextNotOpen); break;
        case Answer::TooWeak:
            say(formatText(GetTextInfo(Texts::NeedsPower), stage() ? stage()->BattlePower : 0));
            break;
        case Answer::NoPlan: say(TextSavePlan); break;
        case Answer::NoTry: say(TextNoTry); break;
    }
}

void TeamDefend::Server_RespTeamDefendCreateRoom(const MSG_RESP_TEAMDEFEND_ROOM& m) {
    if (m.result) return refuse(m.result);
    enterRoom(m.room, m.stage, me(), ownInfo(m));
}

void TeamDefend::Server_RespTeamDefendEnterRoom(const MSG_RESP_TEAMDEFEND_ROOM& m) {
    constexpr int64_t noLeader = 0;  // rooms that the servers have opened for waiting players have no leader
    const T_NobilityInfo* rank = GetMainPlayer()->GetNobilibyInfo();
    TeamDefendPlayerInfo own = ownInfo(m);
    // The message doesn't contain the player's rank.
    own.nobility = uint8_t(rank ? GetMainPlayer()->GetNobilityLevel() : 0);
    enterRoom(m.room, m.stage, noLeader, std::move(own));
}

void TeamDefend::Server_RespTeamDefendAgreeInvitePlayer(const MSG_RESP_TEAMDEFEND_AGREE& m) {
    using Answer = MSG_RESP_TEAMDEFEND_AGREE;
    switch (Answer::Result(m.result)) {
        case Answer::Entered:
            invitations->RemoveTeamDefendInvitationById(m.room);
            return enterRoom(m.room, m.stage, m.leader, ownInfo(m));
        case Answer::NoRoom: return say(TextNoRoom);
        case Answer::Gone: return say(Texts::RoomGone);
        case Answer::Full: return say(Texts::RoomFull);
        // This text doesn't contain the needed battle power, since `stage()` isn't the stage of that room.
        case Answer::TooWeak: return say(TextNotOpen);
        case Answer::NoPlan: return say(TextSavePlan);
        case Answer::NoTry: return say(TextNoTry);
    }
    say(formatText(GetTextInfo(TextError), int(m.result)));
}

void TeamDefend::Server_RespTeamDefendOtherPlayer(const MSG_RESP_TEAMDEFEND_OTHER& m) {
    add({.userId = m.userId,
         .name = text(m.name),
         .nobility = m.nobility,
         .area = m.area,
         .layout = m.layout,
         .helpers = m.helpers});
    memberChanged(m.userId);
}

void TeamDefend::Server_RespTeamDefendChangeBuilding(const MSG_RESP_TEAMDEFEND_CHANGE& m) {
    TeamDefendPlayerInfo* member = m.result == m.Refused ? nullptr : find(m.userId);
    if (!member) return;
    member->layout = m.layout;
    member->helpers = m.helpers;
    memberChanged(m.userId);
}

void TeamDefend::Server_RespTeamDefendChangePosition(const MSG_RESP_ROOM_VALUE& m) {
    TeamDefendPlayerInfo* member = find(m.userId);
    if (!member || m.value >= Areas) return;
    member->area = m.value;
    memberChanged(m.userId);
}

void TeamDefend::Server_RespTeamDefendChangeRatate(const MSG_RESP_ROOM_VALUE& m) {
    TeamDefendPlayerInfo* member = find(m.userId);
    if (!member) return;
    member->layout.rotation = m.value % QuarterTurns;
    memberChanged(m.userId);
}

void TeamDefend::Server_RespTeamDefendKickPlayer(const MSG_RESP_ROOM_USER& message) {
    if (m_room && !message.result) handleLeft(message);
}

// --- Entering

const BuildingLayout* TeamDefend::plan(int* slot) {
    int found = UserLocalData::Instance()->GetIndex(LocalTeamDefend);
    for (int next = 0; !planIn(found) && next < Plans; ++next) found = next;
    const BuildingLayout* layout = planIn(found);
    if (layout && slot) *slot = found;
    return layout;
}

void TeamDefend::enter(uint16_t stage, bool ownRoom) {
    if (m_tries <= 0) return say(TextNoTry);
    if (!stage || stage > LastOpen) return;
    m_stage = stage;
    const BuildingLayout* layout = plan(&m_plan);
    if (!layout || !hasHouse(*layout)) {
        say(layout ? TextOnlyWalls : Texts::TeamNotReady);
        return news(RoomNews::NoTeam);
    }
    const TeamDefendBuilding record = MakeTeamDefendBuilding(*layout);
    if (ownRoom)
        RequestTeamDefendCreateRoom(stage, record);
    else
        RequestTeamDefendJoinRoom(stage, record);
    expectRoomInLobby();
}

void TeamDefend::acceptInvitation(int32_t room) {
    if (!GetMainPlayer()->CheckBattlePower(NeededPower)) return;
    const BuildingLayout* layout = plan(&m_plan);
    if (!layout) return Alerts::ask(AlertNoTeamPlan);
    if (!hasHouse(*layout)) return say(TextOnlyWalls);
    if (m_tries <= 0 && playerItemUse->CanUseItem(Ticket))
        return FunctionHelp::WantToDo(HelpUseItem, Ticket, nullptr);
    RequestTeamDefendAgreeInvitePlayer(room, MakeTeamDefendBuilding(*layout));
    expectRoom();
}

void TeamDefend::Server_RespTeamDefendJoinRoom(const MSG_RESP_TEAM_QUEUE& m) {
    if (m.userId == me()) handleQueue(m);
}

void TeamDefend::inviteGuild() {
    RequestTeamDefendInvitePlayer(uint32_t(GetTeamDefendPowerByUserId(me())));
    m_guildWait = GuildPause;
}

void TeamDefend::changePlan() {
    const int slots = int(UserLocalData::Instance()->GetLayoutNum(LocalTeamDefend));
    const BuildingLayout* layout = nullptr;
    int next = m_plan;
    // Slots between two plans may be empty.
    for (int i = 0; i < slots && !layout; ++i) {
        next = next + 1 < slots ? next + 1 : 0;
        layout = planIn(next);
    }
    if (!layout) return say(Texts::TeamNotReady);
    m_plan = next;
    if (!hasHouse(*layout)) return say(TextOnlyWalls);
    RequestTeamDefendChangeBuilding(MakeTeamDefendBuilding(*layout));
}

void TeamDefend::turnOwn() {
    if (const TeamDefendPlayerInfo* own = member(me()))
        RequestTeamDefendChangeRatate(uint8_t((own->layout.rotation + 1) % QuarterTurns));
}

// --- Tries and rewards

bool TeamDefend::firstRewardWaits(uint16_t stage) const {
    return teamTables().CanGetTeamDefendFirstReward(m_firstRewards, stage);
}

void TeamDefend::Server_RespTeamDefendNum(const MSG_RESP_ROOM_TRIES& m) {
    m_tries = m.left;
    m_nextTry = float(m.seconds);
    SceneManager::GetInstance()->GetSelfScene()->UpdateTeamDungeonTip();
    if (!m.seconds) playerItemUse->CloseUseItemAlertFrame(Ticket);
    news(RoomNews::Tries);
}

void TeamDefend::Update(float seconds) {
    updateNextTry(seconds);
    updateGuildWait(seconds);
    for (auto& [id, kind] : m_kinds)
        if (!kind->IsIdle()) kind->Update(seconds);
    secondPassed(seconds);
}

void InstallTeamDefend() {
    BattleMode& battle = BattleHub::get().modes[StateTeamDefendBattle];
    battle.homeIdOf = [](int32_t id) { return playerTeamDefend->homeIdOf(id); };
    battle.waves = []() -> const std::vector<DefenceWave>& { return playerTeamDefend->GetMonsterRush(); };
    Messages::on(2701, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendJoinRoom);
    Messages::on(2703, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendEnterRoom);
    Messages::on(2704, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendOtherPlayer);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendChangeBuilding);
    Messages::on(2708, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendChangePosition);
    Messages::on(2710, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendChangeRatate);
    Messages::on(2712, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendExitRoom);
    Messages::on(2714, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendCreateRoom);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendAgreeInvitePlayer);
    Messages::on(2721, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendKickPlayer);
    Messages::on(2723, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendRoomReady);
    Messages::on(2726, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendBattlePlayer);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendBattleSoldier);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendBattleHero);
    Messages::on(2733, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendNum);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendBuildingLevelUp);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendBuildingLevelUpSpeedUp);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendBuildingLevelUpComplete);
    Messages::on(2746, *playerTeamDefend, &TeamDefend::Server_RespTeamDefendReward);
    Messages::on(*playerTeamDefend, &TeamDefend::Server_RespTeamDefendBattlePlayerPos);
    constexpr uint16_t guildCalled = 2716, battleStarts = 2724, battleDataSent = 2725;
    Messages::on(guildCalled, [] {});  // this answer needs no reaction
    Messages::on(battleStarts, [] { playerTeamDefend->Server_RespTeamDefendStart(); });
    Messages::on(battleDataSent, [] { playerTeamDefend->Server_RespTeamDefendBattle(); });
    PlayerHub::on(PlayerHub::Snapshot::TeamDefend,
                  [](const MSG_RESP_ROLEINFO& role) { playerTeamDefend->fill(role); });
    PlayerHub::on(PlayerHub::Tick::TeamDefend, [](float seconds) { playerTeamDefend->Update(seconds); });
    HomeNews::on(News::TeamDefend, {.waits = [] {
                     return GetMainPlayer()->GetBattlePower() > TeamDefend::NeededPower &&
                            playerTeamDefend->tries() > 0;
                 }});
}
