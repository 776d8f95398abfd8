#include "Classes/UI/Guild/MyConsortiaFrame.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/GuildMessages.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Guild/InviteFrame.h"
#include "Classes/UI/Guild/MyConsortiaPresentFrame.h"

namespace {

enum : uint32_t {
    TextCheckIn = 1825,
    TextFound = 36002,
    TextMyGuild = 36015,
    TextMembers = 36102,
    TextVote = 36107,
    TextTooPoor = 36132,
    TextDomain = 115001,
    TextPosts = 115078,
    TextGuilds = 115083,
    TextChanged = 115084,
    TextWhenVote = 992546
};

// The canvas of a page in the layout.
const char* canvasOf(GuildPage page) {
    switch (page) {
        case GuildPage::List: return "CanvsRank";
        case GuildPage::Editor: return "CanvsCreate";
        case GuildPage::Search: return "CanvsSearch";
        case GuildPage::Myself: return "CanvsMyself";
        case GuildPage::Members: return "CanvsPresent";
        case GuildPage::Banners: return "CanvsBanner";
        case GuildPage::Vote: return "CanvasVote";
        case GuildPage::Posts: return "CanvsRecruit";
        case GuildPage::Count: break;
    }
    return "";
}

// The button of a tab in the bar. The layout has room for four at a time.
struct TabButton {
    bool isShown = false;
    uint32_t text = 0;
};
TabButton buttonOf(E_MyConsortiaFrameTab tab, bool isMember) {
    switch (tab) {
        case GuildTabList: return {!isMember, TextGuilds};
        case GuildTabCreate: return {!isMember, TextFound};
        case GuildTabMyself: return {isMember, TextMyGuild};
        case GuildTabMembers: return {isMember, TextMembers};
        case GuildTabEdit: return {isMember && Guild::isManager(), Texts::Settings};
        case GuildTabPosts: return {true, TextPosts};
        case GuildTabSearch:  // opened by the magnifying glass
        case GuildTabReview:  // opened by a button beside the members, or by a notice
        case GuildTabNone:
        case GuildTabCount: break;
    }
    return {};
}

std::vector<E_MyConsortiaFrameTab> tabsInBar(bool isMember) {
    std::vector<E_MyConsortiaFrameTab> tabs;
    for (int tab = GuildTabNone; tab < GuildTabCount; ++tab)
        if (buttonOf(E_MyConsortiaFrameTab(tab), isMember).isShown)
            tabs.push_back(E_MyConsortiaFrameTab(tab));
    return tabs;
}

}  // namespace

void MyConsortiaFrame::Show() {
    FormBase::Show();
    StepManager::Instance()->CheckGuideByFormShow(Guide::MyConsortia);
    if (Guild::isMember()) RequestConsortiaMySelf();
}

// While another window was in front, the player may have left his guild or joined another.
void MyConsortiaFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (IsShow() && m_guild != Guild::record().guildId) _initData();
    if (std::exchange(m_missed, false)) Reflash(GuildMembersChanged);
    UpdateCheckIn();
}

void MyConsortiaFrame::Close(bool animated) {
    if (layout()) {
        posts.hideTip();
        m_card.stop();
        editor.stop();
    }
    FormBase::Close(animated);
}

void MyConsortiaFrame::_initUI() {
    FormBase::_initUI();
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2", "CanvasTab_3", "CanvasTab_4"});
    m_tabs.onChoose([this](int tab) { ChangeTab(m_bar[size_t(tab)]); });
    onClick("BackImg", [this] { _backBtnClick(); });
    onClick("SearchImg", [this] { ChangeTab(GuildTabSearch); });
    m_wait.attach(get<D_Label>("CoolingTimeCanvas.CoolingTimeLabel"),
                  [](int64_t seconds) { return FormateTimeTrim(seconds); });

    m_card.attach(this, "CanvsMyself");
    onClick("CanvsMyself.InfoCanvs.EditCanvs", [this] { MyConsortiaPresentFrame::Instance()->Show(this); });
    onClick("CanvsMyself.InfoCanvs.CheckInCanvs", [] { RequestConsortiaCheckIn(); });
    onClick("CanvsMyself.InfoCanvs.InvitationCanvs", [this] {
        if (Guild::record().wealth < guildTables().guildCosts().InviteMoney) return say(TextTooPoor);
        InviteFrame::Instance()->Show(this);
    });
    onClick("CanvsMyself.InfoCanvs.VoteCanvs",
            [this] { Guild::record().voting ? openVote() : say(TextWhenVote); });
    onClick("CanvsMyself.GotoDomainCanvs", [this] {
        Close(true);
        Shortcuts::go(From::House, BtnGuildDomain);
    });
    finder.attach(this);
    editor.attach(this);
    members.attach(this);
    vote.attach(this);
    posts.attach(this);
}

void MyConsortiaFrame::_setText() {
    FormBase::_setText();
    m_card.setText();
    const std::pair<const char*, uint32_t> texts[] = {{"InfoCanvs.EditCanvs", Texts::Give},
                                                      {"InfoCanvs.InvitationCanvs", Texts::Invite},
                                                      {"InfoCanvs.CheckInCanvs", TextCheckIn},
                                                      {"InfoCanvs.VoteCanvs", TextVote},
                                                      {"GotoDomainCanvs", TextDomain}};
    for (auto [button, text] : texts) setText(std::string("CanvsMyself.") + button + ".Label", text);
    finder.setText();
    editor.setText();
    members.setText();
    vote.setText();
    posts.setText();
}

