// What the game server does for Tilda's heroes: newcomers, books, stars, places, talents and pets.
#include <algorithm>
#include <array>

#include "Classes/Data/Goods.h"
#include "Classes/Net/RecruitRecords.h"
#include "server/Records.h"
#include "server/SampleAccount.h"

namespace {

#pragma pack(push, 1)
struct About {  // several answers: a building and a hero, or a hero and a number
    MsgHead head;
    int32_t first, second;
};
struct HeroExp {  // 2503
    MsgHead head;
    uint32_t hero, exp, peakExp;
};
struct FreshTalent {  // 1521
    MsgHead head;
    uint32_t result, hero;
    uint16_t talent;
    uint8_t flag, spare;
    int32_t nextFree;
};
struct RaisedTalent {  // 1543
    MsgHead head;
    uint8_t result, hero;
    uint16_t talent;
};
struct Taught {  // 1507
    MsgHead head;
    uint32_t count, teachers[5];
    uint32_t exp, skillExp;
    uint8_t spare[6];
    uint16_t kind;
    uint32_t peakExp;
    uint16_t peakLevel;
    uint8_t hero;
};
struct HeroStar {  // 1509
    MsgHead head;
    uint32_t hero;
    uint16_t kind, spare;
    uint32_t count;
};
struct Talents {  // 1558
    MsgHead head;
    uint32_t hero;
    uint16_t talent, talent2;
    uint8_t kind, result;
};
struct Item {  // 2501
    MsgHead head;
    ItemInfo item;
};
struct Places {  // 1513
    MsgHead head;
    uint8_t places;
};
struct PetFollows {  // 3417
    MsgHead head;
    uint8_t result, count;
    uint16_t spare;
    MSG_RESP_PETINFO_TEMP pet;
};
struct Tower {  // 1336
    MsgHead head;
    int32_t count;
    int64_t userId, spare;
    MSG_BUILDINGBINDHERO tower;
};
#pragma pack(pop)

enum : uint8_t { Coin = 0, Ribbon = 1, Spark = 3 };
enum { ByCredits = 0, ByHonor = 1, ForFree = 2 };
enum { ReadForExp = 1, ReadForSkill = 4 };

constexpr int SparksEach = 100, SparksForPlace = 50, CardsEach = 2, SparksForTen = 900;
constexpr int32_t FourHours = 14'400, TwoDays = 172'800;
constexpr uint16_t CallingCard = 2234, FirstKeepsake = 6000, Book = 202, Page = 205, Recipe = 201,
                   TalentTea = 51, StrongTea = 91;
constexpr std::array<uint16_t, 10> townsfolk = {731, 211, 481, 201, 241, 491, 441, 311, 1081, 521};

int familyOf(uint16_t kind) { return (kind - 1) / 10 * 10 + 1; }
int starOf(uint16_t kind) { return kind - familyOf(kind) + 1; }
int qualityOf(uint16_t kind) {
    switch (familyOf(kind)) {
        case 241:
        case 311:
        case 521:
        case 1081: return 2;
        case 211:
        case 481:
        case 491: return 1;
        default: return 0;
    }
}
// What leads to the last level that his stars allow.
uint32_t mostExp(uint16_t kind) {
    const uint32_t level = uint32_t(20 * std::min(starOf(kind), 5));
    return 50 * (level - 1) * level;
}

}  // namespace

MSG_RESP_HEROINFO_TEMPEX* SampleAccount::hero(uint32_t id) {
    auto found = std::find_if(crew.begin(), crew.end(), [=](const auto& hero) { return hero.id == id; });
    return found == crew.end() ? nullptr : &*found;
}

const MSG_RESP_HEROINFO_TEMPEX& SampleAccount::welcome(uint16_t kind) {
    uint8_t id = 1;
    while (hero(id)) ++id;
    crew.push_back({.talent = uint16_t(11 + id % 8 * 10), .kind = kind, .id = id});
    return crew.back();
}

std::string SampleAccount::put(uint16_t item, int change) {
    luggage[item] = uint16_t(std::max(luggage[item] + change, 0));
    return bytes(Item{{sizeof(Item), 2501}, {item, luggage[item]}});
}

