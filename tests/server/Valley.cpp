#include "tests/server/Valley.h"

#include <utility>

#include "Classes/Battle/kernel/BattleMath.h"
#include "Classes/Data/SharedRules.h"
#include "engine/files/Files.h"
#include "server/Barracks.h"
#include "tests/support/Assets.h"
#include "tests/support/Moment.h"
#include "tests/support/Onslaught.h"

namespace sample {

Valley::Valley() {
    engine::hostFolders(shippedAssets(), testing::TempDir());
    engine::Time::step(0);  // from now on, the clock only moves with each step
    engine::Time::setCalendar(testMoment());
    // Earlier tests may have moved the server's clock, so that it is set to noon. Real servers don't start
    // exactly at a full second either.
    constexpr double noon = ms(12 * Hour), partOfSecond = 700;
    engine::Time::step(midnight() - now() + noon + partOfSecond);
    engine::Time::setCalendar(testMoment());  // once more, since the step has also moved the calendar
    installFeatures();
    longestWait = Unlimited;
    world.find(Pim)->get<Profile>().device = "his";  // a town with a device belongs to a real player
    signIn(me);
}

void Valley::signIn(Account& who) {
    who.online = true;
    logIn(who);
}

void Valley::stayAway(double seconds) {
    me.online = false;
    engine::Time::step(ms(seconds));
    signIn(me);
}

void Valley::loseConnection(Account& who) {
    constexpr double patience = ms(20);
    who.online = false;
    who.returnsUntil = now() + patience;
}

void Valley::wait(double seconds) {
    engine::Time::step(ms(seconds));
    step(me);
}

std::vector<Message> Valley::sentTo(Account& who) {
    std::vector<Message> messages;
    for (const std::string& bytes : std::exchange(who.outbox, {}))
        messages.emplace_back(std::span(reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()));
    return messages;
}

int Valley::heard(uint16_t id) { return int(std::ranges::count(sentTo(me), id, &Message::id)); }

void Valley::build(int32_t building, bool sparksHelp) {
    ask(MSG_REQUEST_BUILD{.building = building, .credits = sparksHelp});
}

int32_t Valley::idOf(uint8_t kind) {
    const auto& houses = me.get<Town>().buildings;
    const auto house = std::ranges::find(houses, kind, &Building::baseId);
    return house == houses.end() ? 0 : house->id;
}

void Valley::fightThere() {
    attackWithAll(
        me, [this](const auto& record) { answerRequest(me, Message(record)); },
        [this](double s) { wait(s); });
    ask(MSG_REQUEST_FINISHBATTLE{});
}

void Valley::restoreArmy() {
    me.get<Barracks>() = Barracks(me);
    me.get<Heroes>().recover.clear();
}

uint32_t Valley::experience() {
    uint32_t all = 0;
    for (const Hero& hero : me.get<Heroes>().crew) all += hero.exp;
    return all;
}

void Valley::watchBattle(Account& who) {
    constexpr int atOnce = 2;  // seconds
    for (int second = 0; second < RaidSeconds; second += atOnce) {
        wait(atOnce);
        askAs(who, MSG_REQUEST_CLIENT_OPERATION{.frameCount = atOnce * battle::FramesASecond});
    }
}

void Valley::lookOn(Account& who) {
    MSG_REQUEST_CLIENT_OPERATION come{.count = 1};
    come.operations[0].kind = ClientOperation::SoldierWave;
    askAs(who, come);
    watchBattle(who);
}

void Valley::layTownOut(std::initializer_list<WBBuildingPosInfo> more) {
    MSG_REQUEST_WORLDBOSS_BUILDINGPOSINFO m{.part = 1, .parts = 1};
    for (const Building& house : me.get<Town>().buildings)
        if (tables().worldBosses().contains(house.baseId))
            m.buildings[m.count++] = {.building = house.id, .x = uint8_t(house.x), .y = uint8_t(house.y)};
    for (const WBBuildingPosInfo& one : more) m.buildings[m.count++] = one;
    ask(m);
}

int32_t Valley::raid(int64_t userId) {
    const int32_t before = purse[Coins];
    ask(MSG_REQUEST_BATTLEPLAYER{.user = userId});
    fightThere();
    return purse[Coins] - before;
}

void Valley::makeLeader(Club& club, int64_t member) { std::swap(club.leader()->job, club.find(member)->job); }

void Valley::beginFirstNight(const Club& club) {
    constexpr uint16_t porch = 7;
    Hill& hill = hillOf(world, club);
    hill.nights.level = 1;
    hill.guildHeroes.front().site = porch;
    std::ranges::find(hill.houses, porch, &HillHouse::id)->hero = hill.guildHeroes.front().id;
    ask(HoldNight, DomainLongRequest{.value = 1});
}

void TwoPlayers::join(Account& who, int32_t id) {
    if (Club* before = clubOf(who))
        std::erase_if(before->members, [&](const ClubMember& m) { return m.userId == who.userId; });
    club(id).members.push_back({.userId = who.userId, .job = JobNone});
}

}  // namespace sample
