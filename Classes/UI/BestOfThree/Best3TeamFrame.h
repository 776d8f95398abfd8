// The player's three line-ups for best of three, on a carousel: he can edit the front one. Before a match, he
// chooses here the order in which they fight.
#pragma once

#include "Classes/Logic/HeroTeams/CHeroTeamMgr.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Battle/GuardianPanel.h"
#include "Classes/UI/HeroTeams/LineupGrid.h"
#include "Classes/UI/Heroes/HeroPicker.h"
#include "Classes/Widgets/RoundMoveCanvas.h"

class Best3TeamFrame : public FormBase, public Refreshable, public RoundMoveCanvasDelegate {
public:
    enum E_Best3TeamFrameTab { Lineups = 0, Order = 1 };

    Best3TeamFrame() : FormBase("Best3Team.xml") {}
    static Best3TeamFrame* Instance() { return single<Best3TeamFrame>(); }

    // When the player closes the window, `caller` opens again, unless it is null. `opponent` is only needed
    // for `Order`.
    void Show(E_Best3TeamFrameTab tab, FormBase* caller, int64_t opponent);
    void Show() override { Show(Lineups, nullptr, 0); }
    // Keeps the heroes whom the player has placed, unless the line-ups have changed elsewhere. If the server
    // has refused a match, the order can be chosen again.
    void Refresh() override;
    void Update();  // lets the player choose the order again if his challenge isn't answered
    void Close(bool animated = false) override;

    // --- Called by buttons, and by the question that opens if the player leaves unsaved changes
    void SaveFormation();
    void BackFrame();

    size_t front() const;  // the index of the front card
    D_Canvas* card(size_t lineup) const { return m_cards[lineup]; }
    bool isTurning() const { return m_ring->ring()->isBusy(); }

    void roundViewStartRotate() override;
    void roundViewRotating() override {}
    void roundViewEndRotate() override;

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _closeClickEvt(D_Control* control) override;

private:
    void _formatTeamLineUp();
    void _changeTab();
    void showFront();
    void _refreshListBoxHero();
    void edited();
    bool isFull() const;      // whether the front line-up is full
    bool IsHeroNull() const;  // whether a line-up is empty; if so, a message says it
    void _commitLineup();     // saves the line-ups, unless one is empty or a hero can't take part

    // --- The order
    static constexpr int NoRound = -1;
    void layOutOrder();
    void resetOrder();
    void tapOrder(size_t card);
    void _doSetOrder(size_t card);  // gives the card the next round
    void animateOrder(size_t card, float delay, std::function<void()> then = {});
    void startMatch();
    void attack();

    E_Best3TeamFrameTab m_tab = Lineups;
    int64_t m_opponent = 0;
    HeroLineups m_teams{}, m_saved{};
    std::array<LineupGrid, 3> m_grids;
    std::array<D_Canvas*, 3> m_cards{};
    engine::Ptr<RoundMoveCanvas> m_ring;
    HeroList m_heroes;
    GuardianPanel m_guardian;
    uint32_t m_chosen = 0;          // the hero who is about to be placed
    std::array<int, 3> m_order{};   // the round of each card
    int m_given = 0;                // how many cards have a round
    bool m_matchRequested = false;  // a match was requested, and the answer hasn't arrived yet
    Effects m_light, m_numbers;
};
