#include "Classes/UI/Guild/ConsortiaViewFrame.h"

#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Entrances.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

enum : uint32_t { TextMembers = 36102 };

}  // namespace

void ConsortiaViewFrame::Show(const MSG_RESP_RANKCONSORTIA_TEMP& guild, const GuildSeason& season,
                              FormBase* caller) {
    m_guild = guild;
    m_season = season;
    m_caller = caller;
    m_noticeRequested = false;
    FormBase::Show();
}

void ConsortiaViewFrame::Close(bool /*animated*/) {
    m_card.stop();
    FormBase::Close(false);
}

void ConsortiaViewFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"}, {"CanvsMain", "CanvsMember"});
    m_tabs.onChoose([this](int tab) { choose(tab); });
    m_card.attach(this, "CanvsMain");
    find(m_members, "CanvsMember.MemberListBox");
    m_pager.attach(this, get<D_Canvas>("CanvsMember.PageCanvs"), [this](int page) {
        RequestConsortiaMember(m_guild.guildId, page, MSG_REQUEST_CONSORTIAMEMBER::OtherGuild);
    });
    onClick("CanvsMain.InfoCanvs.JionCanvs", [this] { join(); });
    onClick("BackImg", [this] { closeToCaller(); });
}

void ConsortiaViewFrame::membershipChanged() {
    if (IsShow() && Guild::record().guildId == m_guild.guildId) closeToCaller();
}

void ConsortiaViewFrame::_setText() {
    FormBase::_setText();
    m_card.setText();
    m_tabs.setText(About, Texts::Clubs);
    m_tabs.setText(Members, TextMembers);
}

void ConsortiaViewFrame::_initData() {
    FormBase::_initData();
    m_card.setNotice("");
    m_members->RemoveAll();
    m_pager.forget();
    // The number of pages is known before the first request, from the guild's record.
    m_pager.answered(0, Pager::pagesFor(m_guild.members));
    show("BackImg", m_caller);
    choose(About);
}

void ConsortiaViewFrame::choose(int tab) {
    m_tabs.select(tab);
    tab == Members ? openMembers() : showAbout();
}

void ConsortiaViewFrame::showAbout() {
    m_card.show(m_guild, m_season);
    refreshJoinButton();
    if (!std::exchange(m_noticeRequested, true)) RequestConsortiaProclaim(m_guild.guildId);
}

void ConsortiaViewFrame::openMembers() {
    showMemberCount(get<D_Canvas>("CanvsMember.InfoCanvs"), m_guild.members, m_guild.maxMembers);
    const bool isEmpty = !m_members->Count();
    show("CanvsMember.LabelLoading", isEmpty);
    if (isEmpty) m_pager.ask(0);
}

void ConsortiaViewFrame::refreshJoinButton() {
    if (!IsShow()) return;
    showJoinButton(get<D_Canvas>("CanvsMain.InfoCanvs.JionCanvs"), GuildToJoin::of(m_guild));
    showNeededPower(get<D_Canvas>("CanvsMain.InfoCanvs"), m_guild.neededPower);
}

void ConsortiaViewFrame::RespConsortiaProclaim(const MSG_RESP_CONSORTIAPROCLAIM& m) {
    if (layout() && m.guildId == m_guild.guildId) m_card.setNotice(text(m.notice));
}

void ConsortiaViewFrame::RespConsortiaMember(const MSG_RESP_CONSORTIAMEMBER& m) {
    if (!layout() || m.guildId != m_guild.guildId) return;
    m_pager.answered(m.page, Pager::pagesFor(m_guild.members));
    show("CanvsMember.LabelLoading", false);
    m_members->RemoveAll();
    for (const MSG_RESP_CONSORTIAMEMBER_TEMP& member : arrived(m, m.members, m.count)) {
        auto* row = m_members->Append()->Find<D_Canvas>("ItemCanvs");
        showMember(row, member);
        row->SetText("ViewCanvs.Label", Texts::Visit);
        row->Show("ViewCanvs", member.userId != GetMainPlayer()->GetUserId());
        onTap(row->Find("ViewCanvs"), this,
              [id = member.userId] { GetMainPlayer()->VisitPlayer(id, EntranceNone); });
    }
}

// This card is also opened from other screens, such as the ranking, by players without a Club House. Players
// without a name are first asked for one (`Guild::join`).
void ConsortiaViewFrame::join() {
    const Player* player = GetMainPlayer();
    if (Guild::record().guildId == NoGuild && !player->GetName().empty() &&
        player->GetConsoritiaBuildingLevel() < 1)
        return say(whyNoHouse(Houses::ClubHouse));
    Guild::join(GuildToJoin::of(m_guild));
}
