// A base that its owner can change: the home hill, which lives as long as the game.
#pragma once

#include "Classes/Logic/scene/BaseScene.h"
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
    // Chooses the map and answers the number of steps that LoadMap takes.
    int Init(int map);
    void SetMap(engine::Ptr<NormalMap> map) override;
    ModifyableMap* map() const { return static_cast<ModifyableMap*>(GetMapLayer()); }
    bool LoadMap(int32_t& step);
    // To another skin; with redraw at once, else by the steps that it answers.
    int ChangeMap(int map, bool redraw);

    void ResetAll() override;
    void lookAtTown();  // its middle

    // --- Buildings that come, change and go
    bool AddBuilding(Building* building, bool withEffect = false) override;
    void RemoveBuilding(Building* building);
    // A new node for a building that has changed its level or kind, in the place of the old one.
    void ReplaceBuilding(Building* building, INode* old);
    void ReplaceBatchBuilding(const std::vector<Building*>& buildings);
    // To the cell where its record says that it is.
    void ReplaceNode(Building* building);
    // Whoever stands around takes the new look.
    void UpdateSoldierLevel(int soldier, int level);

    // --- Placing new ones (SelfScenePlacing.cpp). The player drags it and decides with two buttons. Column
    // -1: where he looks, or for newcomers wherever there is room. Whether it may stand there.
    bool TestAddBuilding(int building, int area = 0, int column = -1, int row = -1);
    void DoBuildingCreate();  // the buttons
    void CancelTestAddBuilding();
    static inline Signal<> placingEnded;  // without a new building
    INode* GetTestAddNode() const { return map()->trial(); }
    D_Canvas* placingForm() const { return m_form; }
    // The next piece of a wall beside the one that was just built.
    void ContinuouslyBuild(int building, int column, int row);
    // Room for one near the middle; column -1 when there is none.
    engine::Point FindCellPos(int building) const;

    // --- Moving them (SelfSceneMoving.cpp)
    void MoveNode(INode* node);  // selects it as a tap does
    void select(INode* node);    // and moves it only if the player may
    virtual void NodeMoveEnd(bool withEffects);
    void RefreshSelectedStatus(Building* building);
    // The whole straight line of walls through the selected piece.
    void SelectAllWall();
    bool RotateSelected();  // false where it doesn't fit
    std::vector<Building*> GetWallArray() const;

    // --- A tap: the signposts first, then the buildings
    void MapTouched(int area, int x, int y, INode* node) override;
    INode* signpostChoice(int node) const { return m_signposts.choice(node); }
    virtual void BuildingTouched(INode* node);  // null: none

    // --- Marks, bubbles and bars (SelfSceneTips.cpp). Whoever changes what one of them tells calls it; it
    // looks for itself whether there is anything to show.
    void UpdateHouseTips(Building* building);  // whatever kind it is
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
    void SetBuilding78Visible(bool show);  // the flame of the smithy

    // --- The signs in the corners (SelfSceneSigns.cpp): their marks, and how they look
    void UpdateAllTip();
    void UpdateDefensiveBattleTip();
    void UpdateTeamDungeonTip();
    void UpdateSandTableTip();
    void SetBulletinBoardStatus(int status);  // 0 closed, 1 open, 2 with a reward, 3 wants time; -1: none
    void SetDialNodeStatus(int status);       // 1: enough love points for a turn
    void SetFestivalNodeStatus(bool show);

protected:
    // Whose base it is.
    virtual PlayerBase& owner() const;
    virtual void OnMoveBegin(INode* node);
    virtual void OnMoveEnd(INode* node, bool finished, bool& changed);
    virtual bool OnMapTouchDown(int x, int y);
    virtual void OnNodeMoving(INode* node, bool fits);
    // How far a tower reaches, under it; null takes it away.
    void SetEllipseBase(INode* node, const Building* building);
    void PlayUpdateAction(const INode* node);  // building done
    void PlayMoveEndAction(INode* node);       // set down

    std::vector<int32_t> m_misplaced;  // buildings whose cells weren't free
    engine::Ptr<WallNode> m_wallLine;
    bool m_fits = false;  // the selected node, where it is

private:
    bool isMoving(const Building* building) const;
    void OnTestAddNodeChanged(INode* node, bool fits);
    void OnMapExit(NormalMap* map);
    void showForm(INode* node, bool fits);
    void endTrial();
    void endWallLine(bool moved);

    engine::Ptr<D_Canvas> m_form;
    engine::Weak<INode> m_wallToTap;
    bool m_moveEffects = true;
    Signposts m_signposts;
};
