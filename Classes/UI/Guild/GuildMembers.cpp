/*
 * Shows a guild's members and its applicants in two lists on one page, with menus for the person
 * whose row is tapped. The lists come in pages: a pager sends the request, and the answer's
 * handler empties the list and fills it again. A tap goes to `openMenu`, which keeps the person in
 * `m_chosen` and picks one of two menus by `mayDecide`; the menu's actions then work on
 * `m_chosen`. `m_manages` says whether taps are meant for decisions about members. Rights can
 * change while a list or menu is open, so actions that need them ask `Guild` again when tapped.
 */
#include "Classes/UI/Guild/GuildMembers.h"

#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Friends/Friends.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/ExitFrame.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Guild/MyConsortiaFrame.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t {
    TextWhileVoting = 34791,
    TextLeave = 36020,
    TextSendAway = 36048,
    TextHandOver = 36049,
    TextAway = 36140,
    TextNotAlone = 36169,
    TextDismiss = 36172,
    TextApplicants = 36174,
    TextAccept = 36175,
    TextNoVice = 36178,
    TextRefuse = 36179,
    TextManage = 115003,
    TextTapToDecide = 115005,
    TextDoneDeciding = 115006,
    TextNobodyWaits = 992500,
    TextRoomForMore = 992501
};

// `OfficersMenu` is for members about whom the player may decide, `UsualMenu` for all others and for
// applicants.
constexpr const char *OfficersMenu = "CanvasMenu_1", *UsualMenu = "CanvasMenu_2";

}  // namespace

void GuildMembers::attach(MyConsortiaFrame* frame) {
    m_frame = frame;
    m_page = frame->get<D_Canvas>("CanvsPresent");
    m_members = m_page->Find<D_ListBox>("CanvsMemberList.MemberListBox");
    m_applicants = m_page->Find<D_ListBox>("CanvsReview.ReviewListBox");
    // The guild's id is read at each request, not once here, because the player may join another
    // guild after `attach`.
    m_pager.attach(frame, m_page->Find<D_Canvas>("CanvsMemberList.PageCanvs"),
                   [](int page) { RequestConsortiaMember(Guild::record().guildId, page); });
    m_applicantPager.attach(frame, m_page->Find<D_Canvas>("CanvsReview.PageCanvs"), RequestConsortiaAuthUser);
    // Both menus use the same shade, which is one more reason to hide both before either opens.
    m_officersMenu.attach(frame, OfficersMenu, "MenuShade");
    m_usualMenu.attach(frame, UsualMenu, "MenuShade");

    onTap(m_page->Find("MangerBtnCanvs"), frame, [this] { manage(true); });
    onTap(m_page->Find("BackBtnCanvs"), frame, [this] { manage(false); });
    onTap(m_page->Find("AuditBtnCanvs"), frame, [this] { m_frame->ChangeTab(GuildTabReview); });
    onTap(m_page->Find("AuditBackBtnCanvs"), frame, [this] { m_frame->ChangeTab(GuildTabMembers); });
    // `chosen` is copied out of the entry as a pointer to a method. The menus are hidden first, so
    // an action may open a dialog with no menu left over; `m_chosen` survives the hiding.
    for (const MenuEntry& entry : menuEntries())
        onTap(frame->get<D_Canvas>(entry.menu)->Find(entry.button), frame, [this, chosen = entry.chosen] {
            hideMenus();
            (this->*chosen)();
        });
}

// `attach` and `setText` both walk through this table, so a new button needs only an entry here
// and a method. The array is static, since the returned span only points to it.
std::span<const GuildMembers::MenuEntry> GuildMembers::menuEntries() {
    static constexpr MenuEntry entries[] = {
        {OfficersMenu, "CanvasRemove", TextSendAway, &GuildMembers::sendAway},
        {OfficersMenu, "CanvasGiven", TextHandOver, &GuildMembers::handOver},
        {OfficersMenu, "CanvasRemoval", TextNoVice, &GuildMembers::dismissVice},
        {OfficersMenu, "CanvasAccredit", Texts::ViceLeader, &GuildMembers::makeVice},
        {UsualMenu, "CanvasVisit", Texts::Visit, &GuildMembers::visit},
        {UsualMenu, "CanvasAddFriend", Texts::Befriend, &GuildMembers::befriend},
        {UsualMenu, "CanvasPrivateChat", Texts::Talk, &GuildMembers::talk}};
    return entries;
}

