// The turntable: in a spin, a light runs around twenty prizes, slows down, and stops at what was won. The
// player gets boxes after certain numbers of spins.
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

    void LoadFrame() override;  // called in every frame: moves the light
    void Close(bool animated = false) override;

protected:
    void _initUI() override;
    void _setText() override;
    void begin() override;
    void refresh() override;

private:
    static constexpr int Cells = 20, Boxes = 7;
    static constexpr int NoCell = -1;
    D_Canvas* cell(int index) const;  // from 0, clockwise from the upper left
    void spin(int count);             // requests 1 spin or `TenAtOnce`
    void startSpin();
    void moveLight(int index);  // once the light is slow enough to stop, marks the prize if this cell has won
    void showMarks(int light);  // marks the cells that have won, and `light`, the light's cell
    void clearMarks();
    void endSpin();
    void enableSpins(bool on);
    std::vector<AC_Reward_Info> boxes() const;  // sorted by the spins that they need, which are in `extra`
    void showBoxes();
    void boxClick(int box);  // takes the box if it is ready, else shows its reward

    std::map<int, int> m_hits;  // prizes that aren't shown yet: how often each cell has won
    std::map<int, int> m_won;   // prizes that are shown: how often each cell has won
    int m_index = NoCell;       // the light's cell; `NoCell`: the light isn't running
    // The light stays in each cell for `m_interval` frames. From the middle of the first lap on, `m_interval`
    // grows by `m_growth` in each frame, and `m_growth` grows, too, until the light is slow enough to stop.
    double m_interval = 1, m_growth = 0;
    int m_frames = -1;         // frames since the light has reached its cell
    bool m_slowsDown = false;  // `m_interval` grows
    bool m_stops = false;      // the light is slow: from now on it marks each won prize that it reaches
    Effects m_boxShine;        // on boxes that can be opened
    RequestLock m_lock{[this] { enableSpins(!m_lock.isTaken()); }};
};
