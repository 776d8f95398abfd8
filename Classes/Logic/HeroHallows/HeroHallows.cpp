#include "Classes/Logic/HeroHallows/HeroHallows.h"

#include <algorithm>
#include <array>
#include <span>

#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Res.h"
#include "Classes/Net/HallowRecords.h"
#include "Classes/Net/Messages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/Alerts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"

namespace {
enum : uint32_t { TextCarries = 34762, TextLaidDown = 34763 };

using Requirements = std::array<HeroHallows::Requirement, HeroHallows::ConditionEnd>;  // by condition
Requirements& requirements() {
    static Requirements requirements;
    return requirements;
}
// Returns the condition for unlocking a relic; null if it is unknown. If no feature has added the condition,
// its functions are empty.
const HeroHallows::Requirement* requirementOf(const T_Hallow& hallow) {
    return hallow.UnlockId < requirements().size() ? &requirements()[hallow.UnlockId] : nullptr;
}

void setOwned(std::span<const uint8_t> equipment) { player().SetHallow(equipment.size(), equipment.data()); }

// --- Answers of the server

void equipped(const MSG_RESP_HALLOW_EQUIP& m) {
    if (m.result == m.Equipped) {
        const auto carriers = Message::entries(m.heroes, m.count);
        for (auto [id, hero] : player().GetHeroList()) {
            const bool carries = std::find(carriers.begin(), carriers.end(), id) != carriers.end();
            if (carries)
                hero->hallow = m.equipment;
            else if (hero->hallow == m.equipment)
                hero->hallow = 0;
        }
    }
    HeroHallows::changed();
}

void upgraded(const MSG_RESP_HALLOW_CHANGE& m) {
    const HallowEquipment* before = heroBonusTables().GetHallowEqptInfo(m.id);
    if (m.result != m.Done || !before || !before->NextId) return HeroHallows::upgradeRefused();
    for (auto [id, hero] : player().GetHeroList())
        if (hero->hallow == m.id) hero->hallow = before->NextId;
    std::vector<uint8_t> equipment = HeroHallows::owned();
    std::replace(equipment.begin(), equipment.end(), m.id, before->NextId);
    setOwned(equipment);
    // For returning all relics, the player gets back what he has paid. The server doesn't send this sum after
    // an upgrade.
    Player_Res::Instance()->recycled += uint32_t(before->Merit);
    HeroHallows::upgraded(before->NextId);
}

void added(const MSG_RESP_HALLOW_CHANGE& m) {
    const T_Hallow* hallow = heroBonusTables().GetHallowInfoByID(m.id);
    const bool refused = m.result >= m.Refused && m.result <= m.LastRefusal;
    if (refused || !hallow || hallow->equipment.empty()) return;
    std::vector<uint8_t> equipment = HeroHallows::owned();
    for (uint8_t id : equipment)
        if (heroBonusTables().GetHallowInfoByEqpt(id) == hallow) return;  // the player has it already
    const uint8_t firstLevel = hallow->equipment.begin()->first;
    equipment.push_back(firstLevel);
    setOwned(equipment);
    HeroHallows::unlocked(m.id);
}

}  // namespace

void HeroHallows::on(Condition condition, Requirement requirement) {
    requirements()[condition] = std::move(requirement);
}

bool HeroHallows::isMet(const T_Hallow& hallow) {
    const Requirement* requirement = requirementOf(hallow);
    return requirement && requirement->isMet && requirement->isMet(hallow.UnlockNumber);
}

void HeroHallows::go(const T_Hallow& hallow) {
    const Requirement* requirement = requirementOf(hallow);
    if (requirement && requirement->go) requirement->go();
}

bool HeroHallows::hasRequirement(const T_Hallow& hallow) {
    const Requirement* requirement = requirementOf(hallow);
    return requirement && requirement->isMet && requirement->go;
}

std::vector<uint8_t> HeroHallows::owned() {
    const auto& slots = player().GetHallow();
    return {slots.begin(), std::find(slots.begin(), slots.end(), 0)};
}

std::vector<uint32_t> HeroHallows::carriers(uint8_t equipment) {
    std::vector<uint32_t> carriers;
    for (auto [id, hero] : player().GetHeroList())
        if (equipment && hero->hallow == equipment) carriers.push_back(id);
    return carriers;
}

// --- Requests

void HeroHallows::requestInfo() { send(request(2900)); }
bool HeroHallows::requestLevelUp(uint8_t equipment) { return sendOnce(request(2904, int32_t(equipment))); }
void HeroHallows::requestUnlock(uint8_t hallow) { sendOnce(request(2906, int32_t(hallow))); }

void HeroHallows::requestEquip(uint8_t equipment, const std::vector<uint32_t>& heroes) {
    auto m = request<MSG_REQUEST_HALLOW_EQUIP>();
    m.equipment = equipment;
    for (uint32_t id : heroes)
        if (m.count < std::size(m.heroes)) m.heroes[m.count++] = uint8_t(id);
    send(m);
}

void HeroHallows::requestEquipByHero(uint8_t first, uint8_t second, uint8_t third) {
    auto m = request<MSG_REQUEST_HALLOW_EQUIPBYHERO>();
    m.values[0] = first;
    m.values[1] = second;
    m.values[2] = third;
    send(m);
}

void HeroHallows::requestRecycling() { sendOnce(request(2910)); }

void InstallHeroHallows() {
    Alerts::ok(AlertTakeRelic, [](const AlertArgs& a) {
        if (a.size() == 3) HeroHallows::requestEquipByHero(uint8_t(a[0]), uint8_t(a[1]), uint8_t(a[2]));
        return true;
    });
    HeroHallows::on(HeroHallows::BattlePower,
                    {.isMet = [](int32_t power) { return int64_t(player().GetBattlePower()) >= power; },
                     .go = [] { Screens::show("NobilityFrame"); }});
    Messages::on<MSG_RESP_HALLOW_INFO>([](auto& m) {
        setOwned(Message::entries(m.equipment, m.count));
        HeroHallows::changed();
    });
    Messages::on<MSG_RESP_HALLOW_EQUIP>(equipped);
    Messages::on<MSG_RESP_HALLOW_CHANGE>(2905, upgraded);
    Messages::on<MSG_RESP_HALLOW_CHANGE>(2907, added);
    Messages::on<MSG_RESP_HERO_HALLOW_EQUIP>([](auto& m) {
        if (m.result != m.Equipped) return;
        if (Hero* previous = player().GetHeroById(m.previousHero)) previous->hallow = 0;
        if (Hero* hero = player().GetHeroById(m.hero)) hero->hallow = m.equipment;
        say(m.equipment ? TextCarries : TextLaidDown);
    });
    Messages::on<MSG_RESP_EXTEND_HERO_INFOEX2>([](auto& m) {
        if (m.userId != player().GetUserId()) return;
        for (const auto& entry : Message::entries(m.heroes, m.count))
            if (Hero* hero = player().GetHeroById(entry.hero)) hero->hallow = entry.hallow;
    });
}
