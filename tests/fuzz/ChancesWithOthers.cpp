// Requests that LostAnswersTest.cpp doesn't find by tapping the buttons of a screen, since they need other
// players: members of the guild, teammates, or writers in the chat.
#include "Classes/Data/EventTables.h"
#include "Classes/Logic/TeamDefend/GuardTown.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/ChatMessages.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Chat/BoardComposer.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Guide/GuideSteps.h"
#include "Classes/UI/TeamDefend/TeamDefendFrame.h"
#include "engine/base/FormatText.h"
#include "server/Clock.h"
#include "server/CoopRooms.h"
#include "server/GuildDomain.h"
#include "server/GuildOffice.h"
#include "server/TeamRooms.h"
#include "tests/fuzz/LostWays.h"
#include "tests/fuzz/TapWalk.h"
#include "tests/support/Requests.h"
#include "tools/sheet/Modes.h"
#include "tools/sheet/Play.h"

namespace lost {

namespace {

using sample::Account;

constexpr uint16_t FirstDungeon = 1001, FirstDefence = 2001;  // ids of stages

// --- Rooms and guilds on the servers

// Lets the player's cousin log in, open a room and invite the player.
void inviteToRoom(Account& me, sample::TeamGame game, uint16_t stage) {
    Account& cousin = *me.world.find(sample::Pim);
    cousin.online = true;
    openRoom(cousin, game, stage);
    inviteFriend(cousin, game, me.userId);
}
void inviteToDungeon(Account& me) { inviteToRoom(me, sample::TeamDungeons, FirstDungeon); }
void inviteToDefence(Account& me) { inviteToRoom(me, sample::TeamDefences, FirstDefence); }

// Adds three simulated players to the guild. They leave their old guilds.
void fillClub(Account& me) {
    sample::Club& club = *sample::clubOf(me);
    constexpr int64_t newMembers = 3;
    for (int64_t user = sample::FirstVillager; user < sample::FirstVillager + newMembers; ++user) {
        if (club.find(user)) continue;
        if (sample::Club* before = sample::clubOf(*me.world.find(user)))
            std::erase_if(before->members, [=](const auto& member) { return member.userId == user; });
        club.members.push_back({.userId = user, .job = JobNone});
    }
    tellRecord(me.world, club);
}
void callVote(Account& me) {
    fillClub(me);
    sample::clubOf(me)->beginVote(sample::now() + sample::ms(sample::Day));
    tellRecord(me.world, *sample::clubOf(me));
}
void teachGuides(Account& me) {
    constexpr int much = 100'000'000;
    for (auto& guide : sample::hillOf(me.world, *sample::clubOf(me)).guildHeroes) {
        guide.experience = much;
        guide.starPoints = much;
    }
}

// --- What the player does

// Opens a screen, and then its pages `names`, one after the other.
void open(const char* screen, std::initializer_list<const char*> names) {
    taps::showScreen(screen);
    frames(12);
    for (const char* name : names) {
        taps::openPage(pages(), screen, name);
        frames(12);
    }
}

// Saves a plan for team defences, which their rooms require.
void planDefence() {
    open("TeamDefendFrame", {"plan"});
    GuardTown::Instance()->SaveMap();
    TeamDefendFrame::Instance()->ChangeTab(DefendLobby);
}

void readInvitations() {
    planDefence();
    modes::goHome();
    Screens::show("InvitationNotifysFrame");
}
void moveInRoom() {
    planDefence();
    playerTeamDefend->enter(FirstDefence, AnyRoom::OwnRoom);
    soon([] { return playerTeamDefend->room() != 0; });
    frames(30);
    auto* room = TeamDefendFrame::Instance();
    constexpr int places = 9;
    for (int place = 0; place < places; ++place)
        if (room->CheckSetPos(place) && !playerTeamDefend->memberAt(place)) return room->SelectRoomPos(place);
}
void lookAtMember() { open("TeamDungeonFrame", {"room", "line-up"}); }

Account* leader = nullptr;  // the account whose game opens the room of `fightTogether`
// Opens the report of a battle of two players, and ends the battle on the servers, too.
void fightTogether() {
    open("MultiBattleFrame", {"room", "battle", "report"});
    if (sample::CoopRoom* room = leader ? sample::coopRoomOf(*leader) : nullptr)
        room->phase = sample::CoopRoom::Preparing;
    frames(300);  // until the cards are dealt
}

// Attacks the guild's boss again before the player has rested from the first fight, which costs pledges.
void fightBossAgain() {
    openMode("guild boss");
    modes::goHome();
    Screens::show("ConsortiaBossFrame");
    frames(30);
    guide::press(guide::row("ConsortiaBossFrame", "BossListBox_1", "ItemCanvas.CanvasTime.CanvasEnter"))();
}
// Opens the chat's notice board, with the line of a player who looks for a guild.
void readBoard() {
    MSG_RESP_GETWORLDCHAT board{};
    board.channel = MSG_REQUEST_SOCIAL_CHAT::Board;
    board.count = 1;
    board.items[0].sender = sample::FirstVillager;
    setText(board.items[0].name, "Walt");
    setText(board.items[0].text,
            engine::formatText("#%d#5000", eventTables().RandomGetSocialChatTextId(BoardSeeksGuild, 0)));
    Screens::show("ChatFrame");
    ChatFrame::Instance()->DoExpand(true, ChatBoard);
    frames(30);
    ChatFrame::Instance()->Clear();
    Messages::dispatch(Message(board));
    frames(30);
}

// --- Paths to buttons, as in TapWalk.h

constexpr const char* Invited = "CanvasTab_4 > CanvasInvitation.InvitationListBox.0.ItemCanvas.YesCanvs";
const std::string
    Vote = "CanvsMyself.InfoCanvs.VoteCanvs",
    Member =
        "CanvasTab_2 > CanvsPresent.MangerBtnCanvs > "
        "CanvsPresent.CanvsMemberList.MemberListBox.1.ItemCanvs > CanvasMenu_1.",
    Seeker = "Panel.CanvasFrame.CanvasChat.ListBoxChat.0.CanvasItem > Panel.CanvasFrame.PersonMenu.Canvas_5";

}  // namespace

// If a row doesn't name its values, they are the request, the screen, the taps there and the function that
// prepares the account. `asksAgain` is false where the game counts the request as done before it is answered.
std::vector<Chance> chancesWithOthers() {
    using namespace Requests;
    return {
        {GiveClubJob, "MyConsortiaFrame", Member + "CanvasAccredit", fillClub},
        {GiveClubAway, "MyConsortiaFrame", Member + "CanvasGiven > ExitFrame/OKCanvs", fillClub},
        {.request = InviteToClub, .screen = "ChatFrame", .taps = Seeker, .open = readBoard},
        {AskForVote, "MyConsortiaFrame", Vote, callVote},
        {VoteForLeader, "MyConsortiaFrame", Vote + " > CanvasVote.MemberListBox.0.ItemCanvs.VoteCanvs",
         callVote},
        {.request = PayForClubBoss, .screen = "ConsortiaBossFrame", .taps = Nothing, .open = fightBossAgain},
        {.request = AcceptDungeonInvitation,
         .screen = "InvitationNotifysFrame",
         .taps = Invited,
         .prepare = inviteToDungeon,
         .asksAgain = false},
        {.request = SendOutOfDungeonRoom,
         .screen = "TeamDungeonFrame",
         .taps = "LookPlayerCanvas.BtnCanvas.BtnKickOut",
         .open = lookAtMember},
        {.request = MoveInDefenceRoom, .screen = "TeamDefendFrame", .taps = Nothing, .open = moveInRoom},
        {.request = AcceptDefenceInvitation,
         .screen = "InvitationNotifysFrame",
         .taps = Invited,
         .prepare = inviteToDefence,
         .open = readInvitations},
        {WarmAllEggs, "ConsortiaPetListFrame", "CanvasRankMain.ConsortiaInfoCanvs.HelpAllCanvs", fillClub},
        {PromoteGuide, "CD_HeroPromotionFrame", "HeroPromotionCanvs.UpgradeCanvs", teachGuides},
        {.request = RepeatCoop,
         .screen = "MultiPveReportFrame",
         .taps = "ExitBtn",
         .prepare = [](Account& me) { leader = &me; },
         .open = fightTogether},
    };
}

}  // namespace lost
