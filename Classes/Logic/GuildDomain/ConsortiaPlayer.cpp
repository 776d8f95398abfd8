#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/StaticDB_Consortia.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/GameStateMgr.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/Guild/GuildNews.h"
#include "Classes/Logic/GuildDomain/DomainJobs.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Object/ChoiceSound.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/HeroSpec.h"
#include "Classes/Logic/Player/Owners.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/ConsortiaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Logic/scene/life/GameAIManager.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Platform/base/Interlude.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "engine/scene/Scheduler.h"

using DomainJobs::isInDomain;

namespace {

// Screens that `ReturnHome` closes.
constexpr const char* screens[] = {"CD_MainFrame",
                                   "CD_BuildingFrame",
                                   "ConsortiaResearchFrame",
                                   "ConsortiaActivityFrame",
                                   "CD_BuildingShopFrame",
                                   "CD_GuildDefendFrame",
                                   "CD_HeroFrame",
                                   "CD_HeroRecruitFrame",
                                   "CD_HeroPromotionFrame",
                                   "CD_HeroSiteFrame",
                                   "ConsortiaWelfareHouseFrame",
                                   "ConsortiaShopFrame",
                                   "MyConsortiaFrame",
                                   "PayAlertFrame"};

// Returns what the hero needs for his next star; null if he can't get one at his level.
const GuildDonateHeroStarConfig* nextStarOf(const Hero& hero) {
    return StaticDB_Consortia::Instance()->GetGuildDonateHeroStarConfig(uint16_t(hero.GetLvl()));
}

}  // namespace

ConsortiaPlayer* GetConsortiaPlayer() { return ConsortiaPlayer::Instance(); }

ConsortiaPlayer* ConsortiaPlayer::Instance() {
    static auto* player = new ConsortiaPlayer;
    return player;
}

bool ConsortiaPlayer::isOpen() const { return isInDomain() && m_state == Runs; }

ConsortiaScene* ConsortiaPlayer::scene() const {
    return SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild);
}

// --- Entering and leaving

void ConsortiaPlayer::GoToDomain(const MSG_RESP_CONSORTIAMYSELF& guild, const char* screen) {
    if (guild.guildId < 0 || isInDomain()) return;
    m_screenToOpen = screen;
    SetUserId(guild.userId);
    SetConsortiaMySelf(guild);
    constexpr int untilNoAnswerIsExpected = 0;
    constexpr bool fadesIn = false;
    Interlude::show(untilNoAnswerIsExpected, nullptr, fadesIn);  // its button leads home
    m_guildHeroes = playerDomain->guildHeroes();
    m_records.clear();  // the server's answer fills them
    beginLoading();
    engine::Scheduler::schedule(engine::bind(this, &ConsortiaPlayer::loadFrame));
    RequestDomainBuildingInfo(guild.guildId);
    GameLogic::Instance()->SetGameState(StateGuildDomain);
}

void ConsortiaPlayer::ReturnHome() {
    if (!isInDomain()) return;
    for (const char* screen : screens) Screens::close(screen);
    defence.ClearGuildDefendBattle();
    Interlude::hide();
    GameLogic::Instance()->SetGameState(StateMainCity);
    GameAIManager::Instance()->setCurrHome(GetMainPlayer());
}

bool ConsortiaPlayer::OnEnterBackground() {
    if (m_state != Runs) return false;
    ResetAll();
    m_state = InBackground;
    return true;
}

// Loads everything at once, since the player returns to a domain that he has already seen.
bool ConsortiaPlayer::OnEnterForeground() {
    if (m_state != InBackground) return false;
    SetUserId(GetMainPlayer()->GetUserId());
    SetConsortiaMySelf(Guild::record());
    m_guildHeroes = playerDomain->guildHeroes();
    m_records = playerDomain->GetDomainBuildingData();
    beginLoading();
    constexpr int mostCalls = 100'000;  // without any building, loading would never end
    bool loaded = false;
    for (int calls = 0; calls < mostCalls && !loaded; ++calls) loaded = load();
    _loadComplete();
    return true;
}

void ConsortiaPlayer::ResetAll() {
    engine::Scheduler::unschedule(engine::bind(this, &ConsortiaPlayer::loadFrame));
    engine::Scheduler::unschedule(engine::bind(this, &ConsortiaPlayer::sendMoves));
    SceneManager::GetInstance()->DeleteScene(SceneKind::Guild);
    PlayerBase::ResetAll();
    m_state = Idle;
    m_step = LoadEnds;
    m_guildHeroes.clear();
    m_records.clear();
    m_moves.clear();
    defence.stopWaiting();
}

// --- Loading

