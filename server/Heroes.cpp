// The player's heroes and their posts: porches, Carved Posts and towers. `specOf` returns a hero's values for
// a battle. HeroRecruits.cpp has recruiting, HeroGrowth.cpp lessons and talents.
#include "server/Heroes.h"

#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Data/UnitKinds.h"
#include "Classes/Logic/Object/GameObjectManager.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/Deeds.h"
#include "server/Feature.h"
#include "server/Town.h"

namespace sample {

template Heroes& Account::get();

namespace {

// --- Sent with each town

// Sends all heroes of a player, in as many records as needed.
void sendHeroes(Account& owner, Account& reader) {
    MSG_RESP_HEROINFOEX m{.userId = owner.userId};
    const auto sendPart = [&] {
        reader.send(m, m.heroes, m.count);
        m.count = 0;
    };
    Heroes& heroes = owner.get<Heroes>();
    for (const Hero& hero : heroes.crew) {
        if (size_t(m.count) == std::size(m.heroes)) sendPart();
        const auto bed = heroes.recover.find(hero.id);
        Hero& sent = m.heroes[m.count++];
        sent = hero;
        sent.reviveTime = uint16_t(bed == heroes.recover.end() ? 0 : secondsUntil(bed->second));
    }
    sendPart();
}

void sendTower(Account& owner, Account& reader, uint16_t building, const std::vector<uint8_t>& heroes) {
    MSG_RESP_BUILDINGBINDHERO m{.count = 1,
                                .userId = owner.userId,
                                .towers = {{.building = building, .count = uint8_t(heroes.size())}}};
    std::copy(heroes.begin(), heroes.end(), m.towers[0].heroes);
    reader.send(m, m.towers, m.count);
}

void sendTowers(Account& owner, Account& reader) {
    for (const auto& [building, heroes] : owner.get<Heroes>().towers)
        if (!heroes.empty()) sendTower(owner, reader, building, heroes);
}

// --- Requests for posts and places

// Whether another building of the same kind has a hero of this family. All porches together may
// have one hero of each family, and so may all carved posts.
bool hasRelative(Account& me, const Hero& hero, const Building& place) {
    return std::ranges::any_of(me.get<Town>().buildings, [&](const Building& other) {
        const bool isBeside = other.id != place.id && other.baseId == place.baseId;
        const Hero* there = isBeside ? me.get<Heroes>().find(uint32_t(other.stored)) : nullptr;
        return there && familyOf(there->kind) == familyOf(hero.kind);
    });
}

// Posts a hero on a porch or in a Carved Post. If the request names no hero, the building becomes empty. The
// answer says who has the post now, also if the request was refused.
template <class Request>
void station(Account& me, const Request& m) {
    Building* place = me.get<Town>().find(m.building);
    if (!place || !holdsHero(*place)) return;
    const bool namesNobody = m.hero <= 0;
    const Hero* hero = me.get<Heroes>().find(uint32_t(m.hero));
    if (namesNobody || (hero && !hasPost(me, hero->id, m.building) && !hasRelative(me, *hero, *place)))
        place->stored = m.hero;
    const auto answerNumber = uint16_t(m.head.id + 1);
    me.send(answer(answerNumber, m.building, place->stored));
}

void moveIntoTower(Account& me, const MSG_REQUEST_BUILDINGBINDHERO& m) {
    if (!me.get<Town>().find(m.building)) return;
    std::vector<uint8_t> heroes;
    for (uint8_t id : Message::entries(m.heroes, m.count))
        if (me.get<Heroes>().find(id) && !hasPost(me, id, m.building) && !std::ranges::count(heroes, id))
            heroes.push_back(id);
    auto& towers = me.get<Heroes>().towers;
    if (heroes.empty())
        towers.erase(m.building);
    else
        towers[m.building] = heroes;
    sendTower(me, me, m.building, heroes);
}

void buyPlace(Account& me) {  // message 1512
    const auto& rules = tables().heroHeader();
    if (me.get<Heroes>().places < rules.MaxChargeHeroNum && pay(me, Sparks, rules.TakeHeroCash))
        addPlaces(me, 1);
}

}  // namespace

// --- The heroes of an account

// The experience at which a hero reaches this level, as in assets/tables/heroes.xml.
static constexpr uint32_t expFor(uint32_t level) { return 50 * (level - 1) * level; }
// What a hero's stars add to the id of his kind with one star. The last three numbers are for awakened
// heroes.
constexpr uint16_t FifthStar = 4, LastStar = 7;

Heroes::Heroes(Account& owner) {
    if (owner.userId == Newcomer) {
        crew.push_back({.talent = talentOf(1), .kind = MartaRye, .id = 1});
        crew.push_back({.kind = StrawFellow, .id = 2});
        return;
    }
    if (owner.userId == Learner) {  // one hero can get a star, and one can be used up to teach
        crew.push_back({.exp = expFor(20), .talent = talentOf(1), .kind = MartaRye, .id = 1});
        crew.push_back({.exp = expFor(9), .talent = talentOf(2), .kind = FennRushlight, .id = 2});
        crew.push_back({.kind = StrawFellow, .id = 3});
        crew.push_back({.exp = expFor(5), .talent = talentOf(3), .kind = Burl, .id = 4});
        return;
    }
    // The higher the level at which the account starts, the more heroes it has, and the better. The first
    // ones are posted on porches.
    constexpr uint32_t knowsAll = 20;  // from this level on, the account has all heroes in `kinds`
    constexpr uint16_t kinds[] = {MartaRye,      FennRushlight, Burl,        WispCaraway,
                                  GrannyThistle, TamParcel,     StrawFellow, GildedFellow};
    constexpr uint8_t trained = 5;  // how many heroes have the account's level; the others have level 1
    const uint32_t level = std::min<uint32_t>(owner.begins.level, knowsAll);
    const size_t met = level < knowsAll ? 1 + level / 4 : std::size(kinds);
    for (uint16_t kind : std::span(kinds).first(met)) {
        const auto id = uint8_t(crew.size() + 1);
        const bool fights = kind != StrawFellow && kind != GildedFellow;
        crew.push_back({.exp = id <= trained ? expFor(level) : 0,
                        .talent = fights ? talentOf(id) : uint16_t(0),
                        .kind = kind,
                        .id = id});
    }
    if (level < knowsAll) return;
    const auto grown = [this](uint16_t kind, uint32_t hisLevel) {
        crew.push_back({.exp = expFor(hisLevel),
                        .talent = talentOf(1 + int(crew.size()) % TalentKinds),
                        .kind = kind,
                        .id = uint8_t(crew.size() + 1)});
    };
    // Two strong heroes: one can be awakened, and one was awakened and can climb peaks. The Climber has
    // weaker ones instead of the second.
    grown(TheMayor + FifthStar, 100);
    if (owner.userId == Climber) {
        grown(TheMayor, 1);  // awakening a hero takes another one of his family
        grown(AuntSixpence, 20);
    } else {
        grown(AuntSixpence + LastStar, 200);
    }
    // These two make it ten families of fighters, as many as a battle with a teammate takes.
    grown(OldBodkin, 20);
    grown(SomebodyElse, 20);
}

Hero* Heroes::find(uint32_t id) {
    auto found = std::find_if(crew.begin(), crew.end(), [=](const Hero& hero) { return hero.id == id; });
    return found == crew.end() ? nullptr : &*found;
}

int levelOf(const Hero& hero) { return std::max<int>(tables().GetHeroLevel(hero.kind, hero.exp), 1); }

int bestHero(Account& me) {
    int best = 0;
    for (const Hero& hero : me.get<Heroes>().crew) best = std::max(best, levelOf(hero));
    return best;
}

int fighters(Account& me) {
    return int(std::ranges::count_if(me.get<Heroes>().crew, [](const Hero& hero) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        return kind && !kind->UnFight;
    }));
}

