// A town that its owner can change. The player's own exists as long as the game.
#pragma once

#include "Classes/Logic/scene/BaseScene.h"
#include "Classes/Logic/scene/HillSigns.h"
#include "Classes/Logic/scene/Signposts.h"
#include "Classes/Logic/scene/map/ModifyableMap.h"
#include "Classes/Platform/base/Signal.h"

class D_Canvas;
class D_Control;
class PlayerBase;
class WallNode;

class SelfScene : public BaseScene {
public:
    SelfScene();
    ~SelfScene() override;
    // Sets the map and the first view. Returns the number of pieces that `LoadMap` has to load; 1 if there is
    // no such map, since `LoadMap` then counts one piece as loaded.
    int Init(int map);
    void SetMap(engine::Ptr<NormalMap> map) override;
    ModifyableMap* map() const { return static_cast<ModifyableMap*>(GetMapLayer()); }
    // Loads some more pieces of the ground. Sets `step` to how many are loaded; true when all are.
    bool LoadMap(int32_t& step);
    // Changes to another skin of the town. Returns the number of pieces of its ground, which `LoadMap` has to
    // load unless `loading` is `AtOnce`; 0 if the map stays.
    int ChangeMap(int map, GroundLoading loading = GroundLoading::AtOnce);

    void ResetAll() override;
    void lookAtTown();  // shows the middle of the town

    // --- Adding, changing and removing buildings
    bool AddBuilding(Building* building, bool withEffect = false) override;
    void RemoveBuilding(Building* building);
    // Makes a new node for a building whose look has changed, and removes the old one.
    void ReplaceBuilding(Building* building, INode* old);
    void ReplaceBatchBuilding(const std::vector<Building*>& buildings);
    // Moves a building's node to the cell of its record.
    void ReplaceNode(Building* building);
    // Shows the soldiers on the map as those of the new level.
    void UpdateSoldierLevel(int soldier, int level);

    // --- Placing new buildings (SelfScenePlacing.cpp). The player drags the building and confirms or cancels
    // by two buttons

    // Shows a new building, which the player can then place. `building`: its id; column -1: on any free
    // cells. Returns whether it fits there.
    bool TestAddBuilding(int building, int column = -1, int row = -1);
    void DoBuildingCreate();  // orders the building that is being placed
    void CancelTestAddBuilding();
    // Shows a building that was ordered, until the server has built or refused it.
    void showOrdered(int building, int column, int row);
    static inline Signal<> placingEnded;  // sent when placing was cancelled
    INode* GetTestAddNode() const { return map() ? map()->trial() : nullptr; }
    D_Canvas* placingForm() const { return m_form; }
    // Lets the player place the next wall piece or trap, if possible beside the last one at (column, row).
    void ContinuouslyBuild(int building, int column, int row);
    // Calls `ContinuouslyBuild` for a wall that was just built, unless the player is busy with something else by now.
    void continueWall(const Building& last);
    // Returns the first of free cells for a building near the middle; (-1, -1) if there are none.
    engine::Point FindCellPos(int building) const;

    // --- Moving buildings (SelfSceneMoving.cpp)
    void MoveNode(INode* node);  // selects a building so that it can be dragged
    void select(INode* node);    // selects a building; it can be dragged if it may be moved
    // Ends the moving and placing of buildings. `withEffects`: when a building is put down, there is a sound
    // and dust.
    virtual void NodeMoveEnd(bool withEffects = false);
    void RefreshSelectedStatus(Building* building);
    // Selects the whole straight line of walls through the selected piece.
    void SelectAllWall();
    bool RotateSelected();  // turns the selected line of walls; false if it doesn't fit after that
    std::vector<Building*> GetWallArray() const;  // the walls of the selected line

    // --- A tap: the signposts first, then the buildings
    void MapTouched(int area, int x, int y, INode* node) override;
    // Returns a choice that is shown beside a signpost; null if it isn't shown. `node`: a `HillChoice`.
    INode* signpostChoice(int node) const { return m_signposts.choice(node); }
    virtual void BuildingTouched(INode* node);  // null: deselects