void ConsortiaPlayer::beginLoading() {
    m_state = Loads;
    m_step = Tables;
    m_counter = 0;
}

// If the player is in another mode meanwhile, loading continues when he is back.
void ConsortiaPlayer::loadFrame(float) {
    if (!isInDomain()) return;
    // If the player has closed the loading screen before the buildings arrived, he returns to his town.
    if (m_step >= Houses && !Screens::isShown("InterludeFrame")) return ReturnHome();
    if (load()) _loadComplete();
}

bool ConsortiaPlayer::load() {
    if (!continueStep()) return false;
    m_counter = 0;
    return ++m_step == LoadEnds;
}

bool ConsortiaPlayer::continueStep() {
    constexpr int framesBehindCurtain = 9;
    switch (LoadSetup(m_step)) {
        case Tables: return StaticDB_Consortia::Instance()->InitData(m_counter);
        case Curtain: return ++m_counter > framesBehindCurtain;
        case Houses:
            if (m_records.empty()) return false;  // the server has not answered yet
            for (const auto& guildHero : m_guildHeroes) addGuildHero(guildHero);
            for (const auto& house : m_records) addHouse(house);
            return true;
        case Screen: Screens::show("CD_MainFrame"); return true;
        case LoadEnds: break;
    }
    return true;
}

void ConsortiaPlayer::addGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& record) {
    Hero* hero = HeroSpec{.kind = knownHero(record.hero),
                          .id = record.id,
                          .exp = uint32_t(record.experience),
                          .skillExp = record.skillExperience,
                          .talent = record.talent,
                          .site = record.site}
                     .make();
    if (!hero) return;
    hero->guildStar = int32_t(record.starPoints);
    AddHero(hero);
}

void ConsortiaPlayer::fill(Building& building, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record) {
    building.SetPos(record.x, record.y);
    building.SetLvl(uint8_t(record.level + 1));
    building.SetWorkTime(std::max(record.seconds, 0));
    building.SetStored(record.value);
}

Building* ConsortiaPlayer::makeBuilding(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record) {
    auto* building =
        static_cast<Building*>(GameObjectManager::Instance()->CreateObject(ObjectBuilding, record.baseId()));
    if (!building) return nullptr;
    building->SetID(record.id);
    fill(*building, record);
    return building;
}

void ConsortiaPlayer::addHouse(const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record) {
    constexpr bool addToScene = true;
    Building* building = makeBuilding(record);
    if (building && !_addBuilding(building, addToScene))
        GameObjectManager::Instance()->DestoryObject(building);
}

void ConsortiaPlayer::_loadComplete() {
    engine::Scheduler::unschedule(engine::bind(this, &ConsortiaPlayer::loadFrame));
    m_state = Runs;
    Interlude::hide();
    UpdateConsortiaBuilding();
    if (scene())
        for (auto [id, building] : GetBuildingList()) scene()->UpdateHeroSiteSpace(building);
    opened();
    GameAIManager::Instance()->setCurrHome(this);
    if (const char* screen = std::exchange(m_screenToOpen, nullptr)) Screens::show(screen);
}

// --- Changes by members of the guild

void ConsortiaPlayer::SetConsortiaMySelf(const MSG_RESP_CONSORTIAMYSELF& guild) {
    PlayerBase::SetConsortiaMySelf(guild);
    if (m_state != Runs) return;
    guildChanged();
}

void ConsortiaPlayer::RespOperateBuild(uint8_t operation, const MSG_RESP_DOMAIN_BUILDINFO_TEMP& record,
                                       bool last) {
    if (!isOpen()) return;
    Building* building = GetBuilding(record.id);
    if (building) {
        const int level = building->GetLvl();
        const bool moved = building->GetX() != record.x || building->GetY() != record.y;
        fill(*building, record);
        if (operation == DomainMoved && moved && building->GetNode() && scene())
            scene()->ReplaceNode(building);
        if (building->IsIdle() && building->GetLvl() != level) _respBuildCompleted(building);
    } else {
        addHouse(record);
        building = GetBuilding(record.id);
        if (building && building->IsIdle()) _respBuildCompleted(building);
    }
    if (building && scene()) scene()->UpdateBuildingProgress(building);
    if (!last) return;
    houseChanged(record.id);
    if (building && building == GetPickedObject()) choiceChanged(AtOnce);
}