void GuildMembers::setText() {
    const std::pair<const char*, uint32_t> buttons[] = {{"MangerBtnCanvs", TextManage},
                                                        {"AuditBtnCanvs", TextApplicants},
                                                        {"BackBtnCanvs", Texts::Back},
                                                        {"AuditBackBtnCanvs", Texts::Back}};
    for (auto [button, text] : buttons) m_page->SetText(std::string(button) + ".Label", text);
    m_page->SetText("CanvsReview.EmptyLabel.Label", TextNobodyWaits);
    m_page->SetText("CanvsMemberList.RoomLabel.Label", TextRoomForMore);
    for (const MenuEntry& entry : menuEntries())
        m_frame->get<D_Canvas>(entry.menu)->SetText(std::string(entry.button) + ".Label", entry.text);
}

// --- The lists

void GuildMembers::reset() {
    // Leaves the page as it is for a player whose guild isn't loaded. Empty lists are what makes
    // `load` send its requests again, and forgetting the pages keeps those of an earlier guild
    // from being used.
    m_manages = false;
    m_members->RemoveAll();
    m_vices.clear();
    m_applicants->RemoveAll();
    m_pager.forget();
    m_applicantPager.forget();
    m_page->Show("AuditBtnCanvs.NumCanvas", false);
    hideMenus();
}

// Requests only what is missing. A list that is empty because nobody is in it looks the same as
// one not loaded, so it is requested again each time.
void GuildMembers::load() {
    if (!Guild::isMember()) return;
    if (!m_members->Count()) m_pager.ask(0);
    if (!m_applicants->Count()) reloadApplicants();
}

void GuildMembers::open(bool applicants) {
    m_frame->showPage(GuildPage::Members);
    m_page->Show("CanvsMemberList", !applicants);
    m_page->Show("CanvsReview", applicants);
    // This has to come before `showButtons`, which chooses between the two buttons for managing by
    // this flag.
    if (applicants) m_manages = false;
    // `showButtons` goes by the frame's tab, not by `applicants`, so the frame must have changed
    // its tab before it calls `open`.
    showButtons();
    m_page->Show("CanvsMemberList.LabelLoading", !m_members->Count());
    // Whether there is room for more is known only from the answer, so the hint waits for it.
    if (!m_members->Count()) m_page->Show("CanvsMemberList.RoomLabel", false);
    // There may be new applications meanwhile, which the button beside the list counts.
    if (!applicants && m_applicants->Count()) reloadApplicants();
    load();
}

void GuildMembers::showCount() {
    showMemberCount(m_page->Find<D_Canvas>("InfoCanvs"), Guild::record().members, Guild::record().maxMembers);
}

void GuildMembers::reload() {
    showCount();
    showButtons();
    // Asks for the page that the player is looking at, so a change in the guild doesn't throw him
    // back to the first one.
    if (Guild::isMember()) m_pager.ask(m_pager.page());
}

void GuildMembers::reloadApplicants() {
    // Applicants are always loaded from their first page, and only for a player who may review
    // them.
    if (Guild::isReviewer()) m_applicantPager.ask(0);
}

void GuildMembers::showButtons() {
    const bool applicants = m_frame->tab() == GuildTabReview;
    // Whoever loses the right to manage also leaves that mode, so it doesn't come back on its own
    // if he regains the right.
    if (!Guild::isManager()) m_manages = false;
    m_page->Show("MangerBtnCanvs", Guild::isManager() && !applicants && !m_manages);
    m_page->Show("BackBtnCanvs", Guild::isManager() && !applicants && m_manages);
    m_page->Show("AuditBtnCanvs", Guild::isReviewer() && !applicants);
    m_page->Show("AuditBackBtnCanvs", applicants);
}

