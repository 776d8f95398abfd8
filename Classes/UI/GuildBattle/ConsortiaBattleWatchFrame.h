// The screen over an attack in the guild season. It is like any raid, but the attacker's stars win points in
// place of loot.
#pragma once

#include "Classes/UI/Base/CountingLabel.h"
#include "Classes/UI/Battle/BattleFrame.h"

struct MSG_RESP_CONSORTIA_BATTLE_RESULT;

class ConsortiaBattleWatchFrame : public BattleFrame {
public:
    ConsortiaBattleWatchFrame() : BattleFrame("ConsortiaBattleWatch.xml") {}
    static ConsortiaBattleWatchFrame* Instance() { return single<ConsortiaBattleWatchFrame>(); }

    void SetDamageStar(uint8_t percent, uint8_t stars) override;
    // Closes the screen, and shows the report if the battle has begun.
    void RespConsortiaBattleResult(const MSG_RESP_CONSORTIA_BATTLE_RESULT& message);
    // `storage`: a town's points before an attack. Returns what is left after this number of stars.
    static int storageLeft(int storage, int stars);

protected:
    void _initUI() override;
    void _setText() override;
    void _initData() override;
    void useHeldBuffs() override {}  // the guild's buffs don't work here

private:
    CountingLabel m_loot;  // the points that are left in the town
    uint8_t m_taken = 0;   // stars that `m_loot` already counts
};
