// Lists invitations to teams, to battles for two and to guilds, and applications of players who want to be
// friends.
#include "Classes/Data/ModeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Invitations.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Logic/TeamDungeon/TeamDungeon.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/UI/Coop/MultiBattleFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Guild/ConsortiaViewFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextToDungeon = 34305,
    TextWantsFriend = 34401,
    TextToDefence = 34446,
    TextToGuild = 34653,
    TextForTwo = 992503,
};

std::string nameOf(const T_TeamDungeonInfo& stage) {
    const int number = stage.Id % 10;  // the stage's number among those with the same name
    return formatText(GetTextInfo(uint32_t(stage.NameID)), number);
}

constexpr bool Accept = true, Refuse = false;  // how an invitation or application is answered

// Shows the guild that invites the player. If it is already his own, opens the window of his guild.
void showGuild(const MSG_RESP_CONSORTIAINVITE& invitation, FormBase* caller) {
    if (invitation.guildId == Guild::record().guildId) return Screens::show("MyConsortiaFrame");
    ConsortiaViewFrame::Instance()->Show(invitation.guild, invitation.season, caller);
}

}  // namespace

struct InvitationNotifysFrame::Invitation {
    int64_t id;
    const char* picture;  // a file in ui/res/invitation
    std::string name;     // of the player or guild
    int power;            // the player's battle power, or the one that the guild requires
    std::string words;
    std::function<void()> accept, refuse;
    std::function<void()> look = {};  // for invitations to a guild: shows that guild
};

void InvitationNotifysFrame::add(const Invitation& invitation) {
    auto* row = m_invitations->Append()->Find<D_Canvas>("ItemCanvas");
    row->SetPicture("Img", std::string("ui/res/invitation/") + invitation.picture + ".png");
    row->SetText("NameLabel", invitation.name);
    row->SetText("FightLabel", std::to_string(invitation.power));
    row->SetText("LabelComment", invitation.words);
    row->Show("LookCanvs", bool(invitation.look));
    onTap(row->Find("YesCanvs"), this, invitation.accept);
    onTap(row->Find("NoCanvs"), this, invitation.refuse);
    if (invitation.look) onTap(row->Find("LookCanvs"), this, invitation.look);
}

std::vector<InvitationNotifysFrame::Invitation> InvitationNotifysFrame::allInvitations() {
    std::vector<Invitation> all;
    for (const RoomInvitation& room : invitations->teamDungeon())
        if (const T_TeamDungeonInfo* stage = teamTables().GetTeamDungeonInfo(room.stage))
            all.push_back({.id = room.id,
                           .picture = "dungeon",
                           .name = text(room.name),
                           .power = room.battlePower,
                           .words = formatText(GetTextInfo(TextToDungeon), nameOf(*stage)),
                           .accept = [id = room.id] { playerTeamDungeon->acceptInvitation(id); },
                           .refuse = [id = room.id] { invitations->RemoveRoomInvitationById(id); }});
    for (const RoomInvitation& room : invitations->teamDefend())
        if (const T_TeamDefendInfo* stage = teamTables().GetTeamDefendInfo(room.stage))
            all.push_back(
                {.id = room.id,
                 .picture = "defend",
                 .name = text(room.name),
                 .power = room.battlePower,
                 .words = formatText(GetTextInfo(TextToDefence), GetTextInfo(uint32_t(stage->NameID))),
                 .accept = [id = room.id] { playerTeamDefend->acceptInvitation(id); },
                 .refuse = [id = room.id] { invitations->RemoveTeamDefendInvitationById(id); }});
    for (const auto& [id, invitation] : playerFriends->guildInvitations())
        all.push_back({.id = id,
                       .picture = "consortia",
                       .name = text(invitation.name),
                       .power = invitation.neededPower,
                       .words = GetTextInfo(TextToGuild),
                       .accept = [guild = id] { playerFriends->answerGuild(guild, Accept); },
                       .refuse = [guild = id] { playerFriends->answerGuild(guild, Refuse); },
                       .look = [this, invitation] { showGuild(invitation, this); }});
    for (const auto& [id, user] : playerFriends->applications())
        all.push_back({.id = id,
                       .picture = "friend",
                       .name = text(user.name),
                       .power = user.battlePower,
                       .words = GetTextInfo(TextWantsFriend),
                       .accept = [user = id] { playerFriends->answerApplication(user, Accept); },
                       .refuse = [user = id] { playerFriends->answerApplication(user, Refuse); }});
    for (const CoopInvitation& room : invitations->coop())
        all.push_back({.id = room.id,
                       .picture = "together",
                       .name = text(room.name),
                       .power = room.battlePower,
                       .words = GetTextInfo(TextForTwo),
                       .accept = [id = room.id] { MultiBattleFrame::Instance()->join(id); },
                       .refuse = [id = room.id] { invitations->RemoveMultiPveInvitationById(id); }});
    return all;
}

void InvitationNotifysFrame::showInvitations() {
    const std::vector<Invitation> all = allInvitations();
    // This also runs when the list of friends has changed. If no invitation has changed, the rows stay, since
    // the player may be about to tap one.
    std::string texts;
    for (const Invitation& one : all)
        texts +=
            one.picture + std::to_string(one.id) + one.name + std::to_string(one.power) + one.words + '\n';
    if (texts == m_invitationTexts && m_invitations->Count() == int(all.size())) return;
    m_invitationTexts = texts;
    m_invitations->RemoveAll();
    for (const Invitation& one : all) add(one);
}
