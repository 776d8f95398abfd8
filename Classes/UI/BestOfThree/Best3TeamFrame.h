// The player's three line-ups for best of three, on a carousel: he can edit the front one. Before a match, he
// chooses here the order in which they fight.
#pragma once

#include <array>
#include <functional>

#include "Classes/Logic/BestOfThree/BestOfThree.h"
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
    void Show(E_Best3TeamFrameTab tab, FormBase* caller, int64_t opponent = 0);
    void Show() override { Show(Lineups, nullptr); }
    // Keeps the heroes whom the player has placed, unless the line-ups have changed elsewhere. If the server
    // has refused a match, the order can be chosen again.
    void Refresh() override;
    void Update();  // lets the player choose the order again if his challenge isn't answered
    void Close(bool animated = false) override;

    // --- Called by buttons, and by the question that opens if the player leaves unsaved changes
    void SaveFormation();
    void BackFrame();  // closes the window without saving

    // --- The carousel. Each card shows the line-up with the same index
    size_t front() const;  // the index of the card in front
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
    void attachCards();
    void attachHeroes();
    void _formatTeamLineUp();  // reads the line-ups from the model
    void _changeTab();         // shows the tab `m_tab`
    void showFront();  // shows the values of the line-up in front, and whether there is something to save
    void _refreshListBoxHero();
    bool isFull() const;      // whether the front line-up is full
    bool IsHeroNull() const;  // whether a line-up is empty; if so, a message says it
    void _commitLineup();     // saves the line-ups, unless one is empty or a hero can't take part

    // --- The order
    static constexpr int NoRound = -1;
    void layOutOrder();  // places the cards side by side
    void resetOrder();
    void enableOrderButtons(bool on);
    void tapOrder(size_t card);
    void _doSetOrder(size_t card);  // gives the card the next round
    // Shows that a card has got its round: it jumps after `delay` seconds. Calls `then` afterwards.
    void animateOrder(size_t card, float delay, std::function<void()> then = {});
    void startMatch();  // gives the remaining cards the next rounds, and attacks after their animation
    void attack();

    E_Best3TeamFrameTab m_tab = Lineups;
    int64_t m_opponent = 0;
    HeroLineups m_teams{}, m_saved{};  // as the player has changed them, and as they are saved
    std::array<LineupGrid, Best3Rounds> m_grids;
    std::array<D_Canvas*, Best3Rounds> m_cards{};
    engine::Ptr<RoundMoveCanvas> m_ring;
    HeroList m_heroes;
    GuardianPanel m_guardian;
    uint32_t m_chosen = 0;          // the hero who is about to be placed; 0: none
    BestOfThree::Order m_order{};   // the round of each card, or `NoRound`
    int m_given = 0;                // how many cards have a round
    bool m_matchRequested = false;  // a match was requested, and the answer hasn't arrived yet
    Effects m_light, m_numbers;     // on the background, and on the numbers of the rounds
};
