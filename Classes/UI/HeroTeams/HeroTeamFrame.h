// The editor of line-ups: nine cells, and the player's heroes below. Each mode has three line-ups, of which
// one is in use. It can also show a friend's line-up, without changes.
#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/HeroTeams/LineupGrid.h"
#include "Classes/UI/Heroes/HeroPicker.h"

class HeroTeamFrame : public FormBase {
public:
    HeroTeamFrame() : FormBase("HeroTeamFrame.xml") {}
    static HeroTeamFrame* Instance() { return single<HeroTeamFrame>(); }

    // --- Opening the window. `caller`, which may be null, is shown again afterwards.
    // Edits the line-ups for the sand table. Shows the first one that has this hero, or the one in use if
    // none has him or `hero` is 0.
    void Show(uint32_t hero, BaseFrame* caller);
    void ShowTeamDungeonTeam(BaseFrame* caller) { open(TeamDungeonTab, caller); }
    void ShowFriendTeam(int64_t user, BaseFrame* caller);
    void ShowUnchartedTeam() { open(UnchartedTab, nullptr); }
    void ShowFor(const ScreenTarget& target) override;  // `target.tab` is an `E_HeroTeamFrameTab`

    const HeroLineup& GetHeroTeamInfo() const { return m_teams[m_shown]; }  // the line-up that is shown

    // --- Called by the question about unsaved changes
    void SaveFormation();
    void BackFrame();  // leaves as `m_leaving` says, without saving

    void RespMsgSetHeroLineup();  // called when the server has accepted a line-up, or refused it

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_HeroTeamFrameTab { HomeTab = 0, TeamDungeonTab = 1, FriendTab = 2, UnchartedTab = 3 };
    enum Leaving { Back, Previous, Next };  // closes the window, or shows another line-up

    using FormBase::Show;  // private, since callers choose what is edited
    void open(E_HeroTeamFrameTab tab, BaseFrame* caller);

    // What differs between the line-ups for the sand table, team dungeons and the uncharted lands.
    struct Mode {
        E_HeroTeamFrameTab tab;
        EType_Team kind;
        // `activate` puts a line-up into use, and tells the player. `save` is called when the line-up in use
        // has changed. `team`: its number, from 1.
        void (*activate)(int team, const HeroLineup& lineup);
        void (*save)(int team, const HeroLineup& lineup);
        // How many heroes a line-up can have. Null: `MostHeroes`, and the window doesn't show the number.
        size_t (*mostHeroes)();
    };
    const Mode& mode() const;
    size_t mostHeroes() const;

    void ChangeTab();  // shows `m_tab`, with the saved line-ups
    void loadTeams();
    void _updateHomeTeamSetUI();  // shows the line-up's number, and whether it is in use
    void RefreshListBoxHero();    // greys heroes who can't be placed, and marks the chosen one
    void RefreshHeroTeam();       // shows the line-up in the cells
    void showPower();
    void showHint();
    void showFriend();
    // Shows the guardian of these heroes. `isActive`: false if guardians don't help yet.
    void showProtector(const std::vector<const Hero*>& heroes, bool isActive);
    std::vector<const Hero*> placed() const;  // heroes in the line-up that is shown

    void _btnHeroSelectClick(uint32_t hero);
    void lineupEdited();
    void makeActive();

    void leave(Leaving way);  // asks first if there are unsaved changes
    void go(Leaving way);
    void showTeam(size_t team);
    void storeTeams();            // stores the line-ups on this device
    void CommitUpdateHeroTeam();  // calls `save` if the line-up in use was edited
    void enableSaving(bool on);

    E_HeroTeamFrameTab m_tab = HomeTab;
    int64_t m_friend = 0;   // id of the player whose line-up `FriendTab` shows
    uint32_t m_wanted = 0;  // the hero whose line-up opens first
    HeroLineups m_teams{};
    // Which line-ups were edited, so that `CommitUpdateHeroTeam` sends them if they are in use.
    std::array<bool, std::tuple_size_v<HeroLineups>> m_unsent{};
    size_t m_active = 0, m_shown = 0;  // indices in `m_teams`: the one in use, and the one that is shown
    uint32_t m_chosenHero = 0;         // the hero whom the next tap on a cell places; 0: none
    Leaving m_leaving = Back;          // where the player goes after the question about unsaved changes

    LineupGrid m_grid;
    HeroList m_heroes;
    Effects m_light;
};
