// The window of heroes who invade the town: three normal and three stronger ones. The player chooses one and
// a level, and defends his town. A ranking shows the fastest defenders against a hero at a level.
#pragma once

#include "Classes/Data/ItemKinds.h"
#include "Classes/Net/NetCenter/HeroBattleMessages.h"
#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/HeroBattle/HeroBattleRanking.h"

class D_ListBox;

class HeroBattleFrame : public FormBase, public Refreshable {
public:
    // The use of a ticket after which the battle starts: the item's id + 10'000. See `ItemUse::onUsed`.
    static constexpr int TicketAndStart = 10'000 + HeroBattleTicket;

    HeroBattleFrame() : FormBase("HeroBattle.xml") {}
    static HeroBattleFrame* Instance() { return single<HeroBattleFrame>(); }

    void Refresh() override;
    // Shows how many attempts are left, and the times until the next attempt and the next free refresh.
    void Update();
    void RespHeroBattleInfo(const MSG_RESP_HERO_INVADE_INFO& message);
    // If the server has refused, the player can try again.
    void RespHeroBattleStart(const MSG_RESP_HERO_INVADE_START& message);
    void RespHeroBattleRank(const MSG_RESP_HERO_INVADE_RANK& message) {
        m_ranking.RespHeroBattleRank(message);
    }
    void RespHeroInvadeRefresh(const MSG_RESP_HERO_INVADE_REFRESH& answer);
    void DoStartFight();  // requests the battle against the chosen invader, if there is one
    // Requests other invaders: for sparks if `paid`, else for free. `hard`: replaces the stronger ones.
    void DoRequestHeroInvadeRefresh(bool paid, bool hard);
    void ResetTapJoyStatus();  // hides the button for videos

    void _clickBattleHeroListEvt(uint16_t hero);  // chooses an invader, unless he is beaten

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void _doClose() override;

private:
    enum E_HeroBattleFrameTab { Normal = 0, Hard = 1, Ranking = 2 };

    void _setFrameTab(int tab);
    bool isHard() const { return m_tabs.selected() == Hard; }
    void showPage(const std::string& page);  // `page`: its name in the layout
    void _initListBoxBattleHero();           // shows the three invaders
    void _refreshListBoxBattle();            // shows the levels
    void _initRewardInfo();                  // shows how many heroes come, and what they leave behind
    void showInvaders();                     // updates everything that depends on the server's data
    void showAttempts();
    void showRefresh();  // shows whether other invaders are free, and the time until then
    void startClick();   // starts the battle, unless something is missing
    void refreshOffer();
    void enableButtons(bool on);  // enables the buttons that start a battle, lead back and open help

    TabStrip m_tabs;
    HeroBattleRanking m_ranking;
    D_ListBox *m_offers = nullptr, *m_levels = nullptr;
    int m_level = 1;      // the chosen level
    uint16_t m_hero = 0;  // the chosen invader; 0: none
    int64_t m_user = 0;   // the player for whom the window was opened last
    // Locked while a battle is requested.
    RequestLock m_lock{[this] {
        if (layout()) enableButtons(!m_lock.isTaken());
    }};
    bool m_refreshing = false;    // other invaders were requested
    bool m_paysSilently = false;  // the player has agreed to pay for other invaders, and isn't asked again
};
