#include "Classes/Logic/HeroFate/Player_HeroFate.h"

#include <algorithm>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Object/HeroBonuses.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Net/HeroFateRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroFateMessages.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"

namespace {
enum : uint32_t { TextSkillLevel = 123016 };
}

Player_HeroFate* Player_HeroFate::Instance() {
    static Player_HeroFate fates;
    return &fates;
}

void Player_HeroFate::Clear() {
    m_fates.clear();
    m_rewards.clear();
    m_rewardAsked.release();
}

const SingleHeroFateInfo* Player_HeroFate::GetSingleHeroFateInfo(uint16_t mark) const {
    auto fate = m_fates.find(mark);
    return fate == m_fates.end() ? nullptr : &fate->second;
}

uint8_t Player_HeroFate::GetHeroFateLv(uint16_t mark) const {
    auto fate = m_fates.find(mark);
    return fate == m_fates.end() ? uint8_t(0) : fate->second.level;
}

int32_t Player_HeroFate::GetFateMapReward(uint8_t map) const {
    auto reward = m_rewards.find(map);
    return reward == m_rewards.end() ? -1 : reward->second;
}

uint16_t Player_HeroFate::keep(const SingleHeroFateInfo& fate) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(fate.hero);
    if (!hero) return 0;
    m_fates[hero->Mark] = fate;
    return hero->Mark;
}

void Player_HeroFate::strengthen(uint16_t mark) const {
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (hero->GetHeroInfo() && hero->GetHeroInfo()->Mark == mark) hero->SetFateLvl(GetHeroFateLv(mark));
}

void Player_HeroFate::Server_RespHeroFateInfo(const MSG_RESP_HEROFATE_INFO& m) {
    if (m.page == 1) Clear();
    for (const SingleHeroFateInfo& fate : Message::entries(m.fates, m.fateCount)) keep(fate);
    for (auto map : Message::entries(m.maps, m.mapCount)) m_rewards[map.map] = map.reward;
    if (m.page == m.pages)
        for (const auto& [mark, fate] : m_fates) strengthen(mark);
}

void Player_HeroFate::Server_RespHeroFateUpdate(const MSG_RESP_HEROFATE_UPDATE& m) {
    // For `OneMap`, MSG_RESP_HEROFATE_MAP_REWARD updates the screens.
    if (m.kind == m.OneMap) m_rewards[m.map] = m.reward;
    if (m.kind != m.OneFate) return;
    if (uint16_t mark = keep(m.fate)) strengthen(mark);
    changed();
    StepManager::Instance()->checkStep(true);
}

// The new level itself is stored when MSG_RESP_HEROFATE_UPDATE arrives.
void Player_HeroFate::Server_RespHeroFateUpgrade(const MSG_RESP_HEROFATE_UPGRADE& m) {
    const T_HeroInfo* hero = heroTables().GetHeroInfo(m.hero);
    const auto* levels = hero ? heroFateTables().GetHeroFateLvVec(hero->Mark) : nullptr;
    const T_HeroFateLvInfo* level = levels ? levelRow(*levels, m.level) : nullptr;
    // A higher skill level of a hero also makes the tower with him stronger.
    if (m.result == m.Done && level && level->Type == T_HeroFateLvInfo::SkillLevels)
        for (auto [id, owned] : GetMainPlayer()->GetHeroList()) {
            if (!owned->GetHeroInfo() || owned->GetHeroInfo()->Mark != hero->Mark) continue;
            if (Building* tower = GetMainPlayer()->GetBuilding(owned->tower))
                GetMainPlayer()->_reFlashBuildingBindHeros(tower);
        }
    raised(m);
    StepManager::Instance()->checkStep(true);
}

// --- Maps

std::vector<uint8_t> Player_HeroFate::maps() {
    std::vector<uint8_t> maps;
    for (int id = 1; id <= UINT8_MAX; ++id)
        if (heroFateTables().GetHeroFateMapInfo(uint8_t(id))) maps.push_back(uint8_t(id));
    return maps;
}

