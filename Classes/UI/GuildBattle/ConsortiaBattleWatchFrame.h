// Over an attack in the season of the guilds: like every raid, but what lies there is counted in points, and
// the stars take it.
#pragma once

#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Battle/BattleFrame.h"
struct MSG_RESP_CONSORTIA_BATTLE_RESULT;

class ConsortiaBattleWatchFrame : public BattleFrame {
public:
    ConsortiaBattleWatchFrame() : BattleFrame("ConsortiaBattleWatch.xml") {}
    static ConsortiaBattleWatchFrame* Instance() { return single<ConsortiaBattleWatchFrame>(); }

    void SetDamageStar(uint8_t percent, uint8_t stars) override;
    void RespConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message);
    // What is left of it after so many stars.
    static int storageLeft(int storage, int stars);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void useHeldBuffs() override {}  // the club's help is for other fights

private:
    CountingLabel m_loot;
    uint8_t m_taken = 0;  // stars that have shown there
};