void ConsortiaPlayer::_respBuildCompleted(Building* building) {
    if (!scene()) return;
    if (building->GetNode()) scene()->ReplaceBuilding(building, building->GetNode());
    scene()->RefreshSelectedStatus(building);
    // After a new wall, the player can place the next one at once.
    const uint16_t baseId = building->GetBaseID();
    const bool isNewWall = building->isA(HouseKind::HedgeWall) && building->GetLvl() == 1;
    if (isNewWall && Guild::HaveConsortiaAuthority(ConsortiaOpt::Build) &&
        GetBuildingNumByID(baseId) < GetBuildingMaxNumByID(baseId))
        scene()->continueWall(*building);
    scene()->UpdateHeroSiteSpace(building);
}

void ConsortiaPlayer::Server_RespUpgradeWall(const MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST& m) {
    if (!isOpen() || !scene()) return;
    std::vector<Building*> upgraded;
    for (const auto& entry : Message::entries(m.buildings, m.count)) {
        Building* building = GetBuilding(entry.id);
        if (!building || !building->GetBuildInfo()) continue;
        building->SetWorkTime(0);
        if (building->GetLvl() < building->GetBuildInfo()->Levels.size())
            building->SetLvl(uint8_t(building->GetLvl() + 1));
        upgraded.push_back(building);
    }
    if (upgraded.empty()) return;
    // For the player who has upgraded them, the row of walls stays selected.
    if (m.userId == GetMainPlayer()->GetUserId()) return scene()->ReplaceBatchBuilding(upgraded);
    for (Building* building : upgraded)
        if (building->GetNode()) scene()->ReplaceBuilding(building, building->GetNode());
}

void ConsortiaPlayer::update(float seconds) {
    if (!isInDomain()) return;
    for (auto [id, building] : GetBuildingList()) {
        building->Update(seconds);
        if (m_state != Runs) continue;
        if (!building->IsIdle() && building->GetWorkTime() <= 0) {
            building->SetWorkTime(0);  // makes it idle, so that the result is requested only once
            RequestDomainCheckBuilding(id);
        }
        if (scene()) scene()->UpdateBuildingProgress(building);
    }
    if (m_state == Runs) ticked();
}

// --- Building

void ConsortiaPlayer::CreateBuilding(uint16_t baseId) {
    if (isInDomain() && scene()) scene()->TestAddBuilding(baseId);
}

void ConsortiaPlayer::PickUpGameObject(GameObject* object, bool wholeRow) {
    PlayerBase::PickUpGameObject(object, wholeRow);
    choiceChanged(Animated);
    playChoiceSound(object);
}

bool ConsortiaPlayer::CheckBuildMove(int32_t id) const {
    return Guild::HaveConsortiaAuthority(ConsortiaOpt::MoveBuildings) && PlayerBase::CheckBuildMove(id);
}

// Buildings that were moved in the same frame are sent together, in the next one.
void ConsortiaPlayer::MoveEndGameObject(GameObject* object, uint16_t x, uint16_t y) {
    if (!object || object->GetType() != ObjectBuilding) return;
    if (m_moves.empty()) engine::Scheduler::schedule(engine::bind(this, &ConsortiaPlayer::sendMoves));
    m_moves.push_back({object->GetID(), x, y});
}

void ConsortiaPlayer::sendMoves(float) {
    engine::Scheduler::unschedule(engine::bind(this, &ConsortiaPlayer::sendMoves));
    const std::vector<BuildingMoveData> moves = std::exchange(m_moves, {});
    if (!isInDomain()) return;
    std::vector<DomainPlace> places;
    for (const BuildingMoveData& move : moves) {
        Building* building = GetBuilding(move.building);
        if (!building) continue;
        // A single building that was put back isn't sent. In a row, it is sent with the others.
        const bool stays = building->GetX() == move.x && building->GetY() == move.y;
        if (stays && moves.size() == 1) return;
        building->SetPos(move.x, move.y);
        places.push_back({.building = move.building, .x = move.x, .y = move.y});
    }
    if (places.size() == 1)
        RequestDomainMovebuild(places[0].building, places[0].x, places[0].y);
    else
        RequestDomainBuildBatchUpdate(DomainMoved, places);
}

void ConsortiaPlayer::MoveNodeByBuilding(Building* building) {
    INode* node = building ? building->GetNode() : nullptr;
    if (!node || !scene()) return;
    constexpr float seconds = 0.2f;
    constexpr bool wholeRow = false;
    scene()->deselect();
    scene()->map()->CameraMoveTo(int(node->getPositionX()), int(node->getPositionY()), seconds);
    PlayerBase::PickUpGameObject(building, wholeRow);  // without the sound and animation of a tap
    if (CheckBuildMove(building->GetID())) scene()->MoveNode(node);
    choiceChanged(AtOnce);
}