std::vector<std::string> SampleAccount::recruit(uint16_t request, const std::string& message) {
    const int kind = number<int32_t>(message, 8), count = std::clamp<int>(number<uint8_t>(message, 12), 1, 3);
    std::vector<std::string> answers;
    if (kind == ByCredits) answers.push_back(purse(Spark, credit -= SparksEach * count));
    if (kind == ByHonor) answers.push_back(purse(Ribbon, honor -= std::min(500 * ++honorRecruits, 3000)));
    const uint8_t draw = kind == ByHonor ? 3 : kind == ForFree ? 5 : 1;
    if (request == 1538) {
        MSG_RESP_CREATEHEROEX m{{sizeof m, 1539}, count, 0, draw, {}, FourHours};
        for (int i = 0; i < count; ++i) {
            m.heroes[i].kind = townsfolk[next++ % townsfolk.size()];
            answers.push_back(put(uint16_t(FirstKeepsake + m.heroes[i].kind), 1));
        }
        answers.push_back(bytes(m));
        return answers;
    }
    MSG_RESP_CREATEHERO m{{sizeof m, 1503}, count, draw, {}, {}, FourHours, 0};
    for (int i = 0; i < count; ++i) m.heroes[i] = welcome(townsfolk[next++ % townsfolk.size()]);
    answers.push_back(bytes(m));
    return answers;
}

std::vector<std::string> SampleAccount::offers() const {
    MSG_RESP_HEROAC_INFO limited{};
    limited.head = {sizeof limited, 6095};
    limited.seconds = TwoDays;
    setText(limited.name, "Autumn call");
    setText(limited.title, "Three at once");
    limited.heroes = 3;
    limited.cardsNeeded = CardsEach;
    limited.picture = 1;
    MSG_RESP_HEROLOTTERY_INFO lottery{};
    lottery.head = {sizeof lottery, 6109};
    lottery.seconds = TwoDays / 4;
    lottery.price = SparksForTen;
    setText(lottery.name, "Big parade");
    setText(lottery.title, "Ten in a row");
    lottery.currency = MSG_RESP_HEROLOTTERY_INFO::Credits;
    return {bytes(lottery), bytes(limited)};
}

std::vector<std::string> SampleAccount::draw(int kind) {
    const auto fill = [this](auto& m, uint16_t id, int count) {
        m.head = {sizeof m, id};
        m.seconds = TwoDays;
        m.count = uint8_t(count);
        for (int i = 0; i < count; ++i) m.heroes[i] = welcome(townsfolk[next++ % townsfolk.size()]);
        return bytes(m);
    };
    if (kind >= 2) {
        MSG_RESP_HEROLOTTERY_GET m{};
        return {purse(Spark, credit -= SparksForTen), fill(m, 6110, 10)};
    }
    MSG_RESP_HEROAC_GET m{};
    return {put(CallingCard, -CardsEach), fill(m, 6097, 3)};
}

// Books, pages, and what friends have left.
std::vector<std::string> SampleAccount::read(const std::string& message) {
    const int way = number<int32_t>(message, 12);
    const auto tea = number<uint16_t>(message, 18);
    if (tea == TalentTea || tea == StrongTea) {
        std::vector<std::string> answers = drawTalent(0, number<uint32_t>(message, 8));
        answers.push_back(put(tea, -1));
        return answers;
    }
    MSG_RESP_HEROINFO_TEMPEX* reader = hero(number<uint32_t>(message, 8));
    if (!reader || (way != ReadForExp && way != ReadForSkill)) return {};
    std::vector<std::string> answers;
    const int kinds = std::min<int>(number<uint16_t>(message, 16), 5);
    uint32_t learned = 0;
    for (int i = 0; i < kinds; ++i) {
        const auto item = number<uint16_t>(message, size_t(18 + 4 * i));
        const int count = std::min(number<uint16_t>(message, size_t(20 + 4 * i)), luggage[item]);
        const int friendly = 100 * (qualityOf(uint16_t(item - FirstKeepsake)) + 1);
        learned += uint32_t(count * (item == Book ? 5000 : item == Page ? 500 : friendly));
        answers.push_back(put(item, -count));
    }
    if (way == ReadForExp) {
        reader->exp = std::min(reader->exp + learned, mostExp(reader->kind));
        answers.push_back(bytes(HeroExp{{sizeof(HeroExp), 2503}, reader->id, reader->exp, 0}));
    } else {
        reader->skillExp += learned;
        answers.push_back(bytes(About{{sizeof(About), 2507}, reader->id, int32_t(reader->skillExp)}));
    }
    return answers;
}