void MyConsortiaFrame::_initData() {
    FormBase::_initData();
    m_guild = Guild::record().guildId;
    m_missed = false;
    m_tab = GuildTabNone;
    finder.reset();
    members.reset();
    vote.reset();
    posts.reset();
    showTabBar();
    showWait();
    if (hasGuild()) {
        show("CanvsMyself.GotoDomainCanvs", GameLogic::Instance()->GetState() != StateGuildDomain);
        ChangeTab(GuildTabMyself);
    } else {
        finder.refresh();
        ChangeTab(GuildTabList);
    }
}

void MyConsortiaFrame::showTabBar() {
    m_bar = tabsInBar(hasGuild());
    for (int i = 0; i < m_tabs.count(); ++i) {
        const bool isUsed = size_t(i) < m_bar.size();
        m_tabs.show(i, isUsed);
        if (isUsed) m_tabs.setText(i, buttonOf(m_bar[size_t(i)], hasGuild()).text);
    }
    showApplicantCount();
}

void MyConsortiaFrame::showApplicantCount() {
    if (!IsShow()) return;
    const std::string badge = "CanvasTab_2.NumCanvas";  // the second button is the members' in a guild
    const int applicants = hasGuild() ? playerGuild->applicantCount() : 0;
    show(badge, applicants > 0);
    setText(badge + ".NumLabel", std::to_string(applicants));
}

void MyConsortiaFrame::openVote() {
    showBack(true);
    showPage(GuildPage::Vote);
    vote.open();
}

void MyConsortiaFrame::showWait() {
    const int64_t wait = hasGuild() ? 0 : playerGuild->joinWait();
    show("CoolingTimeCanvas", wait > 0);
    m_wait.stop();
    if (wait > 0) m_wait.start(wait, [this] { show("CoolingTimeCanvas", false); });
}

void MyConsortiaFrame::showPage(GuildPage shown) {
    for (int page = 0; page < int(GuildPage::Count); ++page)
        show(canvasOf(GuildPage(page)), GuildPage(page) == shown);
    members.hideMenus();
    posts.hideTip();
}

void MyConsortiaFrame::showBack(bool back) {
    show("BackImg", back);
    show("SearchImg", !back);
}

void MyConsortiaFrame::ChangeTab(E_MyConsortiaFrameTab tab) {
    if (tab == m_tab) return;
    if (tab == GuildTabCreate && !GetMainPlayer()->CheckName()) return;  // the player is asked for a name
    m_tab = tab;
    // The page of applicants has no button of its own, so the members' button is marked.
    const auto button = std::find(m_bar.begin(), m_bar.end(), tab == GuildTabReview ? GuildTabMembers : tab);
    m_tabs.select(button == m_bar.end() ? -1 : int(button - m_bar.begin()));
    showBack(false);
    switch (tab) {
        case GuildTabList: return showPage(GuildPage::List);
        case GuildTabSearch: return finder.openSearch();
        case GuildTabCreate: return editor.openToFound();
        case GuildTabEdit: return editor.openToEdit();
        case GuildTabMyself:
            showPage(GuildPage::Myself);
            showOwnGuild();
            return members.load();
        case GuildTabMembers: return members.openMembers();
        case GuildTabReview: return members.openApplicants();
        case GuildTabPosts: return posts.open();
        case GuildTabNone:
        case GuildTabCount: return;
    }
}

void MyConsortiaFrame::_backBtnClick() {
    showBack(false);
    // The list of banners was open: the page returns with everything that was typed.
    if (m_tab == GuildTabCreate || m_tab == GuildTabEdit) return showPage(GuildPage::Editor);
    const auto tab = std::exchange(m_tab, GuildTabNone);  // `ChangeTab` ignores the tab that is open
    ChangeTab(tab);
}

void MyConsortiaFrame::showOwnGuild() {
    const MSG_RESP_CONSORTIAMYSELF& guild = Guild::record();
    m_card.show(guild);
    show("CanvsMyself.InfoCanvs.InvitationCanvs", IsVelmoraVersion() && Guild::isManager());
    // If grey, a tap tells when there is a vote.
    get("CanvsMyself.InfoCanvs.VoteCanvs")->SetGray(!guild.voting);
    UpdateCheckIn();
}

void MyConsortiaFrame::UpdateCheckIn() {
    if (!IsShow()) return;
    show("CanvsMyself.InfoCanvs.CheckInCanvs", !playerGuild->checkedIn());
    show("CanvsMyself.InfoCanvs.EditCanvs", playerGuild->checkedIn());
    m_card.setWealth(Guild::record().wealth);
}

void MyConsortiaFrame::Reflash(GuildRefresh what) {
    MyConsortiaPresentFrame::Instance()->Refresh();
    m_missed = !IsShow();
    if (m_missed) return;
    switch (what) {
        case GuildIsAnother:
            showWait();
            // The record can also arrive when neither the guild nor the player's rights have changed.
            if (m_guild == Guild::record().guildId && m_bar == tabsInBar(hasGuild())) break;
            if (m_tab != GuildTabNone && m_tab != GuildTabMyself) say(TextChanged);
            _initData();
            StepManager::Instance()->CheckGuideByFormShow(Guide::MyConsortia);
            break;
        case GuildMembersChanged:
            members.reload();
            members.reloadApplicants();
            break;
        case GuildPresentGiven: members.reload(); break;
        case GuildApplicantsChanged: members.reloadApplicants(); break;
        case GuildSettingsChanged:
            // This also deletes what the player is typing.
            if (m_tab == GuildTabEdit) editor.openToEdit();
            break;
        case GuildChanged: break;
    }
    if (m_tab == GuildTabMyself) showOwnGuild();
    members.hideMenus();
}
