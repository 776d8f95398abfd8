// The domain of each guild: its buildings, buffs and shop. The guild's wealth pays for buildings and for
// higher levels of buffs. To use a buff, members pay with pledges; goods can also cost points.
#include "server/GuildDomain.h"

#include <algorithm>
#include <cstring>

#include "Classes/Data/ItemFiles.h"
#include "Classes/Data/SharedRules.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/NetCenter/GuildDomainMessages.h"
#include "Classes/Net/RoleInfo.h"
#include "server/Feature.h"
#include "server/Town.h"

namespace sample {

namespace {

using News = MSG_RESP_CONSORTIACHATBRO;
using Record = MSG_RESP_DOMAIN_BUILDINFO_TEMP;

struct Hills {  // by guild, in World::sharedData()
    std::map<int32_t, Hill> all;
    auto fields() { return std::tie(all); }
};

Record recordOf(const HillHouse& house) {
    Record record{};
    record.seconds = house.ends > 0 ? std::max(secondsUntil(house.ends), 1) : 0;
    record.x = house.x, record.y = house.y;
    record.id = house.id, record.kind = house.kind, record.level = uint8_t(house.level);
    record.value = house.hero;
    return record;
}

// Sends all members the guild's wealth, and the buildings that `me` has moved or upgraded.
void tellChanges(Account& me, const Club& club, const std::vector<const HillHouse*>& changed,
                 DomainOperation operation) {
    MSG_RESP_DOMAIN_BUILD_UPDATE_BROADCAST m{};
    m.userId = me.userId;
    m.wealth = club.wealth;
    m.operation = operation;
    for (const HillHouse* house : changed)
        if (m.count < std::size(m.buildings))
            m.buildings[m.count++] = {.id = house->id,
                                      .x = house->x,
                                      .y = house->y,
                                      .level = uint8_t(house->level),
                                      .kind = house->kind};
    for (const ClubMember& member : club.members)
        if (Account* account = me.world.find(member.userId)) account->send(m);
}

}  // namespace

HillHouse* Hill::find(int32_t id) {
    const auto found = std::ranges::find(houses, id, &HillHouse::id);
    return found == houses.end() ? nullptr : &*found;
}

MSG_RESP_GUILD_HERO_INFO_TEMP* Hill::guildHero(int32_t id) {
    const auto found = std::ranges::find(guildHeroes, id, &MSG_RESP_GUILD_HERO_INFO_TEMP::id);
    return found == guildHeroes.end() ? nullptr : &*found;
}

bool Hill::isBuilding() const {
    return std::ranges::any_of(houses, [](const HillHouse& house) { return house.ends > 0; });
}

StaticDB_Consortia& hillTables() { return readAll<StaticDB_Consortia>(); }

// Fills a guild's new domain with its first buildings and its first hero.
static void layOut(Hill& hill, const Club& club) {
    using namespace ClubHouses;
    const auto add = [&](uint16_t baseId, uint16_t x, uint16_t y) {
        hill.houses.push_back(
            {.id = uint16_t(hill.houses.size() + 1), .x = x, .y = y, .kind = uint8_t(domainKind(baseId))});
    };
    add(ClubHall, 40, 40);  // the hall has to be the first building: see `allowsOneMore`
    add(TinkerRoom, 52, 40);
    add(Flagpole, 34, 54);
    add(ClubShop, 40, 52);
    add(ChestHouse, 52, 50);
    add(GuidesParlour, 32, 40);
    add(ClubPorch, 34, 48);
    add(GameRoom, 40, 30);
    add(ClubTower, 52, 32);
    hill.houses.front().level = int8_t(club.level);
    // Hedges along the two front edges of the place in the middle.
    constexpr uint16_t edge = 60, along[] = {44, 46, 48};
    for (uint16_t cell : along) add(ClubHedge, edge, cell);
    for (uint16_t cell : along) add(ClubHedge, cell, edge);
    constexpr uint16_t missLedger = 2001;
    MSG_RESP_GUILD_HERO_INFO_TEMP first{};
    first.id = 1;
    first.hero = missLedger;
    hill.guildHeroes = {first};
    // A guild starts with one night won for every four members.
    hill.nights.record = uint16_t(club.members.size() / 4);
    hill.nights.level = uint16_t(hill.nights.record + 1);
}

Hill& hillOf(World& world, const Club& club) {
    Hill& hill = world.sharedData().get<Hills>().all[club.id];
    if (hill.houses.empty()) layOut(hill, club);
    return hill;
}

Club* guildLedBy(Account& me) {
    Club* club = clubOf(me);
    return club && club->find(me.userId)->job == JobLeader ? club : nullptr;
}

void tellHouse(World& world, const Club& club, const HillHouse& house, DomainOperation operation) {
    const Record record = recordOf(house);
    News news{};
    news.kind = News::DomainBuilding;
    news.buildingTime = record.seconds;
    news.building.x = record.x, news.building.y = record.y;
    news.building.id = record.id, news.building.kind = record.kind;
    news.building.level = record.level, news.building.operation = operation;
    news.building.value = record.value;
    tellClub(world, club, news);
}

void sendGuildWealth(Account& me, const Club& club) { tellChanges(me, club, {}, DomainMoved); }

namespace {

// The buffs that a member has bought for himself, and when they end, by id.
struct LentBuffs {
    std::map<int32_t, double> ends;
    auto fields() { return std::tie(ends); }
};

// What a member has bought in the guild's shop on `day`.
struct BoughtToday {
    int64_t day = 0;
    std::map<uint16_t, uint16_t> times;  // how often each good was bought
    auto fields() { return std::tie(day, times); }

