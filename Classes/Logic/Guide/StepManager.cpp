#include "Classes/Logic/Guide/StepManager.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/MagicTables.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Guide/GuideTiming.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/GameState.h"
#include "Classes/Logic/Object/RestoresScreens.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Net/NetCenter/GuideMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Globals.h"
#include "Classes/Platform/base/Guided.h"
#include "Classes/Platform/base/Screens.h"
#include "engine/base/Time.h"

namespace {

// Guides that begin without being offered or queued, in the order in which they are tried.
const std::vector<Guide> openingGuides = {Guide::Cartoon,     Guide::FirstBattle, Guide::FirstBattleEnd,
                                          Guide::HeroAltar,   Guide::HeroSite,    Guide::Barracks,
                                          Guide::DungenSub,   Guide::Name,        Guide::SevenDay,
                                          Guide::BuildingPet, Guide::SoulArms};

// Whether the guide waits until the player has had some minutes without one; see `StepManager::isResting`.
constexpr bool canWait(Guide guide) { return guide == Guide::BuildingPet || guide == Guide::SoulArms; }

// Game states in which `StepManager::Pause` does nothing.
constexpr int uninterruptedStates[] = {StateLoading,     StateRaid,         StateDungeon,
                                       StateGuildBoss,   StateArena,        StateLeague,
                                       StateDungeonHard, StateDungeonElite, StateUnchartedBoss,
                                       StateCampDungeon, StateFriendBattle, StateCampBoss};

// Guides to modes that open with battle power; see `UpdatePlayPower`.
constexpr std::pair<GameFeatureType, Guide> featureGuides[] = {
    {FeatureRacing, Guide::Racing},
    {FeatureDefensiveBattle, Guide::DefensiveBattle},
    {FeatureHeroFate, Guide::HeroFate},
    {FeatureTeamDungeon, Guide::TeamDungeon},
    {FeatureHeroBattle, Guide::HeroBattle},
    {FeatureWorldBoss, Guide::WorldBoss},
    {FeatureLeague, Guide::League},
    {FeatureMultiPve, Guide::MultiPve},
    {FeatureChampionship, Guide::HeroChampionship},
    {FeatureBestOfThree, Guide::Best3Start},
    {FeatureSandTable, Guide::SandTable},
};

// Spells, and the bit that says that the player has been told about them.
constexpr std::pair<uint16_t, Guide> spellNotices[] = {
    {Firecracker, Guide::SpellFirecracker},
    {HailOfPeas, Guide::SpellHail},
    {RunawayKettle, Guide::SpellKettle},
};

double quietUntil = 0;  // in milliseconds; see `keepQuietFor`

// The functions that `waitWhile` has added.
std::vector<std::function<bool()>>& urgentChecks() {
    static std::vector<std::function<bool()>> all;
    return all;
}

// The window with a reward for staying in the game would cover what the guide points at.
void closeOnlineAward() { Screens::close("OnlineAwardFrame"); }

}  // namespace

