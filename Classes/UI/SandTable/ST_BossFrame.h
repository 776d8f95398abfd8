// The boss of the sand table: how much of him is left, for how long, and who comes along against him.
#pragma once

#include <vector>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/InnerPop.h"
#include "Classes/UI/Base/Refreshable.h"

class ST_BossFrame : public FormBase, public Refreshable {
public:
    ST_BossFrame() : FormBase("ST_Boss.xml") {}
    static ST_BossFrame* Instance() { return single<ST_BossFrame>(); }

    // Once a second.
    void Update();
    void RefreshTime();
    void RefreshHp();
    void RefreshFriend();
    void Refresh() override;
    // A friend's line-up has come.
    void showLineup(int64_t helper);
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
    void challenge();
    void attack();

    E_STBossFrameTab m_page = BossPage;
    int64_t m_helper = 0;  // who comes along; 0: nobody
    InnerPop m_alone;      // whether that is meant
};