    static BoughtToday& of(Account& me) {
        BoughtToday& mine = me.get<BoughtToday>();
        if (isNewDay(mine.day)) mine.times.clear();
        return mine;
    }
};

void sendHouses(Account& me, const DomainRequest&) {  // message 3501
    const Club* club = clubOf(me);
    if (!club) return;
    sendGuildHeroes(me);
    MSG_RESP_DOMAIN_BUILDINFO m{};
    m.userId = me.userId;
    m.last = 1;
    for (const HillHouse& house : hillOf(me.world, *club).houses)
        if (size_t(m.count) < std::size(m.buildings)) m.buildings[m.count++] = recordOf(house);
    me.send(m);
}

// Whether a building can have this position: not at the map's edge, where attackers land, nor over another
// one.
bool canStandAt(const Hill& hill, const HillHouse& house) {
    const auto inTown = [](const HillHouse& one) {
        return Building{.x = one.x, .y = one.y, .id = one.id, .baseId = uint8_t(one.baseId())};
    };
    return isOnHill(uint8_t(house.baseId()), house.x, house.y) &&
           std::ranges::none_of(
               hill.houses, [&](const HillHouse& other) { return overlaps(inTown(house), inTown(other)); });
}

// Moves buildings. If one of them can't be placed, none is moved, and the game learns their old positions.
void move(Account& me, const Club& club, std::span<const DomainPlace> places) {
    Hill& hill = hillOf(me.world, club);
    const std::vector<HillHouse> before = hill.houses;
    std::vector<const HillHouse*> moved;
    for (const DomainPlace& place : places)
        if (HillHouse* house = hill.find(place.building)) {
            house->x = place.x, house->y = place.y;
            moved.push_back(house);
        }
    if (!std::ranges::all_of(moved, [&](const HillHouse* house) { return canStandAt(hill, *house); }))
        std::ranges::copy(before, hill.houses.begin());  // in place, since `moved` refers to them
    tellChanges(me, club, moved, DomainMoved);
}

void moveHouse(Account& me, const MSG_REQUEST_DOMAIN_MOVEBUILD& request) {  // message 3502
    const DomainPlace place{.building = request.building, .x = request.x, .y = request.y};
    if (const Club* club = guildLedBy(me)) move(me, *club, {&place, 1});
}

// Returns the highest level of a kind of building, from 1; 0: none is finished.
int highestLevel(const Hill& hill, int32_t baseId) {
    int level = 0;
    for (const HillHouse& house : hill.houses)
        if (house.baseId() == baseId) level = std::max(level, house.level + 1);
    return level;
}

// Whether the domain has the buildings that this level of a building needs, such as a hall of that level.
bool isAllowed(const Hill& hill, const T_BuildLvlInfo& level) {
    return std::ranges::all_of(level.UpgradeCondition, [&](const BuildingDepend& need) {
        return highestLevel(hill, need.First) >= need.Second;
    });
}

// Upgrades several hedges at once, as far as the guild can pay. Only their upgrades take no time.
void upgradeHedges(Account& me, Club& club, const MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE& request) {
    Hill& hill = hillOf(me.world, club);
    std::vector<const HillHouse*> raised;
    for (const DomainPlace& place : Message::entries(request.buildings, request.count)) {
        HillHouse* house = hill.find(place.building);
        const T_BuildLvlInfo* next =
            house ? tables().GetBuildLvlInfo(house->baseId(), house->nextLevel()) : nullptr;
        const bool isPossible = next && !next->Upgrade_Time && isAllowed(hill, *next);
        if (!isPossible || club.wealth < int32_t(next->Upgrade_Gold)) continue;
        club.wealth -= int32_t(next->Upgrade_Gold);
        ++house->level;
        raised.push_back(house);
    }
    tellChanges(me, club, raised, DomainUpgraded);
}

void changeHouses(Account& me, const MSG_REQUEST_DOMAIN_BUILD_BATCH_UPDATE& request) {  // message 3535
    Club* club = guildLedBy(me);
    if (!club) return;
    if (request.kind == DomainUpgraded) return upgradeHedges(me, *club, request);
    move(me, *club, Message::entries(request.buildings, request.count));
}

// Whether the guild may have one more building of a kind, which depends on the level of the guild's hall.
bool allowsOneMore(const Hill& hill, uint16_t baseId) {
    const HillHouse& hall = hill.houses.front();
    const T_BuildLvlInfo* row = tables().GetBuildLvlInfo(hall.baseId(), uint8_t(hall.level + 1));
    if (!row) return false;
    const auto most = row->BuildingNum.find(baseId);
    return most != row->BuildingNum.end() &&
           std::ranges::count(hill.houses, baseId, &HillHouse::baseId) < most->second;
}

// Begins to upgrade a building, or to construct a new one. Only one building can be worked on at a time.
void build(Account& me, const MSG_REQUEST_DOMAIN_CREATEBUILD& request) {  // message 3505
    Club* club = guildLedBy(me);
    if (!club) return;
    Hill& hill = hillOf(me.world, *club);
    HillHouse* house = hill.find(request.building);
    const int kind = house ? house->kind : request.kind;
    const uint16_t baseId = domainBaseId(kind);
    constexpr uint8_t firstLevel = 1;
    const T_BuildLvlInfo* next = tables().GetBuildLvlInfo(baseId, house ? house->nextLevel() : firstLevel);
    const bool isNew = request.building == request.New && allowsOneMore(hill, baseId) &&
                       canStandAt(hill, {.x = request.x, .y = request.y, .kind = uint8_t(kind)});
    const bool mayBegin = (house || isNew) && next && isAllowed(hill, *next);
    if (!mayBegin || hill.isBuilding() || club->wealth < int32_t(next->Upgrade_Gold)) return;
    club->wealth -= int32_t(next->Upgrade_Gold);
    if (!house) {
        const uint16_t lastId = std::ranges::max(hill.houses, {}, &HillHouse::id).id;
        house = &hill.houses.emplace_back(HillHouse{
            .id = uint16_t(lastId + 1), .x = request.x, .y = request.y, .kind = uint8_t(kind), .level = -1});
    }
    house->ends = now() + seconds(std::max<double>(next->Upgrade_Time, 1));
    sendGuildWealth(me, *club);
    tellHouse(me.world, *club, *house, DomainUpgraded);
}

// --- Finishing buildings

void finish(World& world, Club& club, HillHouse& house) {
    house.ends = 0;
    ++house.level;
    if (house.baseId() == ClubHouses::ClubHall) club.level = std::max(club.level, uint8_t(house.level));
    tellHouse(world, club, house, DomainUpgraded);
}

void finishIfDue(Account& me, const DomainRequest& request) {  // message 3534
    Club* club = clubOf(me);
    HillHouse* house = club ? hillOf(me.world, *club).find(request.target) : nullptr;
    if (house && house->ends > 0 && !secondsUntil(house->ends)) finish(me.world, *club, *house);
}

void finishForWealth(Account& me, const DomainLongRequest& request) {  // message 3533
    Club* club = guildLedBy(me);
    HillHouse* house = club ? hillOf(me.world, *club).find(request.value) : nullptr;
    if (!house || house->ends <= 0) return;
    const int price = guildFinishPrice(secondsUntil(house->ends));
    if (club->wealth < price) return;
    club->wealth -= price;
    sendGuildWealth(me, *club);
    finish(me.world, *club, *house);
}

// Finishes all works of the guild that are due, as soon as one of its members is online.
void finishWork(Account& me) {
    Club* club = clubOf(me);
    if (!club) return;
    for (HillHouse& house : hillOf(me.world, *club).houses)
        if (house.ends > 0 && now() >= house.ends) finish(me.world, *club, house);
}

// --- Buffs

// Returns the buffs that a member has bought and that still last.
MSG_RESP_DOMAIN_BUFFERINFO buffsOf(Account& me) {
    auto& ends = me.get<LentBuffs>().ends;
    std::erase_if(ends, [](const auto& buff) { return !secondsUntil(buff.second); });
    MSG_RESP_DOMAIN_BUFFERINFO m{};
    for (auto [id, end] : ends) m.buffs[m.count++] = {id, secondsUntil(end)};
    return m;
}

// Whether the guild has a buff at exactly this level. Without any upgrade it has the first level.
bool isReached(World& world, const Club& club, const T_BuffInfo& buff) {
    for (uint8_t id : raisedBuffs(world, club))
        if (const T_BuffInfo* raised = tables().GetBuffInfo(id); raised && raised->GroupID == buff.GroupID)
            return id == buff.ID;
    return buff.Level == 1;
}

// Lends a member a buff for a day, or takes it back.
void lendBuff(Account& me, const DomainChoice& request) {  // message 3512
    auto& ends = me.get<LentBuffs>().ends;
    const Club* club = clubOf(me);
    const T_BuffInfo* buff = tables().GetBuffInfo(request.target);
    const bool canLend = club && buff && isReached(me.world, *club, *buff) && !ends.contains(buff->ID) &&
                         ends.size() < MSG_RESP_DOMAIN_BUFFERINFO::MostBuffs;
    MSG_RESP_DOMAIN_BUY_BUFFER m{};
    if (request.kind == CancelDomainBuff) {
        ends.erase(request.target);
        m.silent = 1;
    } else if (canLend && pay(me, GuildWealth, buff->CostMoney)) {
        ends[buff->ID] = now() + ms(Day);
    } else {
        m.result = m.Refused;
    }
    me.send(m);
    me.send(buffsOf(me));
}

// Raises a buff to its next level, for all members.
void raiseBuff(Account& me, const DomainRequest& request) {  // message 3508
    Club* club = guildLedBy(me);
    const T_BuffInfo* buff = tables().GetBuffInfo(request.target);
    const T_BuffInfo* next = buff ? tables().GetBuffInfoNextLvl(buff->ID) : nullptr;
    const bool canRaise = club && next && isReached(me.world, *club, *buff) &&
                          club->wealth >= buff->UpgradeMoney &&
                          highestLevel(hillOf(me.world, *club), ClubHouses::TinkerRoom) >= next->FrontID;
    MSG_RESP_DOMAIN_BUFFER_UPGRADE m{};
    m.result = !canRaise;
    me.send(m);
    if (!canRaise) return;
    club->wealth -= buff->UpgradeMoney;
    sendGuildWealth(me, *club);
    auto& raised = hillOf(me.world, *club).buffs;
    std::erase(raised, buff->ID);
    raised.push_back(next->ID);
    // Members who have bought the lower level have the higher one now, for the same time.
    for (const ClubMember& member : club->members) {
        auto& ends = me.world.find(member.userId)->get<LentBuffs>().ends;
        if (auto lent = ends.extract(buff->ID)) {
            lent.key() = next->ID;
            ends.insert(std::move(lent));
        }
    }
    News news{};
    news.kind = News::BuffRaised;
    news.value = next->ID;
    tellClub(me.world, *club, news);
}

// --- The shop

void sendBought(Account& me) {  // message 3531
    MSG_RESP_GUILD_SHOP_DB m{};
    for (auto [good, times] : BoughtToday::of(me).times)
        if (size_t(m.count) < std::size(m.goods)) m.goods[m.count++] = {.good = good, .times = times};
    me.send(m);
}

void buyGood(Account& me, const MSG_REQUEST_GUILD_SHOP_BUY& request) {  // message 3530
    const Club* club = clubOf(me);
    const auto& goods = itemShopFile().guildShop;
    const auto good = goods.find(request.good);
    if (!club || good == goods.end() || !request.count) return;
    const T_Consortia_Good_Info& row = good->second;
    const bool sells = highestLevel(hillOf(me.world, *club), ClubHouses::ClubShop) >= row.building;
    uint16_t& timesToday = BoughtToday::of(me).times[request.good];
    Purse& purse = me.get<Purse>();
    const int64_t price = int64_t(row.pledges) * request.count, points = int64_t(row.points) * request.count;
    if (!sells || timesToday + request.count > row.limit) return;
    MSG_RESP_GUILD_SHOP_BUY m{};
    m.good = request.good;
    if (purse[GuildWealth] < price || purse[GuildPoints] < points) {
        m.result = m.TooPoor;
    } else {
        pay(me, GuildWealth, price);
        if (points) pay(me, GuildPoints, points);
        timesToday = uint16_t(timesToday + request.count);
        put(me, row.item.id, row.item.count * request.count);
    }
    m.times = timesToday;
    me.send(m);
}

}  // namespace

std::vector<int32_t> boughtBuffs(Account& me) {
    std::vector<int32_t> lent;
    if (!clubOf(me)) return lent;
    for (auto [id, end] : me.get<LentBuffs>().ends)
        if (secondsUntil(end)) lent.push_back(id);
    return lent;
}

std::vector<uint8_t> raisedBuffs(World& world, const Club& club) { return hillOf(world, club).buffs; }

void InstallGuildDomain() {
    deleteWithGuild(&Hills::all);
    on(3501, sendHouses);
    on(moveHouse);
    on(build);
    on(3508, raiseBuff);
    on(3512, lendBuff);
    on(buyGood);
    on(3533, finishForWealth);
    on(3534, finishIfDue);
    on(changeHouses);
    eachStep(finishWork);
    inRoleInfo([](Account& me, MSG_RESP_ROLEINFO& m) {
        const MSG_RESP_DOMAIN_BUFFERINFO bought = buffsOf(me);
        m.domainBuffer = uint8_t(bought.count);
        std::memcpy(m.domainBuffers, bought.buffs, sizeof m.domainBuffers);
    });
    atLogin(sendBought);
}

}  // namespace sample
