// The window of the Sand Table's boss: his health, the time that he stays, and friends who can help to fight
// him.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class ST_BossFrame : public FormBase, public Refreshable {
public:
    ST_BossFrame() : FormBase("ST_Boss.xml") {}
    static ST_BossFrame* Instance() { return single<ST_BossFrame>(); }

    // Closes the window if the boss has left. Otherwise updates the page of friends, or shows how long the
    // boss stays and when the next free attack is ready.
    void Update();
    void RefreshTime();    // shows the free attacks, and how long the next one takes
    void RefreshHp();      // shows the boss's health
    void RefreshFriend();  // updates the page of friends
    void Refresh() override;
    // Shows a friend's line-up.
    void showLineup(int64_t helper);
    // Called when the player has paid for an attack.
    void AttackBossByPay();

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    enum E_STBossFrameTab { BossPage = 0, FriendsPage = 1 };
    void turnTo(E_STBossFrameTab page);
    void showBoss();
    void showFriend(D_Canvas* row, int64_t helper);
    void challenge();  // attacks with the chosen friend; if there is none, asks first
    void attack();     // attacks the boss; if no free attack is left, asks for the price first

    E_STBossFrameTab m_page = BossPage;
    int64_t m_helper = 0;  // the friend who helps; 0: none
    InnerPop m_alone;      // asks whether to fight without a friend
};
