// Celebrates a rise of the battle power: the number runs up, the gain floats away, and a new rank takes the
// old one's place. Goes by itself.
#pragma once

#include <deque>

#include "Classes/UI/Base/BaseFrame.h"
#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Base/Effects.h"
#include "engine/base/Color.h"

class D_Image;
class D_Label;
struct T_NobilityInfo;

class BattlePowerAddFrame : public BaseFrame {
public:
    BattlePowerAddFrame();
    static BattlePowerAddFrame* Instance() { return single<BattlePowerAddFrame>(); }

    // The battle power has just risen by this much. Outside the city and the sand table it waits for the
    // return.
    void SetBattlePower(int gain);
    static bool hasRoom();
    void ShowMsg(const std::string& text);
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showRank(const T_NobilityInfo* rank);
    void playRankUp();
    void _FadePlayCompleted();
    void _playEnd();
    void closeLater();
    void closeIfCovered(float seconds);
    void _CloseFun();

    D_Canvas* m_info = nullptr;
    D_Control* m_ground = nullptr;
    D_Image *m_rankIcon = nullptr, *m_rankNumber = nullptr;
    D_Label* m_powerLabel = nullptr;
    CountingLabel m_power;
    std::deque<D_Label*> m_lines;
    engine::Color3 m_lineColor;
    int m_target = 0;
    bool m_rankUp = false, m_rankEffectPlays = false;
    Effects m_groundEffect, m_rankEffect;
};
