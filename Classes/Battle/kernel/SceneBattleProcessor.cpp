#include "Classes/Battle/kernel/SceneBattleProcessor.h"

#include <algorithm>

#include "Classes/Data/SharedRules.h"

namespace {
constexpr uint16_t NotBegun = 0xffff;
constexpr uint16_t LastFrame = 0xffff;
BattleOwner nobody;
}  // namespace

SceneBattleProcessor::SceneBattleProcessor(const BattleTables& tables, AStarWalk& walk, BattleOwner* owner)
    : Battle(tables, walk), m_owner(owner ? owner : &nobody), m_beginFrame(NotBegun) {}

void SceneBattleProcessor::setOwner(BattleOwner* owner) { m_owner = owner ? owner : &nobody; }

// --- The life of a battle

void SceneBattleProcessor::InitRegionInfo(const CBaseAreaInfo& area) {
    m_beginFrame = NotBegun;
    m_owner->ClearOperationData();
    region.InitRegionInfo(area);
}

void SceneBattleProcessor::StartBattle(E_Game_State mode) {
    NextRandomize();
    Reset();
    m_time = 0;
    m_mode = mode;
    tell(battle::Begins{mode});
    policy.BattleBegin();
    magic.EndBattle();
    walk.setMapHandler(&region.GetObstacle());
    operation.protectors = SceneBattleSwitcher::Instance()->IsProtectorAvailable(mode);
    BattleInit();
}

void SceneBattleProcessor::Reset() {
    m_mode = StateNone;
    m_frame = 0;
    m_finishing = 0;
    m_countedHP = m_destroyedHP = 0;
    m_mainBuildingFell = false;
    m_shots.clear();
    m_robbedMoney.clear();
    m_robbedCrystal.clear();
    m_owner->InitFinishFlag();
}

void SceneBattleProcessor::Run() {
    if (IsEnd() || m_frame == LastFrame) return;
    NextRandomize();
    ++m_frame;
    m_time = battle::frameEnd(m_frame);
    tell(battle::Frame{m_frame, m_time});
    policy.ClearDeletedNode();

    const bool finishing = m_finishing > 0, thinks = !finishing && m_frame % AIFrames == 0;
    if (thinks) m_owner->CheckMagicTouch();
    m_owner->AddFPS();

    region.Walk();
    BarbetteFly();
    BarbetteCallBack();
    if (thinks) Process();

    m_owner->SendFPS();
    m_owner->CheckFinishFlag();
    if (finishing) HumanBattleStop();
}

void SceneBattleProcessor::Process() {
    policy.ClearAlertFoeman();
    TrapBomb();
    FortificationAI();
    // Chance decides whether the defender's soldiers or his heroes act first. The attackers act between them.
    if (walk.randGet(2)) {
        BarrackAlert();
        AttackerAI();
        HeroAlert();
    } else {
        HeroAlert();
        AttackerAI();
        BarrackAlert();
    }
    PetRun();
    magic.Update();
    if (policy.DealDeletedObject(m_frame)) AttackerNone();
    if (isOver()) m_finishing = 1;
}

bool SceneBattleProcessor::isOver() {
    const bool buildings = policy.GetBuildingNum(CampDefender) > 0;
    const bool defenders = policy.GetObjectNum(CampDefender), attackers = policy.GetObjectNum(CampAttacker);
    // Whether all waves have come and no attacker is left. First adds the next wave if it is due, since its
    // monsters count.
    auto repelled = [this] { return m_owner->addDueWave(m_frame) && !policy.GetObjectNum(CampAttacker); };
    switch (state().rules.end) {
        case BattleEnd::ByMode: return false;
        case BattleEnd::NoBuildings: return !buildings;
        case BattleEnd::OneSideGone: return !attackers || !defenders;
        case BattleEnd::NoDefenders: return !defenders;
        case BattleEnd::NothingStands: return !buildings && !defenders;
        case BattleEnd::NoBuildingsWaves: return !buildings || repelled();
        case BattleEnd::NothingStandsWaves: return (!buildings && !defenders) || repelled();
    }
    return false;
}

// Units walk on and shells land for a moment, so that the end can be seen.
void SceneBattleProcessor::HumanBattleStop() {
    constexpr int LastFrames = 10;  // a third of a second
    if (++m_finishing <= LastFrames) return;
    switch (state().rules.finish) {
        case BattleFinish::Attack: m_owner->FinishAttack(); break;
        case BattleFinish::Watch: m_owner->RequestFinishBattle(); break;
        case BattleFinish::Flame: m_owner->FlameBattleEnd(!policy.GetObjectNum(CampDefender)); break;
    }
    EndBattle();
}

