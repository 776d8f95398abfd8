// What a battle costs its owners, and how the player's attack ends.
#include "Classes/Logic/Player/Player.h"
#include "Classes/Platform/base/NotBuilt.h"

void PlayerBase::BattleLosingSoldier(uint16_t, int) { NOT_BUILT("PlayerBase::BattleLosingSoldier"); }
void PlayerBase::BattleLosingHero(uint16_t) { NOT_BUILT("PlayerBase::BattleLosingHero"); }
void PlayerBase::BattleLosingBuilding(uint16_t, int32_t, uint8_t) {
    NOT_BUILT("PlayerBase::BattleLosingBuilding");
}

uint8_t Player::GetBattleSoldierLevel(uint16_t soldier) const {
    auto found = battleSet.soldiers.find(soldier);
    return found == battleSet.soldiers.end() ? uint8_t(1) : found->second.level;
}
void Player::CheckFinishAttack() { NOT_BUILT("Player::CheckFinishAttack"); }
bool Player::FinishAttack(uint8_t) { return NOT_BUILT("Player::FinishAttack"), false; }
