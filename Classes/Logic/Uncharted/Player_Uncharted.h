// The uncharted lands as other features ask about them. Not built yet.
#pragma once

class Player_Uncharted {
public:
    static Player_Uncharted* Instance();

    bool GoToUncharted();  // false: the player can't go there now
    bool IsActive() const;
    int GetSp() const;  // stamina
};