void GuideTiming::keepQuietFor(double seconds) { quietUntil = engine::Time::now() + seconds * 1'000; }

void GuideTiming::waitWhile(std::function<bool()> isUrgent) { urgentChecks().push_back(std::move(isUrgent)); }

bool GuideTiming::keepsWindowsOpen(Guide guide) {
    return std::ranges::count(openingGuides, guide) && !canWait(guide);
}

bool isGuided() { return StepManager::Instance()->IsRunning(); }

StepManager* StepManager::Instance() {
    static StepManager manager;
    return &manager;
}

StepManager::StepManager() {
    NC::AddListener(NC::BattlePower, [this] { UpdatePlayPower(); });
}

// --- The mask

// Sets which guides are finished. If the server has only the older form of the mask, or a damaged one, this
// sends it the mask that the game uses instead.
void StepManager::SetGuide(int64_t finished, int32_t older) {
    m_finished = finished;
    m_townGuidesQueued = false;
    if (finished == UnknownMask) {
        m_queue.clear();
        m_givenUp.clear();
        if (GuidePlay* guide = std::exchange(m_current, nullptr)) guide->Pause();
        return;
    }
    const bool isOlderForm = finished == 0 && older > 0;
    if (isOlderForm || !isMaskKnown()) {
        m_finished = isOlderForm ? older : 0;
        RequesUpdateGuide(m_finished);
    }
    queueTownGuides();
    UpdatePlayPower();
}

void StepManager::ResetAll() {
    m_pausing = false;
    m_restsSince.reset();
    quietUntil = 0;
    SetGuide(UnknownMask, 0);
}

// Once after each login, queues the guides for existing buildings. Does nothing until the mask and the
// buildings have arrived and the game is loaded.
void StepManager::queueTownGuides() {
    Player& player = *GetMainPlayer();
    const Building* centre = player.GetCityCenter();
    if (m_townGuidesQueued || !isMaskKnown() || !centre || gameState() <= StateLoading) return;
    m_townGuidesQueued = true;
    // If the lamp still has its first level, or there is no hero porch, the guide to both has to run again.
    if (centre->GetLvl() < 2 || !player.GetBuildingByBaseId(Houses::HeroPorch))
        ResetGuideSubStep(guideBit(Guide::HeroSite));
    std::vector<Building*> usable;  // collected first, since `BuildCompleted` can let a guide begin
    for (const auto& [id, building] : player.GetBuildingList())
        if (building->GetLvl() > 0 && building->IsIdle()) usable.push_back(building);
    constexpr bool quiet = true;
    for (Building* building : usable) BuildCompleted(building, quiet);
}

void StepManager::FinishGuide(int64_t guides) {
    if (isMaskKnown()) {
        if (IsGuideFinish(guides)) return;
        m_finished |= guides;
        RequesUpdateGuide(m_finished);
    }
    if (m_current && GetCurGuideSub() == guides) m_current = nullptr;
    checkStep();
}

void StepManager::ResetGuideSubStep(int64_t guides) {
    if (isMaskKnown()) m_finished &= ~guides;
}

// --- The running guide

int64_t StepManager::GetCurGuideSub() const { return m_current ? guideBit(m_current->guide()) : 0; }

bool StepManager::mayPause() {
    return !std::count(std::begin(uninterruptedStates), std::end(uninterruptedStates), gameState());
}

bool StepManager::Pause() {
    if (!mayPause()) return false;
    m_pausing = true;
    if (GuidePlay* guide = std::exchange(m_current, nullptr)) guide->Pause();
    m_pausing = false;
    return true;
}

void StepManager::rest() { m_restsSince = engine::Time::now(); }

bool StepManager::isResting() const {
    constexpr double restTime = 3 * 60'000.0;  // in milliseconds
    return m_restsSince && engine::Time::now() - *m_restsSince < restTime;
}

bool StepManager::IsPause() const { return m_pausing || Screens::isShown("ExitFrame"); }

void StepManager::gaveUp(GuidePlay* guide) {
    ended(guide);
    if (guide->guide() != Guide::None) m_givenUp.insert(guide->guide());
    g_bDoCheckNotify = true;  // the next guide can begin
}

// --- Beginning guides

bool StepManager::isMainCity() { return gameState() == StateMainCity && !Screens::isShown("TerritoryFrame"); }

bool StepManager::mayCheck() const { return GetMainPlayer()->IsLogined() && !IsPause() && isMaskKnown(); }

// Whether screens open again with the town, a window is open, or something urgent waits (`waitWhile`). A
// guide that `CheckGuideByFormShow` offers only waits for `keepQuietFor`.
bool StepManager::isPlayerBusy() const {
    if (m_offered) return engine::Time::now() < quietUntil;
    return restoresScreens() || (isMainCity() && Screens::isWindowOpen()) ||
           std::ranges::any_of(urgentChecks(), [](const auto& isUrgent) { return isUrgent(); });
}

// Begins the guide if it may begin now, and returns whether it has begun.
bool StepManager::begin(Guide guide) {
    if (g_bKeepQuiet || isPlayerBusy()) return false;
    GuidePlay* frame = Guides::find(guide);
    if (!frame || IsGuideFinish(guide) || m_givenUp.contains(guide) || !frame->CheckBegin()) return false;
    // Most guides have called `began` by now. Some have even finished.
    if (!m_current && frame->IsShow()) m_current = frame;
    return true;
}

// Begins the first of these guides that may begin now, and returns whether one has begun.
bool StepManager::beginFirst(const std::vector<Guide>& guides) {
    // The loop counts an index, since `begin` can add guides to the list.
    for (size_t i = 0; i < guides.size(); ++i) {
        if (isResting() && canWait(guides[i])) continue;
        const bool begun = begin(guides[i]);
        if (begun) closeOnlineAward();
        // `begin` may have begun a different guide, which is the current one then.
        if (begun || m_current) return true;
    }
    return false;
}

void StepManager::checkStep(bool mayLookAtQueue) {
    if (!mayCheck()) return;
    queueTownGuides();
    if (m_current) {
        m_current->CheckStep();
        if (m_current && m_current->IsFinish()) m_current = nullptr;
        return;
    }
    if (!beginFirst(openingGuides) && mayLookAtQueue && isMainCity() && !m_queue.empty())
        g_bDoCheckNotify = true;
}

void StepManager::checkDelayStep() {
    const bool isTownIdle = isMainCity() && !Screens::isWindowOpen() && !GetMainPlayer()->GetBattleRequest();
    if (!mayCheck() || m_current || !isTownIdle) return;
    for (const char* screen : {"InterludeFrame", "InterludeBattleFrame", "InterludeCloudFrame"})
        if (Screens::isShown(screen)) return;
    beginFirst(m_queue);
}

bool StepManager::CheckGuideByFormShow(Guide guide) {
    if (!GetMainPlayer()->IsLogined() || m_current) return false;
    const bool before = std::exchange(m_offered, true);  // calls can be nested
    const bool begun = begin(guide);
    m_offered = before;
    return begun;
}

void StepManager::PushGuideDelayCheck(Guide guide, bool beforeOthers) {
    if (IsGuideFinish(guide) || std::find(m_queue.begin(), m_queue.end(), guide) != m_queue.end()) return;
    g_bDoCheckNotify = true;
    m_queue.insert(beforeOthers ? m_queue.begin() : m_queue.end(), guide);
}

// --- Events that start guides

void StepManager::offerForBuilding(Guide guide) {
    if (IsGuideFinish(guide)) return;
    closeOnlineAward();
    PushGuideDelayCheck(guide);
}

// Announces the spells that the Spell Kitchen can make at its level, each once.
void StepManager::unlockSpells(const Building& kitchen) {
    const int64_t before = m_finished;
    for (auto [spell, notice] : spellNotices) {
        const T_MagicInfo* row = magicTables().GetMagicInfo(spell);
        if (!row || IsGuideFinish(notice) || kitchen.GetLvl() < row->BuildLevel) continue;
        m_finished |= guideBit(notice);
        spellUnlocked(spell);
    }
    if (m_finished != before) RequesUpdateGuide(m_finished);
}

void StepManager::BuildCompleted(Building* building, bool quiet) {
    if (!building || !isMaskKnown()) return;
    Player& player = *GetMainPlayer();
    // Whether `building` has the level from which the player can build this house, but he hasn't built it.
    const auto lacks = [&](uint16_t house, int fromLevel) {
        return building->GetLvl() >= fromLevel && !player.GetBuildingByBaseId(house);
    };
    switch (building->GetBaseID()) {
        case Houses::GreatLamp:
            if (lacks(Houses::ClubHouse, GuideTiming::ClubHouseFromLevel))
                PushGuideDelayCheck(Guide::BuildingConsortia);
            if (lacks(Houses::CarvedPost, GuideTiming::CarvedPostFromLevel))
                PushGuideDelayCheck(Guide::BuildingTotem);
            break;
        case Houses::SlingerTower:
            if (IsGuideFinish(Guide::TowerEvolution) || !player.CheckChangeBuilding(*building)) break;
            if (GuidePlay* guide = Guides::find(Guide::TowerEvolution)) guide->SetBuilding(building);
            offerForBuilding(Guide::TowerEvolution);
            break;
        case Houses::ContestGreen: offerForBuilding(Guide::Racing); break;
        case Houses::SpellKitchen: unlockSpells(*building); break;
        case Houses::ClubHouse: {
            const bool isInGuild = player.GetConsortiaMySelf().guildId >= 0;
            if (isInGuild)
                FinishGuide(Guide::JoinConsortia);
            else
                offerForBuilding(Guide::JoinConsortia);
            break;
        }
        case Houses::CarvedPost: offerForBuilding(Guide::HeroTotem); break;
        case Houses::EggLoft:
            // If a guide has built the Egg Loft, the one that explains it follows without a pause.
            if (!quiet) m_restsSince.reset();
            PushGuideDelayCheck(Guide::PetEgg);
            PushGuideDelayCheck(Guide::Pet);
            break;
        case Houses::FolkMoot: due(Guide::BuildingCamp); break;
        default: break;
    }
    if (!quiet) checkStep();
}

void StepManager::UpdatePlayPower() {
    if (!isMaskKnown()) return;
    for (auto [feature, guide] : featureGuides) {
        if (IsGuideFinish(guide) || !Player_Power::Instance()->IsFeatureOpen(feature)) continue;
        if (feature == FeatureChampionship)
            due(guide);  // depends on the season's phase, too
        else
            PushGuideDelayCheck(guide);
    }
}