int Player_HeroFate::openMaps() {
    int open = 0;
    for (int id = 0; id <= UINT8_MAX; ++id) open += heroFateTables().IsHeroFateMapOpen(uint8_t(id));
    return open;
}

std::vector<uint16_t> Player_HeroFate::familiesOf(uint8_t map) {
    std::vector<uint16_t> marks;
    if (const auto* families = heroFateTables().GetHeroFateByMap(map))
        for (const auto& [mark, family] : *families) marks.push_back(mark);
    return marks;
}

int32_t Player_HeroFate::GetMapTotleHeroFate(uint8_t map) const {
    int32_t total = 0;
    for (const auto& [mark, fate] : m_fates)
        if (fate.map == map) total += fate.value;
    return total;
}

int32_t Player_HeroFate::GetMapHeroNum(uint8_t map) const {
    return int32_t(std::count_if(m_fates.begin(), m_fates.end(),
                                 [=](const auto& fate) { return fate.second.map == map; }));
}

bool Player_HeroFate::IsHeroFateOpen(uint16_t mark) {
    const T_HeroFateInfo* row = heroFateTables().GetHeroFateInfo(mark);
    return row && heroFateTables().IsHeroFateMapOpen(row->Map);
}

uint16_t Player_HeroFate::firstFamily() const {
    if (!m_fates.empty()) return m_fates.begin()->first;
    for (uint8_t map : maps())
        if (const std::vector<uint16_t> families = familiesOf(map); !families.empty())
            return families.front();
    return 0;
}

void Player_HeroFate::MyRequestHeroFateMapReward(uint8_t map) {
    m_rewardAsked.ask([map] { return RequestHeroFateMapReward(map); });
}

void Player_HeroFate::Server_RespHeroFateMapReward(const MSG_RESP_HEROFATE_MAP_REWARD& m) {
    m_rewardAsked.release();
    if (m.result == m.BagTooFull) say(Texts::BagTooFull);
    if (m.result == m.Given) rewarded({.id = m.item, .count = m.count});
}

// --- Levels and bonuses

uint8_t Player_HeroFate::GetMaxLv(uint16_t mark) {
    constexpr uint8_t withoutFate = 40;
    const auto* levels = heroFateTables().GetHeroFateLvVec(mark);
    return levels ? uint8_t(levels->size()) : withoutFate;
}

bool Player_HeroFate::hasLevelsLeft(const Hero& hero) {
    const auto* levels = heroFateTables().GetHeroFateLvVec(hero.GetHeroInfo()->Mark);
    return levels && hero.GetFateLvl() < levels->size();
}

bool Player_HeroFate::GetHeroFateAttr(uint32_t (&sums)[Bonuses], uint16_t mark, uint8_t level) const {
    return heroFateBonus(mark, level, sums);
}

uint32_t Player_HeroFate::GetAttTextID(int kind) {
    constexpr uint32_t names[] = {Texts::HitPoints, Texts::Damage, Texts::Tenacity,   Texts::Force,
                                  Texts::Dodge,     Texts::Parry,  Texts::LuckyBlows, TextSkillLevel};
    static_assert(std::size(names) == Bonuses && Bonuses == BonusSkillLevel + 1,
                  "one for each `HeroBonus`, in that order");
    return kind >= 1 && kind <= Bonuses ? names[kind - 1] : 0;
}

int32_t Player_HeroFate::GetHeroFateBattlePower(uint16_t mark, uint8_t level) {
    const auto* levels = heroFateTables().GetHeroFateLvVec(mark);
    const T_HeroFateLvInfo* row = levels ? levelRow(*levels, level) : nullptr;
    return row ? row->power : 0;
}