std::vector<std::string> SampleAccount::teach(const std::string& message) {
    MSG_RESP_HEROINFO_TEMPEX* pupil = hero(number<uint32_t>(message, 8));
    if (!pupil) return {};
    Taught m{};
    m.head = {sizeof m, 1507};
    m.count = std::min(number<uint32_t>(message, 12), 5u);
    const uint8_t id = pupil->id;
    uint32_t learned = 0;
    for (uint32_t i = 0; i < m.count; ++i) {
        m.teachers[i] = number<uint32_t>(message, 16 + 4 * i);
        const MSG_RESP_HEROINFO_TEMPEX* teacher = hero(m.teachers[i]);
        if (!teacher || teacher->id == id) continue;
        const bool family = familyOf(teacher->kind) == familyOf(pupil->kind);
        learned += uint32_t(100 * (qualityOf(teacher->kind) + 1) * starOf(teacher->kind) * (family ? 2 : 1));
    }
    pupil->skillExp += learned;
    m.exp = pupil->exp;
    m.skillExp = pupil->skillExp;
    m.kind = pupil->kind;
    m.hero = id;
    std::erase_if(crew, [&](const MSG_RESP_HEROINFO_TEMPEX& hero) {
        return hero.id != id && std::find(m.teachers, m.teachers + m.count, hero.id) != m.teachers + m.count;
    });
    return {bytes(m)};
}

// 0 for sparks or tea, 1 keeps the last one, 2 is free.
std::vector<std::string> SampleAccount::drawTalent(int kind, uint32_t id) {
    MSG_RESP_HEROINFO_TEMPEX* owner = hero(id);
    if (!owner) return {};
    if (kind == 1) owner->talent = drawn;
    ++next;
    if (kind != 1) drawn = uint16_t(11 + next * 3 % 8 * 10 + next % 4);
    return {bytes(FreshTalent{{sizeof(FreshTalent), 1521}, uint32_t(kind), id, drawn, 0, 0, FourHours})};
}

std::vector<std::string> SampleAccount::raiseTalent(uint32_t id) {
    MSG_RESP_HEROINFO_TEMPEX* owner = hero(id);
    const int level = owner ? owner->talent % 10 : 5;
    if (level >= 5 || luggage[Recipe] < 5 * level) return {};
    return {put(Recipe, -5 * level),
            bytes(RaisedTalent{{sizeof(RaisedTalent), 1543}, 0, owner->id, ++owner->talent})};
}

std::vector<std::string> SampleAccount::promote(uint32_t id) {
    MSG_RESP_HEROINFO_TEMPEX* star = hero(id);
    if (!star || starOf(star->kind) >= 5) return {};
    const int price = starOf(star->kind) * starOf(star->kind);
    money = std::max(money - 2000 * price * (qualityOf(star->kind) + 1), 0);
    honor -= 200 * price;
    return {purse(Coin, money), purse(Ribbon, honor),
            bytes(HeroStar{{sizeof(HeroStar), 1509}, star->id, ++star->kind, 0, 0})};
}

std::vector<std::string> SampleAccount::answerHeroes(uint16_t request, const std::string& message) {
    const auto first = number<int32_t>(message, 8), second = number<int32_t>(message, 12);
    switch (request) {
        case 1502:
        case 1538: return recruit(request, message);
        case 1504:
        case 1550:  // a porch, or a carved post
            if (SampleTown::Entry* place = town.find(first)) place->stored = second;
            return {bytes(About{{sizeof(About), uint16_t(request + 1)}, first, second})};
        case 1506: return teach(message);
        case 1508: return promote(uint32_t(first));
        case 1512:
            return {purse(Spark, credit -= SparksForPlace),
                    bytes(Places{{sizeof(Places), 1513}, ++heroPlaces})};
        case 1557: {
            MSG_RESP_HEROINFO_TEMPEX* learned = hero(uint32_t(first));
            if (!learned) return {};
            if (second == 0) learned->talent2 = 21;
            if (second == 1 && learned->talent2) std::swap(learned->talent, learned->talent2);
            return {bytes(Talents{{sizeof(Talents), 1558},
                                  learned->id,
                                  learned->talent,
                                  learned->talent2,
                                  uint8_t(second),
                                  uint8_t(learned->talent2 == 0)})};
        }
        case 1335: {
            MSG_BUILDINGBINDHERO tower{};
            tower.building = uint16_t(first);
            tower.count = std::min<uint8_t>(number<uint8_t>(message, 12), 3);
            for (size_t i = 0; i < tower.count; ++i) tower.heroes[i] = number<uint8_t>(message, 13 + i);
            return {bytes(Tower{{sizeof(Tower), 1336}, 1, userId, 0, tower})};
        }
        case 1520: return drawTalent(first, uint32_t(second));
        case 1542: return raiseTalent(number<uint8_t>(message, 8));
        case 2504: return read(message);
        case 3416: {
            petOwner = number<uint8_t>(message, 12);
            PetFollows m{{sizeof m, 3417}, 0, 1, 0, {}};
            m.pet.id = uint16_t(first);
            m.pet.level = 1;
            m.pet.hero = petOwner;
            return {bytes(m)};
        }
        case 6094: return offers();
        case 6096: return draw(number<uint8_t>(message, 8));
        default: return {};
    }
}
