// What the home hill tells the player: marks and bubbles over its houses, bars over work in progress, and the
// signposts in its corners.
#include "Classes/Logic/scene/SelfScene.h"
#include "Classes/Platform/base/NotBuilt.h"

void SelfScene::UpdateAllTip() {}
void SelfScene::UpdateBarrackSpace(Building*) {}
void SelfScene::UpdateDefensiveBattleTip() { NOT_BUILT("SelfScene::UpdateDefensiveBattleTip"); }
void SelfScene::UpdateTeamDungeonTip() { NOT_BUILT("SelfScene::UpdateTeamDungeonTip"); }
void SelfScene::UpdateSandTableTip() { NOT_BUILT("SelfScene::UpdateSandTableTip"); }
void SelfScene::UpdateHeroSiteSpace(Building*) { NOT_BUILT("SelfScene::UpdateHeroSiteSpace"); }
void SelfScene::UpdateHeroUpgrade(Building*) { NOT_BUILT("SelfScene::UpdateHeroUpgrade"); }
void SelfScene::UpdatePropRoomSpace(Building*) { NOT_BUILT("SelfScene::UpdatePropRoomSpace"); }
void SelfScene::UpdateRacingFight(Building*) { NOT_BUILT("SelfScene::UpdateRacingFight"); }
void SelfScene::UpdateTraining(Building*) { NOT_BUILT("SelfScene::UpdateTraining"); }
void SelfScene::UpdateSoulArmsTip() { NOT_BUILT("SelfScene::UpdateSoulArmsTip"); }
void SelfScene::UpdateChallengeConsoritaBoss(Building*, bool) {
    NOT_BUILT("SelfScene::UpdateChallengeConsoritaBoss");
}
void SelfScene::SetBuildingGainres(Building*) { NOT_BUILT("SelfScene::SetBuildingGainres"); }
void SelfScene::UpdatePetHouse() { NOT_BUILT("SelfScene::UpdatePetHouse"); }
void SelfScene::UpdateNpcGoblin() { NOT_BUILT("SelfScene::UpdateNpcGoblin"); }
void SelfScene::UpdateGoblinBuildingGainres(Building*, bool) {
    NOT_BUILT("SelfScene::UpdateGoblinBuildingGainres");
}
void SelfScene::UpdateHeroCampBuilding() { NOT_BUILT("SelfScene::UpdateHeroCampBuilding"); }
void SelfScene::UpdateCityCenterTip() { NOT_BUILT("SelfScene::UpdateCityCenterTip"); }
void SelfScene::_onImgCollectClick(D_Control*) { NOT_BUILT("SelfScene::_onImgCollectClick"); }
void SelfScene::UpdateBuildingProgress(Building*) { NOT_BUILT("SelfScene::UpdateBuildingProgress"); }
void SelfScene::CreateHpProgress(INode*, float, float) { NOT_BUILT("SelfScene::CreateHpProgress"); }
void SelfScene::ModifyHpProgress(INode*, float) { NOT_BUILT("SelfScene::ModifyHpProgress"); }
void SelfScene::RemoveHpProgress(INode*) { NOT_BUILT("SelfScene::RemoveHpProgress"); }
void SelfScene::SetBulletinBoardStatus(int) { NOT_BUILT("SelfScene::SetBulletinBoardStatus"); }
void SelfScene::SetDialNodeStatus(int) { NOT_BUILT("SelfScene::SetDialNodeStatus"); }
void SelfScene::SetFestivalNodeStatus(bool) { NOT_BUILT("SelfScene::SetFestivalNodeStatus"); }
void SelfScene::SetBuilding78Visible(bool) { NOT_BUILT("SelfScene::SetBuilding78Visible"); }
void SelfScene::MapTouched(int, int, int, INode* node) { BuildingTouched(node); }
