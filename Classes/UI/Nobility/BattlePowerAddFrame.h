// A message that the battle power has risen: the number runs up, the gain fades out, and a new rank replaces
// the old one. It closes by itself.
#pragma once

#include <deque>
#include <string>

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

    // Shows that the battle power has just risen by `gain`. In other modes than the town and the Sand Table,
    // and while a window is open, the message waits until the player sees the town.
    void SetBattlePower(int gain);
    // Whether the message may be shown now. It would cover the titles of windows, the menus of buildings, and
    // the texts of guides.
    static bool mayShow();
    void ShowMsg(const std::string& text);  // adds a line that fades out
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _initData() override;
    void _setText() override;

private:
    void showRank(const T_NobilityInfo* rank);
    void playRankUp();
    void _FadePlayCompleted();           // called when the old rank is no longer visible
    void _playEnd();                     // called when the effect of the new rank has ended
    void closeLater();                   // closes the message after a few seconds
    void closeIfCovered(float seconds);  // called in each frame; closes as soon as `mayShow` is false
    void _CloseFun();                    // closes the message, unless the effect of a new rank still plays

    D_Canvas* m_info = nullptr;
    D_Control* m_ground = nullptr;  // the background of the battle power
    D_Image *m_rankIcon = nullptr, *m_rankNumber = nullptr;
    D_Label* m_powerLabel = nullptr;
    CountingLabel m_power;
    std::deque<D_Label*> m_lines;  // labels for messages; the next message is shown in the first one
    engine::Color3 m_lineColor;
    int m_target = 0;  // the battle power at which the number stops
    bool m_rankEffectPlays = false;
    Effects m_groundEffect, m_rankEffect;
};
