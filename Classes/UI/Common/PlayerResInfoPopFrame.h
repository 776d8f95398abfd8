// The latest values of the player's resources, as the model reports them. Nothing reads them at present, and
// there is no screen for them, in spite of the name.
#pragma once

#include <map>

class PlayerResInfoPopFrame {
public:
    static PlayerResInfoPopFrame* Instance();

    void SetResTempByType(int resource, int value) { m_mapResTemp[resource] = value; }
    // Sets the values to 0. Called when the player's data are cleared.
    void initResTemp();

private:
    PlayerResInfoPopFrame() { initResTemp(); }

    std::map<int, int> m_mapResTemp;  // by `Resource::Kind`
};
