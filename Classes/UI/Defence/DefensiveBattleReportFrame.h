// Shows how the nights on the hedge have ended, or what a sweep has brought, and which heroes have gained
// experience.
#pragma once

#include <map>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/Effects.h"
#include "Classes/UI/Battle/HeroGains.h"

struct MSG_RESP_INSTANCE_CLEAN;

class DefensiveBattleReportFrame : public BaseFrame {
public:
    enum Mode { Won = 0, Lost = 1, Swept = 2 };

    DefensiveBattleReportFrame() : BaseFrame("DefensiveBattleReport.xml") {}
    static DefensiveBattleReportFrame* Instance() { return single<DefensiveBattleReportFrame>(); }

    // `found`: amounts by `E_NightReward`. Experience, coins, dew and keepsakes are shown.
    void Show(Mode mode, const std::map<int, int>& found);
    void ShowInstanceCleanInfo(const MSG_RESP_INSTANCE_CLEAN& message);  // shows what a sweep has brought
    void Close(bool animated = false) override;
    bool isSweepShown() const { return IsShow() && m_mode == Swept; }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;

private:
    using BaseFrame::Show;  // private, since the report needs a mode
    void initReward();
    void showExperience();
    int amountOf(int kind) const;  // how much of this `E_NightReward` was found
    void goHome();
    void _cleanInstance();  // sweeps the level once more

    Mode m_mode = Won;
    std::map<int, int> m_found;  // amounts by `E_NightReward`
    HeroGains m_gains;
    Effects m_finale;
};
