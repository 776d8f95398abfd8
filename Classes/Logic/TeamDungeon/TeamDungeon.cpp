#include "Classes/Logic/TeamDungeon/TeamDungeon.h"

#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/FunctionHelp.h"
#include "Classes/Logic/Bag/ItemUse.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Dungeons/DungePlayer.h"
#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/scene/HomeNews.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/TeamDungeonMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "engine/base/FormatText.h"

PerAccount<TeamDungeon> playerTeamDungeon{PlayerHub::Clear::TeamDungeon};

namespace {

enum : uint32_t { TextError = 994317 };

const HeroLineup& teamInUse() {
    CHeroTeamMgr* teams = CHeroTeamMgr::Instance();
    static const HeroLineup nobody{};
    const HeroLineup* team = teams->GetTeamDungeonTeam(teams->GetEnableTeamId(TeamInDungeon));
    return team ? *team : nobody;
}

bool needsTicket() {
    return GetMainPlayer()->GetTeamDungeonEnterNum() <= 0 && playerItemUse->CanUseItem(TeamDungeon::Ticket);
}
void offerTicket() { FunctionHelp::WantToDo(HelpUseItem, TeamDungeon::Ticket, nullptr); }

}  // namespace

// --- The members of the room

const T_TeamDungeonInfo* TeamDungeon::stage() const { return teamTables().GetTeamDungeonInfo(m_stage); }

const TeamDungeonPlayerInfo* TeamDungeon::memberAt(int cell) const {
    for (const auto& [id, member] : m_members)
        if (member.cell == cell) return &member;
    return nullptr;
}

void TeamDungeon::sayRefusal(uint8_t result) {
    using Answer = MSG_RESP_ROOM_CREATE_ROOM;
    switch (Answer::Result(result)) {
        case Answer::Opened: break;
        case Answer::NoTeam: say(Texts::TeamNotReady); break;
        case Answer::NoTry: say(Texts::OftenEnough); break;
    }
}

void TeamDungeon::Server_RespCreateRoom(const MSG_RESP_ROOM_CREATE_ROOM& m) {
    if (m.result) return refuse(m.result);
    if (!open(m.room, m.stage, me())) return;
    add({.userId = me(),
         .name = myName(),
         .cell = m.cell,
         .hero = m.hero,
         .level = m.level,
         .power = m.power});
    news(RoomNews::Entered);
}

// Replaces all members, since the message contains everyone who is there now.
void TeamDungeon::Server_RespEnterRoom(const MSG_RESP_ROOM_ENTER_ROOM& m) {
    if (!open(m.room, m.stage, m.leader)) return;
    for (const auto& entry : Message::entries(m.members, m.count)) {
        if (entry.hero)
            add({.userId = entry.userId,
                 .name = text(entry.name),
                 .cell = entry.cell,
                 .hero = entry.hero,
                 .level = entry.level,
                 .power = entry.power});
        else
            m_seats.add(entry.userId);  // a player without a hero has a seat, but isn't a member yet
    }
    news(RoomNews::Entered);
}

void TeamDungeon::Server_RespTeamDungeonChangePos(const MSG_RESP_ROOM_VALUE& m) {
    TeamDungeonPlayerInfo* member = find(m.userId);
    if (!member) return;
    member->cell = m.value;
    memberChanged(m.userId);
}

void TeamDungeon::Server_RespRoomChangeLineup(const MSG_RESP_ROOM_CHANGE_LINEUP& m) {
    TeamDungeonPlayerInfo* member = find(m.userId);
    if (m.result || !member) return;
    member->hero = m.hero;
    member->level = m.level;
    member->power = m.power;
    memberChanged(m.userId);
}

void TeamDungeon::Server_RespRoomPlayerLineup(const MSG_RESP_ROOM_PLAYER_LINEUP& m) {
    if (m.result || !member(m.userId)) return;
    m_memberLineup = {.userId = m.userId};
    for (const RoomLineupHero& hero : Message::entries(m.heroes, m.count)) {
        m_memberLineup.power += hero.power;
        if (hero.cell >= LineupCells) continue;
        m_memberLineup.heroes[hero.cell] = hero.kind;
        m_memberLineup.pets[hero.cell] = hero.pet;
    }
    lineupArrived();
}

// --- Entering

bool TeamDungeon::hasTeam() {
    for (int team = 1; team <= int(std::tuple_size_v<HeroLineups>); ++team)
        if (!CHeroTeamMgr::IsTeamEmpty(*CHeroTeamMgr::Instance()->GetTeamDungeonTeam(team))) return true;
    return false;
}

void TeamDungeon::enter(uint16_t stage, bool ownRoom) {
    if (!stage) return;
    m_stage = stage;
    if (CHeroTeamMgr::IsTeamEmpty(teamInUse())) {
        say(hasTeam() ? Texts::NoLineup : Texts::TeamNotReady);
        return news(RoomNews::NoTeam);
    }
    if (needsTicket()) return offerTicket();
    if (stage > LastOpen) return;
    if (ownRoom)
        RequestCreateRoom(stage, teamInUse());
    else
        RequestJoinRoom(stage, teamInUse());
    expectRoomInLobby();
}

