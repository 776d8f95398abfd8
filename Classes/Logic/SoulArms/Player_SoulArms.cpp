#include "Classes/Logic/SoulArms/Player_SoulArms.h"

#include <algorithm>
#include <set>

#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Logic/Object/HeroBonuses.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/SceneManager.h"

namespace {

bool canWear(const T_HeroInfo* hero) { return hero && hero->canWearSoulArms(); }

bool contains(const std::vector<uint16_t>& marks, uint16_t mark) {
    return std::count(marks.begin(), marks.end(), mark) > 0;
}

}  // namespace

Player_SoulArms* Player_SoulArms::Instance() {
    static Player_SoulArms rules;
    return &rules;
}

const Table<SoulArmsBaseInfo>& Player_SoulArms::kinds() {
    soulArmsTables().GetSoulArmsLVInfo(0);  // loads the table
    return soulArmsTables().soulArms();
}

void Player_SoulArms::GetSoulArmsAttrAdd(const SoulArmsInfoNode& arms,
                                         uint32_t (&sums)[HeroBonusCount]) const {
    soulArmsBonus(arms, sums);
}
void Player_SoulArms::TransEctypeAttrAdd(const EctypeSoulArms& arms, uint32_t (&sums)[HeroBonusCount]) const {
    soulArmsBonus(arms, sums);
}

// --- Which soul arms the player and his heroes can get

E_SoulArmsStatus Player_SoulArms::GetSoulArmsStatus(const SoulArmsBaseInfo& kind) const {
    if (const SoulArmsInfoNode* arms = GetMainPlayer()->soulArms.GetSoulArm(kind.ID))
        return arms->markCount ? SoulArmsWorn : SoulArmsOwned;
    std::set<uint16_t> awakened;  // the needed families of which the player has an awakened hero
    for (auto [id, hero] : GetMainPlayer()->GetHeroList())
        if (canWear(hero->GetHeroInfo()) && contains(kind.OpenNeed, hero->GetHeroInfo()->Mark))
            awakened.insert(hero->GetHeroInfo()->Mark);
    return awakened.size() == kind.OpenNeed.size() ? SoulArmsReady : SoulArmsLocked;
}

bool Player_SoulArms::CanGetSoulArmsWithHero(const SoulArmsBaseInfo& kind, const T_HeroInfo& hero) const {
    if (!contains(kind.OpenNeed, hero.Mark)) return false;
    const E_SoulArmsStatus status = GetSoulArmsStatus(kind);
    return status == SoulArmsReady || status == SoulArmsOwned;
}

const SoulArmsBaseInfo* Player_SoulArms::GetSoulArmsForHero(const T_HeroInfo* hero) const {
    if (hero)
        for (const auto& [id, kind] : kinds())
            if (CanGetSoulArmsWithHero(*kind, *hero)) return kind;
    return nullptr;
}

const SoulArmsBaseInfo* Player_SoulArms::GetUsableSoulArmsWithHero(uint16_t mark) const {
    for (const auto& [id, kind] : kinds())
        if (contains(kind->OpenNeed, mark)) return kind;
    return nullptr;
}

bool Player_SoulArms::IsSoulArmsOpen() const {
    const auto& heroes = GetMainPlayer()->GetHeroList();
    return std::any_of(heroes.begin(), heroes.end(),
                       [](const auto& entry) { return canWear(entry.second->GetHeroInfo()); });
}

bool Player_SoulArms::IsSoulArmsHallBuilding() const { return GetMainPlayer()->IsBuilt(Houses::Smithy); }

bool Player_SoulArms::hasReady() const {
    for (const auto& [id, kind] : kinds())
        if (GetSoulArmsStatus(*kind) == SoulArmsReady) return true;
    return false;
}

bool Player_SoulArms::hasFinished() const {
    const auto own = owned();
    return std::any_of(own.begin(), own.end(), [](const SoulArmsBaseInfo* kind) {
        return GetMainPlayer()->soulArms.GetSoulArm(kind->ID)->advanced;
    });
}

std::string Player_SoulArms::GetSoulArmsFrame(uint16_t id) const {
    const SoulArmsInfoNode* arms = GetMainPlayer()->soulArms.GetSoulArm(id);
    if (arms && arms->advanced) return FinishedFrame;
    // There is a frame for level 1, and one for each fifth level.
    constexpr int first = 1, distance = 5;
    const int level = arms && arms->level <= SoulArmsTopLevel ? arms->level / distance * distance : first;
    return "ui/res/SoulArms/frame" + std::to_string(std::max(level, first)) + ".png";
}

std::vector<const SoulArmsBaseInfo*> Player_SoulArms::owned() const {
    std::vector<const SoulArmsBaseInfo*> sorted;
    for (const auto& [id, arms] : GetMainPlayer()->soulArms.all())
        if (const SoulArmsBaseInfo* kind = kinds().find(id)) sorted.push_back(kind);
    std::stable_sort(sorted.begin(), sorted.end(), [](auto a, auto b) { return a->Order < b->Order; });
    return sorted;
}

void Player_SoulArms::InitIsNoGetSoulArms() const {
    SceneManager::GetInstance()->GetSelfScene()->UpdateSoulArmsTip();
}