bool Player_HeroFate::IsHeroFateCanUpgrade(uint16_t mark) const {
    const uint8_t level = GetHeroFateLv(mark);
    const T_HeroFateInfo* family = heroFateTables().GetHeroFateInfo(mark);
    const auto* levels = heroFateTables().GetHeroFateLvVec(mark);
    const T_HeroFateLvInfo* row = family && levels ? levelRow(*levels, level) : nullptr;
    const bool hasNextLevel = row && row->Fate;
    if (!hasNextLevel || GetMapTotleHeroFate(family->Map) < row->Fate) return false;
    if (!std::all_of(row->costs.begin(), row->costs.end(), isCostMet)) return false;
    if (!row->HeroNO) return true;
    const int cards = CItemMgr::Instance()->GetItemNumByID(_getHeroCardIDByHeroMark(mark));
    return cards + substitutes(mark) >= row->HeroNO;
}

int Player_HeroFate::substitutes(uint16_t mark) {
    const T_HeroFateInfo* family = heroFateTables().GetHeroFateInfo(mark);
    if (!family || !family->ItemNeed.count) return 0;
    return CItemMgr::Instance()->GetItemNumByID(family->ItemNeed.id) / family->ItemNeed.count;
}

uint16_t Player_HeroFate::GetCanUpgradeHeroFate() const {
    for (const auto& [mark, fate] : m_fates)
        if (IsHeroFateCanUpgrade(mark)) return mark;
    return 0;
}

uint16_t Player_HeroFate::GetCanActiveHeroFate() const {
    for (const auto& [mark, fate] : m_fates)
        if (!fate.level) return mark;
    return 0;
}

uint8_t Player_HeroFate::GetNeedActiveMap() const {
    const SingleHeroFateInfo* fate = GetSingleHeroFateInfo(GetCanActiveHeroFate());
    return fate ? fate->map : uint8_t(0);
}

bool Player_HeroFate::IsGuideFinish() const {
    return std::any_of(m_fates.begin(), m_fates.end(), [](const auto& fate) { return fate.second.level; });
}

// --- Heroes and cards

const T_HeroInfo* Player_HeroFate::GetHeroInfoByHeroMark(uint16_t mark) {
    for (const auto& [id, hero] : heroTables().heroes())
        if (hero->Mark == mark) return hero;
    return nullptr;
}

uint16_t Player_HeroFate::_getHeroCardIDByHeroMark(uint16_t mark) {
    for (const auto& [id, item] : itemTables().items()) {
        const T_HeroInfo* hero = item->GroupType == KeepsakeGroup ? GetItemMatchHeroDBInfo(id) : nullptr;
        if (hero && hero->Mark == mark) return id;
    }
    return 0;
}

const T_HeroInfo* Player_HeroFate::head(uint16_t mark) const {
    const SingleHeroFateInfo* fate = GetSingleHeroFateInfo(mark);
    const T_HeroInfo* named = fate ? heroTables().GetHeroInfo(fate->hero) : nullptr;
    return named ? named : GetHeroInfoByHeroMark(mark);
}

// --- Opening the screen

void Player_HeroFate::GotoHeroFate(uint16_t mark) {
    if (!Player_Power::Instance()->CheckFeatureOpen(FeatureHeroFate)) return;
    show(IsHeroFateOpen(mark) ? heroFateTables().GetHeroFateInfo(mark)->Map : uint8_t(0));
}

void Player_HeroFate::GotoHeroFateUpgrade(uint16_t mark) {
    if (!Player_Power::Instance()->CheckFeatureOpen(FeatureHeroFate)) return;
    const SingleHeroFateInfo* fate = GetSingleHeroFateInfo(mark);
    show(fate ? fate->map : uint8_t(0));
}

void InstallHeroFates() {
    Player_HeroFate* fates = Player_HeroFate::Instance();
    PlayerHub::on(PlayerHub::Clear::HeroFate, [=] { fates->Clear(); });
    Messages::on(*fates, &Player_HeroFate::Server_RespHeroFateInfo);
    Messages::on(*fates, &Player_HeroFate::Server_RespHeroFateUpgrade);
    Messages::on(*fates, &Player_HeroFate::Server_RespHeroFateUpdate);
    Messages::on(*fates, &Player_HeroFate::Server_RespHeroFateMapReward);
}
