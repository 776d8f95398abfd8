// Copies the player's own town to the battlefield. It uses the same records in which the servers send other
// players' towns.
#include <algorithm>
#include <span>
#include <type_traits>
#include <vector>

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

// A record without entries, with the player's id.
template <class Record>
Record emptyRecord(Number<Record> id = {}) {
    auto m = blank<Record>(id);
    m.userId = player().GetUserId();
    return m;
}

// Entries for a list in records whose type has no name: `ListFor<decltype(Record::heroes)>`.
template <class List>
using ListFor = std::vector<std::remove_extent_t<List>>;

// Passes entries to the town, in as many records as they need. `list` is the record's list for them.
template <class Record, class Entry, size_t N>
void passOn(Record record, Entry (Record::*list)[N], const std::vector<Entry>& entries,
            void (ChoosePlayer::*receive)(const Record&)) {
    for (size_t first = 0; first < entries.size(); first += N) {
        const auto part = std::span(entries).subspan(first, std::min(N, entries.size() - first));
        record.count = decltype(record.count)(part.size());
        std::ranges::copy(part, record.*list);
        (town().*receive)(record);
    }
}

// --- Heroes

void copyHeroes() {
    using Extras = MSG_RESP_EXTENDHEROINFOEX;
    std::vector<MSG_RESP_HEROINFO_TEMPEX> heroes;
    ListFor<decltype(Extras::heroes)> extras;
    for (const auto& [id, hero] : player().GetHeroList()) {
        heroes.push_back({.exp = uint32_t(hero->GetExp()),
                          .skillExp = hero->GetSkillExp(),
                          .reviveTime = uint16_t(std::min(hero->reviveTime, float(UINT16_MAX))),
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
    passOn(emptyRecord<MSG_RESP_HEROINFOEX>(), &MSG_RESP_HEROINFOEX::heroes, heroes,
           &ChoosePlayer::Server_RespHeroInfo);
    passOn(emptyRecord<Extras>(1535), &Extras::heroes, extras, &ChoosePlayer::Server_RespExtendHeroinfo);
}

void copyPets() {
    for (const auto& [kind, pet] : player().GetPetList())
        if (const MSG_RESP_PETINFO_TEMP* record = player().GetPetInfoById(kind))
            town().Server_RespUpdatePetInfo({.pet = *record});
}

// Copies those values of the heroes that the records in `copyHeroes` don't contain.
void completeHeroes() {
    for (const auto& [id, copy] : town().GetHeroList()) {
        const Hero* hero = player().GetHeroById(id);
        copy->hallow = hero->hallow;
        copy->SetFateLvl(hero->GetFateLvl());
        copy->SetHeroSkinLvlInfo(hero->GetHeroSkinLvlInfo());
        copy->SetProtectorLv(hero->GetProtectorLv());
        if (hero->GetSoulArms()) copy->SetSoulArms(hero->GetSoulArms());
    }
}

// --- Buildings and soldiers, whose levels count from 0 in records

void copyHouses() {
    std::vector<BuildingEntry> houses;
    for (const auto& [id, house] : player().GetBuildingList())
        houses.push_back({.workTime = int32_t(house->GetWorkTime()),
                          .stored = int32_t(house->GetStored()),
                          .x = house->GetX(),
                          .y = house->GetY(),
                          .id = uint16_t(id),
                          .baseId = uint8_t(house->GetBaseID()),
                          .level = int8_t(house->GetLvl() - 1)});
    passOn(emptyRecord<MSG_RESP_BUILDINGINFO>(), &MSG_RESP_BUILDINGINFO::buildings, houses,
           &ChoosePlayer::Server_RespBuildingInfo);
}

void copySoldiers() {
    ListFor<decltype(MSG_RESP_SOLDIERLEVEL::levels)> levels;
    for (const auto& [barracks, kinds] : player().GetTrainedSoldiers())
        for (const auto& [kind, count] : kinds)
            levels.push_back({.soldier = kind, .level = uint8_t(player().GetSoldierLevel(kind) - 1)});
    passOn(emptyRecord<MSG_RESP_SOLDIERLEVEL>(), &MSG_RESP_SOLDIERLEVEL::levels, levels,
           &ChoosePlayer::Server_RespSoldierLevel);
    for (const auto& [barracks, kinds] : player().GetTrainedSoldiers()) {
        std::vector<SoldierCount> soldiers;
        for (const auto& [kind, count] : kinds) soldiers.push_back({kind, uint16_t(std::max(count, 0))});
        auto m = emptyRecord<MSG_RESP_SOLDIERINFO>(1401);
        m.barracks = uint16_t(barracks);
        passOn(m, &MSG_RESP_SOLDIERINFO::soldiers, soldiers, &ChoosePlayer::Server_RespSoldierInfo);
    }
}

void copyCrews() {
    std::vector<MSG_BUILDINGBINDHERO> towers;
    for (const auto& [id, house] : player().GetBuildingList())
        if (const MSG_BUILDINGBINDHERO& tower = player().GeBuildingBindHero(id); tower.count)
            towers.push_back(tower);
    passOn(emptyRecord<MSG_RESP_BUILDINGBINDHERO>(), &MSG_RESP_BUILDINGBINDHERO::towers, towers,
           &ChoosePlayer::Server_RespBuildingBindHero);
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
    copyPets();
    completeHeroes();
    town().buildingSkins = player().buildingSkins;  // before the buildings, which get bonuses from them
    copyHouses();
    copySoldiers();
    copyCrews();
    player().ClearLostSoldier();
    DefendsiveBattleRespRoleInfo(mode);
}
