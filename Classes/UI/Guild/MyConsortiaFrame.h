// The window of the player's guild. Players without one find or found a guild here; members see it and its
// members, and officers manage it. Most pages have a class of their own.
#pragma once

#include <vector>

#include "Classes/UI/Base/Countdown.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Guild/GuildEditor.h"
#include "Classes/UI/Guild/GuildFinder.h"
#include "Classes/UI/Guild/GuildLook.h"
#include "Classes/UI/Guild/GuildMembers.h"
#include "Classes/UI/Guild/GuildPosts.h"
#include "Classes/UI/Guild/GuildVote.h"

// What the window is used for. Some tabs have a button in the bar, which shows them in this order.
enum E_MyConsortiaFrameTab {
    GuildTabNone = 0,
    GuildTabList = 1,    // guilds to join
    GuildTabCreate = 2,  // founds a guild
    GuildTabSearch = 3,
    GuildTabMyself = 4,  // the player's own guild
    GuildTabMembers = 5,
    GuildTabEdit = 6,    // changes the own guild's notice, banner and so on
    GuildTabReview = 7,  // applicants
    GuildTabPosts = 8,   // the board with calls for members
    GuildTabCount
};

// The parts of the layout, of which one is shown at a time. Several tabs may use the same.
enum class GuildPage { List, Editor, Search, Myself, Members, Banners, Vote, Posts, Count };

// What has changed in the guild.
enum GuildRefresh {
    GuildChanged = -1,   // anything but its lists
    GuildIsAnother = 1,  // the player may have joined or left a guild
    GuildMembersChanged = 2,
    GuildSettingsChanged = 3,
    GuildPresentGiven = 5,
    GuildApplicantsChanged = 6,
};

class MyConsortiaFrame : public FormBase {
public:
    MyConsortiaFrame() : FormBase("MyConsortia.xml") {}
    static MyConsortiaFrame* Instance() { return single<MyConsortiaFrame>(); }

    void Show() override;
    void ShowFrame() override;
    void Close(bool animated = false) override;

    // Updates what has changed. If the window is covered meanwhile, it requests the members again when it is
    // shown, and updates the guild's own page.
    void Reflash(GuildRefresh what);
    void UpdateCheckIn();       // shows the button for the check-in until the player has used it today
    void showApplicantCount();  // the number of applications, at the members' tab
    void openVote();
    void ChangeTab(E_MyConsortiaFrameTab tab);
    E_MyConsortiaFrameTab tab() const { return m_tab; }

    // --- For the pages
    void showPage(GuildPage shown);
    // Shows the arrow back, or the magnifying glass that is at the same position.
    void showBack(bool back);
    void openOwnGuild() { ChangeTab(GuildTabMyself); }

    GuildFinder finder;
    GuildEditor editor;
    GuildMembers members;
    GuildVote vote;
    GuildPosts posts;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    bool hasGuild() const { return m_guild != NoGuild; }
    void showTabBar();
    void showWait();  // shows how long the player has to wait before he can join a guild
    void showOwnGuild();
    void _backBtnClick();

    TabStrip m_tabs;
    std::vector<E_MyConsortiaFrameTab> m_bar;  // the tabs that are shown
    E_MyConsortiaFrameTab m_tab = GuildTabNone;
    int32_t m_guild = 0;    // the player's guild when the window was filled, or `NoGuild`
    bool m_missed = false;  // something has changed while another window covered this one
    GuildCard m_card;
    Countdown m_wait;
};
