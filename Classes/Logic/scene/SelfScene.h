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

    // --- Buildings that come, change and go
    void RemoveBuilding(Building* building);
    // A new node for a building that has changed its level or kind, in the place of the old one.
    void ReplaceBuilding(Building* building, INode* old);
    void ReplaceBatchBuilding(const std::vector<Building*>& buildings);

    // --- Placing new ones. Column -1: wherever there is room near the middle.
    bool TestAddBuilding(int building, int area = 0, int column = -1, int row = -1);
    // The next piece of a wall beside the one that was just built.
    void ContinuouslyBuild(int building, int column, int row);

    void UpdateBarrackSpace(Building* building);
    void UpdateAllTip();
    void UpdateChallengeConsoritaBoss(Building* guildHouse, bool open);  // a bubble that leads to him
    void AddSoldiers(Building* barracks, uint16_t soldier, int count);
};