void GuildMembers::AppendItems_Member(const MSG_RESP_CONSORTIAMEMBER& m) {
    // Several screens request lists of members, so an answer can be about another guild; it must
    // not replace this list.
    if (!Guild::isMember() || m.guildId != Guild::record().guildId) return;
    m_pager.answered(m.page, Pager::pagesFor(m.total));
    m_page->Show("CanvsMemberList.LabelLoading", false);
    showCount();
    constexpr int few = 3;  // with so few members, the list has space for a hint to invite others
    // A manager sees the hint with 3 members of 25, but not with 4, nor with 3 of 3, where the
    // guild is full.
    m_page->Show("CanvsMemberList.RoomLabel",
                 Guild::isManager() && m.total <= few && m.total < Guild::record().maxMembers);
    // The old rows stay until the answer is here. Each answer is one whole page and replaces the
    // page before it.
    m_members->RemoveAll();
    for (const MSG_RESP_CONSORTIAMEMBER_TEMP& member : arrived(m, m.members, m.count)) addMember(member);
}

void GuildMembers::addMember(const MSG_RESP_CONSORTIAMEMBER_TEMP& member) {
    auto* row = m_members->Append()->Find<D_Canvas>("ItemCanvs");
    showMember(row, member);
    // A list holds only one page, so `m_vices` is corrected member by member instead of being
    // rebuilt: a vice leader on another page stays in it, and one who has lost the office drops
    // out when his row comes.
    if (member.job == JobVice)
        m_vices.insert(member.userId);
    else
        m_vices.erase(member.userId);
    const bool away = member.online == member.Offline;
    row->SetText("LogoutLabel",
                 away ? formatText(GetTextInfo(TextAway), std::max<int>(member.daysAway, 1)) : "");
    const bool isMe = member.userId == GetMainPlayer()->GetUserId();
    // Only the player's own row has a button: the leader can dismiss the guild, anyone else can
    // leave it.
    row->Show("OutCanvs", isMe && !Guild::isLeader());
    row->Show("DismissCanvs", isMe && Guild::isLeader());
    if (isMe) showOwnButton(row);
    // The name and ids are copied, because the tap comes long after the message is gone.
    const Person person{.userId = member.userId, .name = text(member.name), .job = member.job};
    onTap(
        row, m_frame, [=, this] { openMenu(person, row); }, Silent);
}

// Both buttons get text and action here; `addMember` has already decided which of them can be
// seen.
void GuildMembers::showOwnButton(D_Canvas* row) const {
    row->SetText("OutCanvs.Label", TextLeave);
    row->SetText("DismissCanvs.Label", TextDismiss);
    const auto ask = [this](E_ExitFrameType question) {
        ExitFrame::Instance()->Show(question, {GetMainPlayer()->GetUserId()}, m_frame);
    };
    onTap(row->Find("OutCanvs"), m_frame, [=] { ask(AskLeaveGuild); });
    // The count is read when the button is tapped. With 2 members the player is told that he isn't
    // alone; only with nobody else left does the question appear.
    onTap(row->Find("DismissCanvs"), m_frame,
          [=] { Guild::record().members > 1 ? say(TextNotAlone) : ask(AskDismissGuild); });
}

void GuildMembers::Server_RespConsortiaAuthUser(const MSG_RESP_CONSORTIAAUTHUSER& m) {
    m_applicantPager.answered(m.page, Pager::pagesFor(m.total));
    m_applicants->RemoveAll();
    // If the player has lost his office meanwhile, he no longer sees applications.
    const int waiting = Guild::isReviewer() ? m.total : 0;
    m_page->Show("AuditBtnCanvs.NumCanvas", waiting > 0);
    m_page->Show("CanvsReview.EmptyLabel", !waiting);
    m_page->SetText("AuditBtnCanvs.NumCanvas.NumLabel", std::to_string(waiting));
    // The list has been emptied above, so with nobody waiting it stays that way and the label for
    // an empty list is seen.
    if (!waiting) return;
    for (const GuildApplicant& applicant : arrived(m, m.applicants, m.count)) {
        auto* row = m_applicants->Append()->Find<D_Canvas>("ItemCanvs");
        row->SetText("NameLabel", text(applicant.name));
        row->SetText("BattlePowerCanvas.LabelNum", std::to_string(applicant.battlePower));
        row->SetText("AgreeCanvs.Label", TextAccept);
        row->SetText("RefuseCanvs.Label", TextRefuse);
        for (bool accept : {true, false})
            onTap(row->Find(accept ? "AgreeCanvs" : "RefuseCanvs"), m_frame, [=, id = applicant.userId] {
                // The row may be older than the player's loss of his office, so the right is asked
                // for again at the tap.
                if (Guild::isReviewer()) RequestDealConsortiaAuthUser(id, accept);
            });
        // `applies` keeps applicants out of the officers' menu, whatever the player's rights.
        const Person person{.userId = applicant.userId, .name = text(applicant.name), .applies = true};
        onTap(
            row, m_frame, [=, this] { openMenu(person, row); }, Silent);
    }
}

