// A base that its owner can change: the home hill, which lives as long as the game.
#pragma once

#include "Classes/Logic/scene/BaseScene.h"

class SelfScene : public BaseScene {
public:
    // Chooses the map and answers the number of steps that LoadMap takes.
    int Init(int map);
    bool LoadMap(int32_t& step);
    // To another skin; with redraw at once, else by the steps that it answers.
    int ChangeMap(int map, bool redraw);

    void UpdateBarrackSpace(Building* building);
    void UpdateAllTip();
    void UpdateChallengeConsoritaBoss(Building* guildHouse, bool open);  // a bubble that leads to him
    void AddSoldiers(Building* barracks, uint16_t soldier, int count);
};
