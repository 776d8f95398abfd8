// Copies the player's own town to the battlefield. It uses the same records in which the servers send other
// players' towns.
#include <algorithm>
#include <span>

#include "Classes/Battle/SceneBattleInterface.h"
#include "Classes/Logic/Battle/Battles.h"
#include "Classes/Logic/Defence/Defence.h"
#include "Classes/Logic/Owner/ChoosePlayer.h"
#include "Classes/Logic/scene/IScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Net/BaseRecords.h"
#include "Classes/Net/HeroTeamRecords.h"
#include "Classes/Net/NetCenter/PetsMessages.h"

namespace {
ChoosePlayer& town() { return *ChoosePlayer::Instance(); }

// Splits a list into records of at most `most` entries. `hand` gets the entries of each, and whether it is
// the last one.
template <class Entry, class Hand>
void inParts(const std::vector<Entry>& entries, size_t most, Hand hand) {
    for (size_t first = 0; first < entries.size(); first += most) {
        const size_t count = std::min(most, entries.size() - first);
        hand(std::span(entries).subspan(first, count), first + count == entries.size());
    }
}

template <class Record>
Record emptyRecord(Number<Record> id = {}) {
    auto m = blank<Record>(id);
    m.userId = player().GetUserId();
    return m;
}

// --- Heroes

void copyPets() {
    for (const auto& [kind, pet] : player().GetPetList()) {
        if (const MSG_RESP_PETINFO_TEMP* record = player().GetPetInfoById(kind))
            town().Server_RespUpdatePetInfo(MSG_RESP_UPDATE_PETINFO{{}, *record});
    }
    // Values that the records in `copyHeroes` don't contain.
    for (const auto& [id, copy] : town().GetHeroList()) {
        const Hero* hero = player().GetHeroById(id);
        copy->hallow = hero->hallow;
        copy->SetFateLvl(hero->GetFateLvl());
        copy->SetHeroSkinLvlInfo(hero->GetHeroSkinLvlInfo());
        copy->SetProtectorLv(hero->GetProtectorLv());
        if (hero->GetSoulArms()) copy->SetSoulArms(hero->GetSoulArms());
    }
}

void copyHeroes() {
    constexpr size_t heroesARecord = 40;
    using Extras = MSG_RESP_EXTENDHEROINFOEX;
    std::vector<MSG_RESP_HEROINFO_TEMPEX> heroes;
    std::vector<std::remove_extent_t<decltype(Extras::heroes)>> extras;
    for (const auto& [id, hero] : player().GetHeroList()) {
        heroes.push_back({.exp = uint32_t(hero->GetExp()),
                          .skillExp = hero->GetSkillExp(),
                          .reviveTime = uint16_t(std::min(hero->reviveTime, 65535.f)),
                          .talent = hero->GetTalentID(),
                          .talent2 = hero->talent2,
                          .kind = hero->GetBaseID(),
                          .peakExp = hero->peakExp,
                          .peakLevel = hero->GetTopLevel(),
                          .id = uint8_t(id),
                          .spare = 0});
        const auto& lines = hero->GetPosys();
        extras.push_back({.hero = uint8_t(id),
                          .fallen = hero->fallenInLeague,
                          .lineup = hero->lineup,
                          .inscriptionLevel = hero->GetPosyLvl(),
                          .inscriptions = {lines[0], lines[1], lines[2], lines[3]}});
    }
    inParts(heroes, heroesARecord, [](auto part, bool) {
        auto m = emptyRecord<MSG_RESP_HEROINFOEX>();
        m.count = int16_t(part.size());
        std::copy(part.begin(), part.end(), m.heroes);
        town().Server_RespHeroInfo(m);
    });
    inParts(extras, std::size(Extras().heroes), [](auto part, bool) {
        auto m = emptyRecord<Extras>(1535);
        m.count = uint8_t(part.size());
        std::copy(part.begin(), part.end(), m.heroes);
        town().Server_RespExtendHeroinfo(m);
    });
    copyPets();
}

// --- Buildings and soldiers

void copySoldiers() {
    std::vector<std::pair<uint16_t, uint8_t>> levels;
    for (const auto& [barracks, kinds] : player().GetTrainedSoldiers())
        for (const auto& [kind, count] : kinds) levels.emplace_back(kind, player().GetSoldierLevel(kind));
    inParts(levels, std::size(MSG_RESP_SOLDIERLEVEL().levels), [](auto part, bool) {
        auto m = emptyRecord<MSG_RESP_SOLDIERLEVEL>();
        for (auto [kind, level] : part) m.levels[m.count++] = {.soldier = kind, .level = uint8_t(level - 1)};
        town().Server_RespSoldierLevel(m);
    });
    for (const auto& [barracks, kinds] : player().GetTrainedSoldiers()) {
        std::vector<SoldierCount> soldiers;
        for (const auto& [kind, count] : kinds) soldiers.push_back({kind, uint16_t(std::max(count, 0))});
        inParts(soldiers, std::size(MSG_RESP_SOLDIERINFO().soldiers), [id = barracks](auto part, bool last) {
            auto m = emptyRecord<MSG_RESP_SOLDIERINFO>(1401);
            m.barracks = uint16_t(id);
            m.last = last;
            m.count = int32_t(part.size());
            std::copy(part.begin(), part.end(), m.soldiers);
            town().Server_RespSoldierInfo(m);
        });
    }
}

void copyHouses() {
    constexpr size_t housesARecord = 60;
    std::vector<BuildingEntry> houses;
    std::vector<MSG_BUILDINGBINDHERO> towers;
    for (const auto& [id, house] : player().GetBuildingList()) {
        houses.push_back({.workTime = int32_t(house->GetWorkTime()),
                          .stored = int32_t(house->GetStored()),
                          .x = house->GetX(),
                          .y = house->GetY(),
                          .id = uint16_t(id),
                          .baseId = uint8_t(house->GetBaseID()),
                          .level = int8_t(house->GetLvl() - 1)});
        if (const MSG_BUILDINGBINDHERO& tower = player().GeBuildingBindHero(id); tower.count)
            towers.push_back(tower);
    }
    inParts(houses, housesARecord, [](auto part, bool last) {
        auto m = emptyRecord<MSG_RESP_BUILDINGINFO>();
        m.last = last;
        m.count = int16_t(part.size());
        std::copy(part.begin(), part.end(), m.buildings);
        town().Server_RespBuildingInfo(m);
    });

    copySoldiers();
    inParts(towers, std::size(MSG_RESP_BUILDINGBINDHERO().towers), [](auto part, bool) {
        auto m = emptyRecord<MSG_RESP_BUILDINGBINDHERO>();
        m.count = int32_t(part.size());
        std::copy(part.begin(), part.end(), m.towers);
        town().Server_RespBuildingBindHero(m);
    });
}

// --- The owner's values, and the start of the battle

void DefendsiveBattleRespRoleInfo(E_Game_State mode) {
    ChoosePlayer& owner = town();
    const Player& me = player();
    owner.SetName(me.GetName());
    owner.SetCredit(me.GetCredit());
    owner.SetMoney(me.GetMoney());
    owner.SetHonorPoint(me.GetHonorPoint());
    owner.SetCrystal(me.GetCrystal());
    owner.SetExp(me.GetExp());
    owner.SetLevel(me.GetLevel());
    owner.SetBattlePower(me.GetBattlePower());
    owner.SetPlunderSacle(0);  // nothing can be robbed

    Battles::Arrival arrival{
        .state = mode, .enemy = &owner, .defenderPower = int32_t(me.GetBattlePower()), .plunderScale = 0};
    for (const auto& [id, hero] : owner.GetHeroList())
        if (hero->site) arrival.defenders.push_back(hero);
    if (!Battles::begin(arrival)) return;
    if (IScene* scene = SceneManager::GetInstance()->FindScene(SceneKind::Battle)) scene->Reshow();
}

}  // namespace

void CreateDefensiveBattle(E_Game_State mode) {
    town().ResetAll();
    town().SetSceneSkinId(player().GetSceneSkinId());
    town().forBattle = true;
    SceneBattleInterface::Instance()->ReSetTeamId(player().GetUserId());
    copyHeroes();
    town().buildingSkins = player().buildingSkins;
    copyHouses();
    player().ClearLostSoldier();
    DefendsiveBattleRespRoleInfo(mode);
}