    // --- Marks, bubbles and bars (SelfSceneTips.cpp). Call these functions when what they show has
    // changed. Most of them check themselves whether there is anything to show
    void UpdateHouseTips(Building* building);      // for any kind of building
    void UpdateBarrackSpace(Building* barracks);   // whether the barracks is full or empty
    void UpdateHeroSiteSpace(Building* site);      // whether no hero is on the Hero Porch
    void UpdateHeroUpgrade(Building* altar);       // whether a hero can be promoted at the Calling Bell
    void UpdatePropRoomSpace(Building* propRoom);  // whether the Spell Kitchen has room
    void UpdateRacingFight(Building* green);       // whether the player can race now
    void UpdateTraining(Building* school);         // whether the Drill School could upgrade soldiers
    void UpdateSoulArmsTip();                      // whether soul arms can be collected
    void UpdateChallengeConsoritaBoss(Building* guildHouse, bool open);  // `open`: the boss can be fought
    // Bubbles to tap.
    void SetBuildingGainres(Building* building);  // something to collect, or news
    void UpdatePetHouse();                        // hatched pets and new eggs
    void UpdateNpcGoblin();                       // the offers of a goblin beside the town
    // The reward of a goblin who is done, over his tent. (Classes/Logic/Goblin/Player_Npc.cpp)
    void UpdateGoblinBuildingGainres(Building* tent, bool show);
    void UpdateHeroCampBuilding();             // rewards at the Folk Moot
    void UpdateCityCenterTip();                // achievements, at the Great Lamp
    void _onImgCollectClick(D_Control* part);  // a tap on a bubble, whose tag is the building's id
    // Bars: the progress of work on a building, and the recovery of a dead hero.
    void UpdateBuildingProgress(Building* building);
    void CreateHpProgress(INode* node, float maximum, float current);
    void ModifyHpProgress(INode* node, float current);
    void RemoveHpProgress(INode* node);
    void SetBuilding78Visible(bool show);  // the flame of the Heirloom Smithy

    // --- The signs in the corners (SelfSceneSigns.cpp): their marks and pictures
    void UpdateAllTip();
    void UpdateDefensiveBattleTip();
    void UpdateTeamDungeonTip();
    void UpdateSandTableTip();
    void SetBulletinBoardStatus(BoardLook look);
    void SetDialNodeStatus(int status);     // 1: enough love points to turn it
    void SetFestivalNodeStatus(bool show);  // shows or hides the Fair Tent

protected:
    static constexpr float TownWidth = 2.2f;  // parameter of `showMiddle`: how many windows wide the town is
    // The owner of the town.
    virtual PlayerBase& owner() const;
    // Events of the map, which `ModifyableMap` explains.
    virtual void OnMoveBegin(INode* node);
    virtual void OnMoveEnd(INode* node, bool finished, bool& changed);
    virtual bool OnMapTouchDown(int x, int y);
    virtual void OnNodeMoving(INode* node, bool fits);
    // Shows a tower's range on the ground; null hides it.
    void SetEllipseBase(INode* node, const Building* building);
    void PlayUpdateAction(const INode* node);  // for a finished building
    void PlayMoveEndAction(INode* node);       // for a building that was moved

    std::vector<int32_t> m_misplaced;  // ids of buildings whose cells weren't free
    engine::Ptr<WallNode> m_wallLine;  // the selected line of walls; null: none
    bool m_fits = false;               // whether the selected node fits where it is

private:
    bool isMoving(const Building* building) const;
    void OnTestAddNodeChanged(INode* node, bool fits);
    void OnMapExit(NormalMap* map);
    void showForm(INode* node, bool fits);
    void endTrial();
    std::vector<engine::Ptr<INode>> wallLineThrough(INode* piece) const;
    void endWallLine(bool moved);

    void removeOrdered(int column, int row);

    engine::Ptr<D_Canvas> m_form;     // the buttons above a building that is being placed
    engine::Weak<INode> m_wallToTap;  // the piece of the selected line that counts as tapped afterwards
    std::vector<engine::Weak<INode>> m_ordered;  // see `showOrdered`
    bool m_moveEffects = true;  // whether a building that is put down makes sound and dust; see `NodeMoveEnd`
    Signposts m_signposts;
};