int SceneBattleProcessor::EndBattle() {
    tell(battle::Ends{m_mode});
    magic.EndBattle();
    policy.BattleCompleted();
    operation.BattleCompleted();
    region.ClearRegionInfo();
    Reset();
    m_plunderScale = 0;
    m_leagueAttack = m_leagueHP = 0;
    return GetBattleTimeMS();  // `Reset` doesn't change the battle's time
}

// --- Time

void SceneBattleProcessor::SetBattleBegin() {
    // After this frame the clock runs even if the attacker hasn't acted.
    constexpr uint16_t LatestBegin = LookAroundSeconds * battle::FramesASecond;
    if (m_beginFrame == NotBegun) m_beginFrame = std::min(m_frame, LatestBegin);
}

int SceneBattleProcessor::GetBattleTimeMS() const {
    constexpr int LookAroundMS = LookAroundSeconds * 1'000;
    if (m_beginFrame == NotBegun) return std::max(int(m_time) - LookAroundMS, 0);
    return int(m_time) - int(battle::frameEnd(m_beginFrame));
}

// --- Units. Only some of these functions change the random seed. It has to stay so, as all devices do the
// same.

CBaseBuilding* SceneBattleProcessor::PushDungeonBuilding(const EctypeBuilding& entry, GameObject* shown) {
    return region.PushDefenderBuilding(entry, shown);
}

CBaseSoldier* SceneBattleProcessor::PushSoldier(uint16_t barracks, uint16_t id, uint8_t level,
                                                GameObject* shown) {
    NextRandomize();
    return region.PushSoldier(barracks, id, level, shown);
}

CBaseSoldier* SceneBattleProcessor::PushQZHero(const QZ_Hero_Data& data, GameObject* shown) {
    NextRandomize();
    SetBattleBegin();
    return region.PushAttackerHero(data, shown);
}

CBaseSoldier* SceneBattleProcessor::PushDefenderHero(const QZ_Hero_Data& data, GameObject* shown) {
    NextRandomize();
    return region.PushDefenderHero(data, shown);
}

CBaseSoldier* SceneBattleProcessor::PushHeroBindBuild(const QZ_Hero_Data& data, GameObject* shown) {
    return region.PushHeroBindBuild(data, shown);
}

CBaseSoldier* SceneBattleProcessor::PushProtector(const QZ_Hero_Data& data, E_Game_Camp_State camp,
                                                  GameObject* shown) {
    CBaseSoldier* protector = region.PushProtector(data, shown, camp);
    if (protector && !IsEnd()) ProtectorInit(*protector);
    return protector;
}

CBaseSoldier* SceneBattleProcessor::CreateHero(const QZ_Hero_Data& data, GameObject* shown,
                                               CBaseObject* beside, E_Game_Camp_State camp) {
    if (beside && !shown) shown = m_owner->ShowSummoned(data, *beside);
    CBaseSoldier* hero = region.CreateHero(data, shown, camp);
    if (!hero) return nullptr;
    if (beside) {
        const battle::Point cell = region.stage.GetNodeCellPostion(*beside);
        hero->setPosition(region.stage.GetRandomPositionByCell(int(cell.x), int(cell.y)));
        hero->direction = beside->direction;
    }
    HeroInit(*hero, Joins);
    magic.HeroCastTalent(*hero, OnEntering);
    return hero;
}

CBaseSoldier* SceneBattleProcessor::CreatePet(const QZ_Hero_Data& data, E_Game_Camp_State camp,
                                              GameObject* shown) {
    CBaseSoldier* pet = region.CreatePet(data, shown, camp);
    if (!pet || IsEnd()) return pet;
    HeroInit(*pet, Joins);
    magic.HeroCastTalent(*pet, OnEntering);
    return pet;
}

void SceneBattleProcessor::AddAttackerSoldier(CBaseSoldier& soldier) {
    SoldierInit(soldier, CampAttacker);
    AttackerTargetTo(soldier);
    SetBattleBegin();
}

void SceneBattleProcessor::AddAttackerHero(CBaseSoldier& hero) {
    HeroInit(hero, Joins);
    magic.HeroCastTalent(hero, OnEntering);
    AttackerTargetTo(hero);
    SetBattleBegin();
}

void SceneBattleProcessor::ClearBattleObject(E_Game_Camp_State camp) {
    policy.ClearBattleVar(camp);
    NextRandomize();
}
