// Somebody else's base, visited or attacked. So far only who it is.
#pragma once

#include "Classes/Logic/Player/PlayerBase.h"

// Which kind of battle comes next.
extern uint8_t g_BattleType;
enum : uint8_t { BattleLeague = 5, BattleGuild = 12, BattleFriend = 19 };

class ChoosePlayer : public PlayerBase {
public:
    static ChoosePlayer* Instance();

    void ResetAll() override;

    bool forBattle = false;  // or just to look around

private:
    ChoosePlayer() : PlayerBase(OwnerKind::Chosen) {}
};
