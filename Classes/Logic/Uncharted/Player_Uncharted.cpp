#include "Classes/Logic/Uncharted/Player_Uncharted.h"

#include "Classes/Platform/base/NotBuilt.h"

Player_Uncharted* Player_Uncharted::Instance() {
    static Player_Uncharted lands;
    return &lands;
}

bool Player_Uncharted::GoToUncharted() { return NOT_BUILT("Player_Uncharted::GoToUncharted"), false; }
bool Player_Uncharted::IsActive() const { return NOT_BUILT("Player_Uncharted::IsActive"), false; }
int Player_Uncharted::GetSp() const { return NOT_BUILT("Player_Uncharted::GetSp"), 0; }
