// The activity in which the player gives coins, dew, keepsakes or ribbons against the world boss. While plus
// or minus is held, the amount changes faster and faster.
#pragma once

#include "Classes/UI/WorldBoss/WorldBossActivityFrame.h"

class WorldBossActivityDonateFrame : public WorldBossActivityFrame {
public:
    WorldBossActivityDonateFrame() : WorldBossActivityFrame("WorldBossActivityDonate.xml", WBDonation) {}
    static WorldBossActivityDonateFrame* Instance() { return single<WorldBossActivityDonateFrame>(); }

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void showActivity() override;

private:
    // What the player can choose now. `step` is by how much a tap changes the amount. If he has too little,
    // or has given all that he may, `least` and `most` are 0.
    struct Bounds {
        int64_t step = 1, least = 0, most = 0;
        int64_t allowed = 0;  // how much the player may still give
    };
    Bounds bounds() const;
    int64_t owned() const;  // how much the player has of the chosen resource
    void choose(int gift);
    void change(int64_t steps);  // raises the amount; below 0: lowers it
    void donate();

    int m_gift = 0;  // index of the chosen resource in `gifts`, in the .cpp file
    int64_t m_amount = 0;
    int m_stride = 1;  // how many steps a held button now takes at once
};