bool areOwn(Account& me, std::span<const uint8_t> heroes) {
    const std::set<uint8_t> different(heroes.begin(), heroes.end());
    return different.size() == heroes.size() &&
           std::ranges::all_of(different, [&](uint8_t id) { return me.get<Heroes>().find(id); });
}

const Hero* heroForTeam(Account& me, uint32_t id, std::set<int>& families) {
    const Hero* hero = me.get<Heroes>().find(id);
    return hero && families.insert(familyOf(hero->kind)).second ? hero : nullptr;
}

// --- New and removed heroes

const Hero& addHero(Account& me, uint16_t kind) {
    Heroes& heroes = me.get<Heroes>();
    uint8_t id = 1;
    while (heroes.find(id)) ++id;
    did(me, Deed::NewHero);
    return heroes.crew.emplace_back(Hero{.talent = talentOf(1 + id % TalentKinds), .kind = kind, .id = id});
}

// The Calling Bell adds places. There can't be more than 255 heroes, since their ids are bytes.
int freePlaces(Account& me) {
    int places = me.get<Heroes>().places;
    for (const Building& house : me.get<Town>().buildings)
        if (const T_BuildLvlInfo* level = levelOf(house); level && isA(house, HouseKind::CallingBell))
            places += level->Hero_Max_Number;
    return std::min<int>(places, UINT8_MAX) - int(me.get<Heroes>().crew.size());
}

