// The window of VIP levels, which players reach by paying: the advantages of each level, what is missing for
// the next one, and a daily reward. Only the partner's edition has a button for it.
#pragma once

#include <cstdint>

#include "Classes/UI/Base/FormBase.h"
#include "Classes/UI/Base/Refreshable.h"

class D_Canvas;
class D_ListBox;
struct T_VipLevelInfo;

class VipFrame : public FormBase, public Refreshable {
public:
    VipFrame() : FormBase("Vip.xml") {}
    static VipFrame* Instance() { return single<VipFrame>(); }

    void Refresh() override;
    void RefreshGainVipAward(bool taken);  // `taken`: whether the player has taken today's reward
    void beginDay();                       // called when today's reward can be taken again

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showLevels();
    void showLevel(D_Canvas* row, int level);
    void choose(int level);    // shows the level's advantages
    void showNext(int level);  // shows what the player still has to pay for this level, or for his next one
    void showGrants(const T_VipLevelInfo* level);
    void showDaily(const T_VipLevelInfo* level);

    int m_chosen = 0;       // the chosen level
    int64_t m_takenBy = 0;  // the player who has taken today's reward; 0: none is known
    D_ListBox *m_levels = nullptr, *m_grants = nullptr, *m_daily = nullptr;
};
