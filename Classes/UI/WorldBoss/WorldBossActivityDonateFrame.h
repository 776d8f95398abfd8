// Coins, dew, keepsakes and ribbons against the world boss. Held down, the buttons hurry.
#pragma once

#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"

class WorldBossActivityDonateFrame : public WorldBossActivityFrame {
public:
    WorldBossActivityDonateFrame()
        : WorldBossActivityFrame("WorldBossActivityDonate.xml", WBDonation, 110051) {}
    static WorldBossActivityDonateFrame* Instance() { return single<WorldBossActivityDonateFrame>(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void showActivity() override;

private:
    struct Bounds {
        int64_t step = 1, least = 0, most = 0;
        int64_t allowed = 0;  // that the player may still give
    };
    Bounds bounds() const;
    int64_t owned() const;
    void choose(int kind);
    void change(int64_t steps);
    void donate();

    int m_kind = 1;
    int64_t m_amount = 0;
    int m_stride = 1;
};
