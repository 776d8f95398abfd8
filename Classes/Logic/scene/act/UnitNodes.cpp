// Makes the figures of heroes, soldiers and buildings from their ids.
#include <algorithm>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Object/Soldier.h"
#include "Classes/Logic/scene/act/ActionPlayer.h"
#include "Classes/Logic/scene/map/ShadowBase.h"
#include "Classes/Logic/scene/map/SideRings.h"
#include "Classes/Logic/scene/node/NodeInfo.h"
#include "Classes/Logic/scene/node/NodeManager.h"
#include "Classes/Platform/base/Globals.h"

using namespace engine;

namespace {

// Added to a kind, they give the node id of its figure.
constexpr int HeroFigures = 10000, GuildFigures = 61000;
constexpr int FirstPet = 40001, LastPet = 49999;  // ids in the table of heroes

constexpr int OwnClothes = 1, EnemyClothes = 101;  // levels of soldiers' figures

// Nodes that glow at a hero. `OfQuality` and `OfPets` have a status for each quality.
enum Glow { OfQuality = 20159, Awakened = 20370, AwakenedAgain = 20400, OfPets = 2254 };
constexpr int GlowTag = 230;  // tag of a glow that `ShowSide` replaces by a ring

// Adds a glow to a hero, larger for heroes who are larger than usual.
void addGlowNode(INode* hero, int glow, int status, int z, int tag = -1) {
    INode* node = NodeManager::GetInstance()->GetNode(glow);
    if (!node || !hero->GetNodeInfo()) return;
    const float own = NodeManager::GetInstance()->inverseScale();  // undoes the hero's scale
    constexpr float usualShadow = 90;
    const float size = std::max(1.f, float(hero->GetNodeInfo()->shadowSize) / usualShadow);
    node->setScale(node->getScale() * own * size);
    node->PlayWithoutMap();
    node->Play(status);
    hero->addChild(node, z, tag);
}

void addGlow(INode* node, const T_HeroInfo& row) {
    constexpr int below = -1, above = 100;  // drawing orders
    const bool isPet = row.Id >= FirstPet && row.Id <= LastPet;
    if (row.Awake != 0) {
        constexpr int onlyStatus = 0;
        addGlowNode(node, row.Awake == 1 ? Awakened : AwakenedAgain, onlyStatus, below, GlowTag);
    } else if (row.Quality > QualityPurple) {
        return;
    } else if (isPet) {
        addGlowNode(node, OfPets, row.Quality - QualityBlue, below);  // green pets have no glow
    } else {
        constexpr int sparks = 100;  // added to a quality, it gives the status of the sparks over the hero
        if (!g_bLowConfig) addGlowNode(node, OfQuality, row.Quality, below, GlowTag);
        addGlowNode(node, OfQuality, row.Quality + sparks, above);
    }
}

}  // namespace

// Most heroes have the figure with their own number. The other ids follow the rules by which the files of
// figures are numbered.
int ActionPlayer::GetRealHoroId(int hero, int& level) {
    level = 1;
    if (hero >= FirstPet) return HeroFigures + hero + 20000;
    if (hero <= 3000 || hero == 40000) return HeroFigures + hero;
    // Ids from 5001 and from 7001 have the same figures as those from 1.
    if (hero > 5000 && hero <= 7000) return HeroFigures + hero - 5000;
    if (hero > 7000 && hero < 10000) return HeroFigures + hero - 7000;
    if (hero > 10000 && hero < 30000) {  // heroes in other clothes, which are level 2 of their figures
        level = 2;
        return HeroFigures + hero % 1000 + (hero / 1000 % 2 ? 1000 : 0);
    }
    return HeroFigures + hero + 40000;
}

// Makes the attack animation faster if it is longer than the hero's attack interval in the table.
static void fitAttack(const INode* node, const T_HeroInfo& row) {
    NodeManager::GetInstance()->FitStatus(node, ActionAttack, float(row.Attack_Speed) / 1000);
}

INode* ActionPlayer::GetHeroNode(const Hero* hero, bool glow) {
    return hero ? GetHeroNodeByHeroBaseId(hero->GetBaseID(), glow) : nullptr;
}

INode* ActionPlayer::GetHeroNodeByHeroBaseId(int hero, bool glow) {
    int level = 1;
    const int figure = GetRealHoroId(hero, level);
    INode* node = NodeManager::GetInstance()->GetNode(figure, level);
    const T_HeroInfo* row = heroTables().GetHeroInfo(uint16_t(hero));
    if (!node || !row) return nullptr;
    fitAttack(node, *row);
    if (glow) addGlow(node, *row);
    return node;
}

void ActionPlayer::UpdateHeroId(INode* node, int hero) {
    int level = 1;
    const int figure = GetRealHoroId(hero, level);
    if (!node || !NodeManager::GetInstance()->UpdateNodeId(node, figure, level)) return;
    if (const T_HeroInfo* row = heroTables().GetHeroInfo(uint16_t(hero))) fitAttack(node, *row);
    ResumeMove(node);
}

INode* ActionPlayer::GetSoldierNode(const Soldier* soldier, int level) {
    return soldier ? NodeManager::GetInstance()->GetNode(SoldierFigures + soldier->GetBaseID(), level)
                   : nullptr;
}

void ActionPlayer::preloadHero(int hero) {
    int level = 1;
    const int figure = GetRealHoroId(hero, level);
    NodeManager::GetInstance()->preload(figure, level);
}

void ActionPlayer::preloadSoldier(int kind, bool own) {
    NodeManager::GetInstance()->preload(SoldierFigures + kind, own ? OwnClothes : EnemyClothes);
}

void ActionPlayer::ShowSide(INode* node, bool own) {
    SideRings::give(node, own);
    if (Node* glow = node->findChild(GlowTag)) glow->setVisible(false);
    const NodeInfo* info = node->GetNodeInfo();
    const int clothes = own ? OwnClothes : EnemyClothes;
    const bool isSoldier = info && info->id / 100 == SoldierFigures / 100;
    if (!isSoldier || info->level == clothes) return;
    if (NodeManager::GetInstance()->UpdateNodeId(node, info->id, clothes)) ResumeMove(node);
}

INode* ActionPlayer::GetConsortiaBuilding(int building, int level) {
    return NodeManager::GetInstance()->GetNode(GuildFigures + building, level);
}

Node* ActionPlayer::GetNodeWithShadow(int id, int level) {
    INode* node = NodeManager::GetInstance()->GetNode(id, level);
    if (!node) return nullptr;
    node->PlayWithoutMap();
    node->Play(0);
    Node* both = Node::create();
    auto* shadow = autoreleased(new ShadowBase);
    shadow->AddShadow(node);
    both->addChild(shadow);
    both->addChild(node);
    return both;
}

int ActionPlayer::GetProtectorLevel(const INode* node) {
    const auto* object = node ? static_cast<const GameObject*>(node->GetData()) : nullptr;
    return object && object->GetType() == ObjectHero ? static_cast<const Hero*>(object)->GetProtectorLv() : 0;
}