// --- The menus of members and applicants

void GuildMembers::manage(bool on) {
    m_manages = on;
    showButtons();
    say(on ? TextTapToDecide : TextDoneDeciding);
}

// Nobody decides about the leader or an applicant. Beyond that the leader may decide about
// everyone, and another manager about all but vice leaders: if he taps one of those, he gets the
// usual menu.
bool GuildMembers::mayDecide() const {
    if (!m_manages || m_chosen.applies || m_chosen.userId == Guild::record().leaderId) return false;
    return Guild::isLeader() || (Guild::isManager() && m_chosen.job != JobVice);
}

void GuildMembers::hideMenus() {
    m_officersMenu.hide();
    m_usualMenu.hide();
}

void GuildMembers::openMenu(const Person& person, D_Canvas* row) {
    hideMenus();
    // The player's own row opens no menu, but a tap on it still closes one that is open.
    if (person.userId == GetMainPlayer()->GetUserId()) return;
    // `mayDecide` reads `m_chosen`, so the person has to be stored before the menu is picked.
    m_chosen = person;
    InnerPop& menu = mayDecide() ? m_officersMenu : m_usualMenu;
    menu.canvas()->SetText("NameLabel", person.name);
    if (&menu == &m_officersMenu) {
        // The menu is used again for each person, so every button is set anew. The leader sees one
        // of these two, depending on the person's office; another manager sees neither, and his
        // button for handing over is disabled.
        menu.canvas()->Show("CanvasRemoval", Guild::isLeader() && person.job == JobVice);
        menu.canvas()->Show("CanvasAccredit", Guild::isLeader() && person.job != JobVice);
        menu.canvas()->Enable("CanvasGiven", Guild::isLeader());
    }
    menu.showBelow(row);
}

// The guild's flag is shown over the visited town, too, unless its owner has only applied.
void GuildMembers::visit() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    GetMainPlayer()->VisitPlayer(m_chosen.userId, EntranceGuild);
    // The name and banner come from the player's own guild, which is right for a member but not
    // for an applicant.
    if (!m_chosen.applies) ChoosePlayer::Instance()->SetGuildFlag(text(guild.name), guild.banner);
    Interlude::whenCovered([frame = m_frame] { frame->Close(false); });
}

void GuildMembers::befriend() { playerFriends->Addfriend(Befriend, m_chosen.userId); }
void GuildMembers::talk() { InvitationNotifysFrame::Instance()->PrivateChat(m_chosen.userId, m_chosen.name); }

void GuildMembers::sendAway() {
    // Nobody can be sent away during a vote. This comes before the test of rights, so the player
    // learns the reason.
    if (Guild::record().voting) return say(TextWhileVoting);
    if (mayDecide())
        ExitFrame::Instance()->Show(AskSendAwayMember, {m_chosen.userId}, m_frame, m_chosen.name);
}

void GuildMembers::handOver() {
    // The officers' menu also opens for managers who don't lead the guild, so the leader is
    // checked here too.
    if (Guild::isLeader())
        ExitFrame::Instance()->Show(AskHandOverGuild, {m_chosen.userId}, m_frame, m_chosen.name);
}

void GuildMembers::dismissVice() {
    // `JobNone` makes the vice leader a plain member again. Unlike sending away or handing over,
    // this and `makeVice` send their request at once, without a question.
    if (Guild::isLeader()) RequestConsortiaSetJob(m_chosen.userId, JobNone);
}

void GuildMembers::makeVice() {
    if (Guild::isLeader()) RequestConsortiaSetJob(m_chosen.userId, JobVice);
}
