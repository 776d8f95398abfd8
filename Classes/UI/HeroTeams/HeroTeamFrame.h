// The editor of line-ups: nine cells, and the player's heroes below. Each mode has three line-ups, of which
// one is in use. It can also show a friend's line-up, without changes.
#pragma once

#include <array>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/HeroTeams/LineupGrid.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class HeroTeamFrame : public FormBase {
public:
    HeroTeamFrame() : FormBase("HeroTeamFrame.xml") {}
    static HeroTeamFrame* Instance() { return single<HeroTeamFrame>(); }

    // --- Opening the window. `caller` is shown again afterwards.
    void Show(uint32_t hero, BaseFrame* caller);  // opens the first line-up with this hero, if any
    void ShowTeamDungeonTeam(BaseFrame* caller) { open(TeamDungeonTab, caller); }
    void ShowFriendTeam(int64_t user, BaseFrame* caller);
    void ShowUnchartedTeam() { open(UnchartedTab, nullptr); }
    void ShowFor(const ScreenTarget& target) override;

    const HeroLineup& GetHeroTeamInfo() const { return m_teams[m_edited]; }

    // --- Called by the question about unsaved changes
    void SaveFormation();
    void BackFrame();
    // The server has accepted a line-up, or refused it.
    void RespMsgSetHeroLineup();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_HeroTeamFrameTab { HomeTab = 0, TeamDungeonTab = 1, FriendTab = 2, UnchartedTab = 3 };
    enum Leaving { Back, Previous, Next };  // where the player goes after the question about unsaved changes

    using FormBase::Show;
    void open(E_HeroTeamFrameTab mode, BaseFrame* caller);
    EType_Team kind() const;
    size_t limit() const;

    void ChangeTab();
    void loadTeams();
    void _updateHomeTeamSetUI();
    void RefreshListBoxHero();
    void RefreshHeroTeam();
    void showPower();
    void showHint();
    void showFriend();
    void showProtector(const std::vector<const Hero*>& heroes, bool active);
    std::vector<const Hero*> placed() const;  // heroes in the line-up that is edited

    void _btnHeroSelectClick(uint32_t hero);
    void edited();
    void makeActive();

    bool hasUnsaved();
    void leave(Leaving way);  // asks first if there are unsaved changes
    void go(Leaving way);
    void turnTo(size_t team);
    void CommitUpdateHeroTeam(bool toast);
    void markChanged(bool changed);

    E_HeroTeamFrameTab m_mode = HomeTab;
    int64_t m_friend = 0;
    uint32_t m_wanted = 0;  // the hero whose line-up opens first
    HeroLineups m_teams{};
    // Which line-ups `CommitUpdateHeroTeam` should send if they are in use.
    std::array<bool, std::tuple_size_v<HeroLineups>> m_unsent{};
    size_t m_active = 0, m_edited = 0;  // indices in `m_teams`: the one in use, and the one that is shown
    uint32_t m_chosenHero = 0;          // the hero who is about to be placed
    Leaving m_leaving = Back;

    LineupGrid m_grid;
    HeroList m_heroes;
    Effects m_light;
};
