// The turntable: a light runs round twenty prizes, slows down and stops at what was won. Many turns fill a row of
// boxes.
#pragma once

#include <map>

#include "Classes/Net/RequestLock.h"
#include "Classes/UI/Activity/ActivityGameFrame.h"

class TruntableFrame : public ActivityGame<MSG_RESP_AC_TAG_TRUNTABLE_INFO> {
public:
    TruntableFrame();
    static TruntableFrame* Instance() { return single<TruntableFrame>(); }

    void Server_RespAcTruntableBegin(const MSG_RESP_AC_TRUNTABLE_BEGIN& message);
    void Server_RespAcTruntableGain(const MSG_RESP_AC_TRUNTABLE_GAIN& message);

    void LoadFrame() override;
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void begin() override;
    void refresh() override;

private:
    static constexpr int Cells = 20, Boxes = 7;
    D_Canvas* cell(int index) const;
    void spin(int turns);
    void startSpin();
    void highlight(int index);
    void endSpin();
    void enableSpins(bool on);
    std::vector<AC_Reward_Info> boxes() const;  // by the turns that they take
    void showBoxes();
    void boxClick(int box);

    std::map<int, int> m_hits;            // still to come: by cell, how often
    std::map<int, int> m_won;             // already shown
    int m_index = -1;                     // of the light; -1: it rests
    double m_interval = 1, m_growth = 0;  // in frames
    int m_frames = -1, m_laps = 0;
    bool m_stops = false;
    Effects m_boxShine;
    RequestLock m_lock{[this] { enableSpins(!m_lock.isTaken()); }};
};