void addPlaces(Account& me, int count) {
    uint8_t& places = me.get<Heroes>().places;
    places = uint8_t(std::min<int>(places + count, UINT8_MAX));
    me.send(MSG_RESP_ADDHEROGRID{{}, places});
}

static std::vector<void (*)(Account&, uint8_t)>& removalHandlers() {
    static std::vector<void (*)(Account&, uint8_t)> all;
    return all;
}

void whenHeroRemoved(void (*forget)(Account&, uint8_t)) { removalHandlers().push_back(forget); }

void removeHero(Account& me, uint32_t id) {
    Heroes& heroes = me.get<Heroes>();
    const Hero* hero = heroes.find(id);
    if (!hero) return;
    const uint8_t gone = hero->id;
    heroes.recover.erase(gone);
    std::erase_if(heroes.crew, [=](const Hero& other) { return other.id == gone; });
    for (auto forget : removalHandlers()) forget(me, gone);
}

// --- Posts

bool hasPost(Account& me, uint32_t hero, int32_t besides) {
    const auto isOn = [=](const Building& place) {
        return place.id != besides && holdsHero(place) && uint32_t(place.stored) == hero;
    };
    const auto isIn = [=](const auto& tower) {
        const auto& [building, heroes] = tower;
        return building != besides && std::ranges::count(heroes, hero);
    };
    return std::ranges::any_of(me.get<Town>().buildings, isOn) ||
           std::ranges::any_of(me.get<Heroes>().towers, isIn);
}

// --- Values for a battle

static std::vector<void (*)(Account&, const Hero&, HeroSpec&)>& specParts() {
    static std::vector<void (*)(Account&, const Hero&, HeroSpec&)> all;
    return all;
}

void inHeroSpec(void (*add)(Account&, const Hero&, HeroSpec&)) { specParts().push_back(add); }

HeroSpec specOf(Account& owner, const Hero& hero) {
    HeroSpec spec{.kind = hero.kind,
                  .id = hero.id,
                  .level = uint32_t(levelOf(hero)),
                  .skillLevel = tables().GetHeroSkillLevel(hero.kind, hero.skillExp),
                  .skillExp = hero.skillExp,
                  .talent = hero.talent,
                  .peakLevel = hero.peakLevel,
                  .peakExp = hero.peakExp};
    for (auto add : specParts()) add(owner, hero, spec);
    return spec;
}

void HeroDeleter::operator()(::Hero* hero) const {
    GameObjectManager::Instance()->DestoryObject(hero->companion);
    GameObjectManager::Instance()->DestoryObject(hero);
}

void InstallHeroes() {
    whenUsed(HeroPlaceItem, addPlaces);
    whenHeroRemoved([](Account& me, uint8_t hero) {
        for (Building& house : me.get<Town>().buildings)
            if (holdsHero(house) && house.stored == hero) house.stored = 0;
        for (auto& [building, heroes] : me.get<Heroes>().towers) std::erase(heroes, hero);
    });
    on(moveIntoTower);
    on(station<MSG_REQUEST_SETHEROBASE>);
    on(1512, buyPlace);
    on(station<MSG_REQUEST_SETHEROTOTEMBASE>);
    ofTown(sendHeroes);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) { m.heroGrids = owner.get<Heroes>().places; });
}

void InstallTowers() { ofTown(sendTowers); }

}  // namespace sample