void TeamDungeon::acceptInvitation(int32_t room) {
    if (!Player_Power::Instance()->CheckFeatureOpen(FeatureTeamDungeon)) return;
    if (!hasTeam()) return Alerts::ask(AlertNoTeamLineup);
    if (CHeroTeamMgr::IsTeamEmpty(teamInUse())) return say(Texts::NoLineup);
    if (needsTicket()) return offerTicket();
    RequestTeamDungeonAgreeInvite(room, teamInUse());
    expectRoom();
    invitations->RemoveRoomInvitationById(room);
}

void TeamDungeon::Server_RespTeamDungeonAgreeInvite(const MSG_RESP_ROOM_AGREE_INVITE& m) {
    using Answer = MSG_RESP_ROOM_AGREE_INVITE;
    switch (Answer::Result(m.result)) {
        case Answer::Entered: m_stage = m.stage; return invitations->RemoveRoomInvitationById(m.room);
        case Answer::Gone: return say(Texts::RoomGone);
        case Answer::Full: return say(Texts::RoomFull);
        case Answer::NoTeam: return say(Texts::TeamNotReady);
        case Answer::NoTry: return say(Texts::OftenEnough);
    }
    say(engine::formatText(GetTextInfo(TextError), int(m.result)));
}

void TeamDungeon::inviteGuild() {
    RequestTeamDungeonInvitePlayer();
    m_guildWait = GuildPause;
}

// --- The start

void TeamDungeon::Server_RespTeamDungeonStart() {
    if (!handleStart()) return;
    const T_TeamDungeonInfo* dungeon = stage();
    if (!dungeon) return;
    Battles::follow(
        {.type = BattleTeamDungeon, .enemy = DungePlayer::Instance(), .backSeconds = Battles::NoWayBack});
    DungePlayer::Instance()->teamMap = dungeon->MapID;
    RequestTeamDungeonInfo();
}

// --- Tries and rewards

bool TeamDungeon::firstRewardWaits(uint16_t stage) const {
    return teamTables().CanGetTeamDungeonFirstReward(m_firstRewards, stage);
}

void TeamDungeon::fill(const MSG_RESP_ROLEINFO& role) { m_firstRewards = role.teamDungeonReward; }

void TeamDungeon::Server_RespTeamDungeonEnterNum(const MSG_RESP_ROOM_TRIES& m) {
    GetMainPlayer()->SetTeamDungeonEnterNum(m.left);
    m_nextTry = float(m.seconds);
    news(RoomNews::Tries);
    // No further try is due, since the player has all of them.
    if (!m.seconds) playerItemUse->CloseUseItemAlertFrame(Ticket);
}

void InstallTeamDungeon() {
    Messages::on(2601, *playerTeamDungeon, &TeamDungeon::Server_RespJoinRoom);
    Messages::on(*playerTeamDungeon, &TeamDungeon::Server_RespEnterRoom);
    Messages::on(*playerTeamDungeon, &TeamDungeon::Server_RespRoomPlayerLineup);
    Messages::on(*playerTeamDungeon, &TeamDungeon::Server_RespRoomChangeLineup);
    Messages::on(2609, *playerTeamDungeon, &TeamDungeon::Server_RespTeamDungeonChangePos);
    Messages::on(2611, *playerTeamDungeon, &TeamDungeon::Server_RespTeamExitRoom);
    Messages::on(*playerTeamDungeon, &TeamDungeon::Server_RespCreateRoom);
    Messages::on(*playerTeamDungeon, &TeamDungeon::Server_RespTeamDungeonAgreeInvite);
    Messages::on(2622, *playerTeamDungeon, &TeamDungeon::Server_RespTeamDungeonRoomReady);
    Messages::on(2633, *playerTeamDungeon, &TeamDungeon::Server_RespTeamDungeonEnterNum);
    Messages::on(2643, *playerTeamDungeon, &TeamDungeon::Server_RespRoomDungeonReward);
    Messages::on(2615, [] {});  // the answer to `inviteGuild`, which needs no reaction
    Messages::on(2623, [] { playerTeamDungeon->Server_RespTeamDungeonStart(); });
    PlayerHub::on(PlayerHub::Snapshot::TeamDungeon,
                  [](const MSG_RESP_ROLEINFO& role) { playerTeamDungeon->fill(role); });
    PlayerHub::on(PlayerHub::Tick::TeamDungeon,
                  [](float seconds) { playerTeamDungeon->updateNextTry(seconds); });
    PlayerHub::on(PlayerHub::Tick::TeamDungeonInvite,
                  [](float seconds) { playerTeamDungeon->updateGuildWait(seconds); });
    HomeNews::on(News::TeamDungeon, {.waits = [] {
                     return Player_Power::Instance()->IsFeatureOpen(FeatureTeamDungeon) &&
                            GetMainPlayer()->GetTeamDungeonEnterNum() > 0;
                 }});
}
