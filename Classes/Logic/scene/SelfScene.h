// A base that its owner can change: the home hill, which lives as long as the game.
#pragma once

#include "Classes/Logic/scene/BaseScene.h"

class D_Control;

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

    void AddSoldiers(Building* barracks, uint16_t soldier, int count);

    // --- A tap: the signposts first, then the buildings
    void MapTouched(int area, int x, int y, INode* node);

    // --- Marks, bubbles and bars (SelfSceneTips.cpp). Whoever changes what one of them tells calls it; it
    // looks for itself whether there is anything to show.
    void UpdateAllTip();  // of the signposts
    void UpdateDefensiveBattleTip();
    void UpdateTeamDungeonTip();
    void UpdateSandTableTip();
    void UpdateBarrackSpace(Building* barracks);
    void UpdateHeroSiteSpace(Building* site);
    void UpdateHeroUpgrade(Building* altar);
    void UpdatePropRoomSpace(Building* propRoom);
    void UpdateRacingFight(Building* green);
    void UpdateTraining(Building* school);
    void UpdateSoulArmsTip();
    void UpdateChallengeConsoritaBoss(Building* guildHouse, bool open);
    // Bubbles lead somewhere when they are tapped.
    void SetBuildingGainres(Building* building);
    void UpdatePetHouse();
    void UpdateNpcGoblin();
    void UpdateGoblinBuildingGainres(Building* tent, bool show);
    void UpdateHeroCampBuilding();
    void UpdateCityCenterTip();
    void _onImgCollectClick(D_Control* part);
    // How far a builder is; and, over a hero who has fallen, how far he has recovered.
    void UpdateBuildingProgress(Building* building);
    void CreateHpProgress(INode* node, float maximum, float current);
    void ModifyHpProgress(INode* node, float current);
    void RemoveHpProgress(INode* node);
    // How the things in the corners look.
    void SetBulletinBoardStatus(int status);  // 0 closed, 1 open, 2 with a reward, 3 wants time; -1: none
    void SetDialNodeStatus(int status);       // 1: enough love points for a turn
    void SetFestivalNodeStatus(bool show);
    void SetBuilding78Visible(bool show);  // the flame of the smithy
};