int ConsortiaPlayer::GetLimitLvl(uint16_t baseId) const {
    const T_BuildInfo* hall = buildingTables().GetBuildInfo(ClubHouses::ClubHall);
    if (!hall) return 0;
    for (const T_BuildLvlInfo& level : hall->Levels)
        if (level.BuildingNum.contains(baseId)) return level.Lvl;
    return 0;
}

int ConsortiaPlayer::laboratoryLevel() const {
    const Building* house = isInDomain() ? GetBuildingByBaseIdMaxLvl(ClubHouses::TinkerRoom) : nullptr;
    return house ? house->GetLvl() : 0;
}

bool ConsortiaPlayer::sells(int shopLevel) const {
    const Building* shop = GetBuildingByBaseIdMaxLvl(ClubHouses::ClubShop);
    return shop && shop->GetLvl() >= shopLevel;
}

// --- Heroes of the guild

void ConsortiaPlayer::UpdateGuildHero(const MSG_RESP_GUILD_HERO_INFO_TEMP& record) {
    if (!isInDomain()) return;
    if (Hero* hero = GetHeroById(record.id)) {
        hero->SetBaseID(knownHero(record.hero));
        hero->SetExp(record.experience);
        hero->SetSkillExp(record.skillExperience);
        hero->guildStar = int32_t(record.starPoints);
        hero->SetTalentID(record.talent);
        hero->site = record.site;
    } else {
        addGuildHero(record);
    }
    guildHeroChanged();
}

void ConsortiaPlayer::MyRequestSetGuildHeroBase(int32_t building, const Hero* hero) {
    if (!hero) return RequestSetGuildHeroBase(building, MSG_REQUEST_SET_GUILD_HERO_BASE::Nobody);
    if (!hero->site) RequestSetGuildHeroBase(building, hero->GetID());
}

void ConsortiaPlayer::RespSetGuildHeroBase(int32_t id, uint32_t hero, bool last) {
    Building* building = isOpen() ? GetBuilding(id) : nullptr;
    if (!building) return;
    _bindHeroBase(building, GetHeroById(hero));
    if (!last) return;
    sitesChanged();
    if (scene()) scene()->UpdateHeroSiteSpace(building);
}

bool ConsortiaPlayer::hasGuildHero(uint16_t family) const {
    const auto& heroes = GetHeroList();
    return std::any_of(heroes.begin(), heroes.end(), [=](const auto& entry) {
        return entry.second->GetHeroInfo() && entry.second->GetHeroInfo()->Mark == family;
    });
}

bool ConsortiaPlayer::IsCanPromotion(const Hero& hero) {
    const GuildDonateHeroStarConfig* star = nextStarOf(hero);
    return hero.IsCanPromotionOnly() && star && hero.guildStar >= star->NeedExp;
}

bool ConsortiaPlayer::IsCanDonateStar(const Hero& hero) {
    const GuildDonateHeroStarConfig* star = nextStarOf(hero);
    return hero.IsCanPromotionOnly() && star && hero.guildStar < star->NeedExp;
}

bool ConsortiaPlayer::IsSkillExpFull(const Hero& hero) {
    return hero.GetSkillLvl() >= StaticDB_Consortia::Instance()->skillLevels();
}

bool ConsortiaPlayer::IsExpFull(const Hero& hero) {
    const T_HeroInfo* row = hero.GetHeroInfo();
    return row && row->NextID == 0 && int(hero.GetLvl()) >= row->MaxLvl;
}

// --- Installation

void InstallConsortiaPlayer() {
    ConsortiaPlayer* player = GetConsortiaPlayer();
    Owners::on(OwnerKind::Guild, player);
    Shortcuts::on("Player::GoToConsortiaDomain", [player](const ScreenTarget&) {
        if (Guild::record().guildId < 0 || isInDomain()) return false;
        player->GoToDomain(Guild::record());
        return true;
    });
    GuildNews::onRecord([player] {
        if (isInDomain()) player->SetConsortiaMySelf(Guild::record());
    });
    GameStateMgr::onPush([player](int left, int) {
        if (left == StateGuildDomain) player->OnEnterBackground();
    });
    GameLogic::onSwitch([player](const GameStateInfo&, const GameStateInfo& to) {
        if (to.state == StateGuildDomain) player->OnEnterForeground();
        // The player can also leave without `ReturnHome` or `onPush`, as for a practice battle with a friend.
        if (to.state != StateGuildDomain) Screens::close("CD_MainFrame");
    });
    // If the player was removed from the guild meanwhile, he returns to his town.
    GameStateMgr::onPop([player](int, int entered) {
        if (entered == StateGuildDomain && !Guild::isMember()) player->ReturnHome();
    });
    player->defence.install();
}
