// The Heirloom Smithy: players unlock heirlooms, upgrade, complete and refine them, and draw skills for them.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/SoulArms/Player_SoulArms.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/SoulArmsMessages.h"
#include "Classes/Net/PairRequest.h"
#include "server/Costs.h"
#include "server/Feature.h"
#include "server/Heroes.h"
#include "server/SoulArms.h"
#include "server/Town.h"

namespace sample {

namespace {

constexpr uint8_t Refinings = 6;  // bonuses of a complete heirloom
// Rows of the tables from which bonuses and skills are drawn.
constexpr uint8_t RefineRows = 35, SkillRows = 20;

struct Smithy {
    explicit Smithy(Account& owner) {
        if (owner.userId != Tilda) return;
        // An heirloom that can be completed, and one that is complete.
        points = 2'000;
        arms.push_back({.id = 2, .level = SoulArmsTopLevel});
        arms.push_back({.id = 1,
                        .level = SoulArmsTopLevel,
                        .advanced = 1,
                        .refineCount = Refinings,
                        .skill = 3,
                        .refines = {1, 9, 17, 4, 26, 12}});
    }
    std::vector<SoulArmsInfoNode> arms;
    uint32_t points = 0;
    uint32_t devoured = 0;   // whetstones that battles have brought today
    uint16_t candidate = 0;  // the skill that was drawn, until the player keeps it or draws another; 0: none
    uint32_t drawn = 0;      // number of random draws so far
    auto fields() { return std::tie(arms, points, devoured, candidate, drawn); }

    SoulArmsInfoNode* find(uint16_t id) {
        auto found = std::ranges::find(arms, id, &SoulArmsInfoNode::id);
        return found == arms.end() ? nullptr : &*found;
    }
    // A pseudo-random number below `of`.
    uint32_t draw(uint32_t of) {
        uint32_t bits = ++drawn * 2654435761u;
        bits = (bits ^ bits >> 15) * 2246822519u;
        return (bits ^ bits >> 13) % of;
    }
};

struct SmithsDay {
    double next = 0;  // when the next day begins; 0: on the player's first day
    auto fields() { return std::tie(next); }
};

const SoulArmsBaseInfo* kindOf(uint16_t id) {
    tables().GetSoulArmsLVInfo(0);  // loads the table
    return tables().GetSoulArmsBaseInfo(id);
}
const T_HeroInfo* kindOf(const Hero& hero) { return tables().GetHeroInfo(hero.kind); }

// Sends the client what has changed. `arms`: the heirloom, if one has changed.
void sendChange(Account& me, E_SoulArmsUpdate change, const SoulArmsInfoNode& arms = {}) {
    const Smithy& smithy = me.get<Smithy>();
    MSG_UPDATE_SOULARMS_INFO m{};
    m.points = smithy.points;
    m.arms = arms;
    m.candidate = smithy.candidate;
    m.devoured = smithy.devoured;
    m.kind = change;
    me.send(m);
}

void sendAll(Account& owner, Account& reader) {
    const Smithy& smithy = owner.get<Smithy>();
    MSG_RESP_SOULARMS_INFO m{};
    m.points = smithy.points;
    m.userId = owner.userId;
    m.candidate = smithy.candidate;
    m.devoured = smithy.devoured;
    for (const SoulArmsInfoNode& arms : smithy.arms)
        if (size_t(m.count) < std::size(m.arms)) m.arms[m.count++] = arms;
    reader.send(m);
}

void sendResult(Account& me, Number<MSG_RESP_SOULARMS_RESULT> id, bool done,
                E_SoulArmsSkillStep step = DrawSoulArmsSkill) {
    auto m = blank<MSG_RESP_SOULARMS_RESULT>(id);
    m.result = done ? m.Done : m.Refused;
    m.step = uint8_t(step);
    me.send(m);
}

void wake(Account& me, const MSG_REQUEST_PAIR& m) {  // message 3753: unlocks an heirloom
    const uint16_t id = m.first;
    Smithy& smithy = me.get<Smithy>();
    const SoulArmsBaseInfo* kind = kindOf(id);
    const auto awakened = [&](uint16_t mark) {
        return std::ranges::any_of(me.get<Heroes>().crew, [=](const Hero& hero) {
            const T_HeroInfo* row = kindOf(hero);
            return row && row->Mark == mark && row->canWearSoulArms();
        });
    };
    const bool wakes = kind && !smithy.find(id) && std::ranges::all_of(kind->OpenNeed, awakened);
    if (wakes) {
        SoulArmsInfoNode arms{.id = id, .level = 1};
        for (uint16_t mark : kind->OpenNeed)
            if (arms.markCount < std::size(arms.marks)) arms.marks[arms.markCount++] = mark;
        smithy.arms.push_back(arms);
        sendChange(me, SoulArmsNew, arms);
    }
    sendResult(me, SoulArmsActivated, wakes);
}

void equip(Account& me, const MSG_REQUEST_PAIR& m) {  // message 3755: `first` is a family, not a hero
    const uint16_t mark = m.first, id = m.second;
    SoulArmsInfoNode* arms = me.get<Smithy>().find(id);
    const bool fits =
        arms && std::ranges::count(kindOf(id)->OpenNeed, mark) && arms->markCount < std::size(arms->marks);
    if (fits) {
        if (!std::ranges::count(Message::entries(arms->marks, arms->markCount), mark))
            arms->marks[arms->markCount++] = mark;
        sendChange(me, SoulArmsChanged, *arms);
    }
    sendResult(me, SoulArmsEquipped, fits);
}

void raise(Account& me, const MSG_REQUEST_PAIR& m) {  // message 3757: upgrades an heirloom
    Smithy& smithy = me.get<Smithy>();
    SoulArmsInfoNode* arms = smithy.find(m.first);
    const SoulArmsLVInfo* row = arms ? tables().GetSoulArmsLVInfo(arms->level) : nullptr;
    const uint32_t cost = row ? uint32_t(row->Cost) : 0;
    const bool rises = arms && arms->level < SoulArmsTopLevel && smithy.points >= cost;
    if (rises) {
        smithy.points -= cost;
        ++arms->level;
        sendChange(me, SoulArmsChanged, *arms);
    }
    sendResult(me, SoulArmsUpgraded, rises);
}

// Draws new bonuses for an heirloom, except the locked ones. The first `skipped` rows of the table aren't
// drawn.
void drawBonuses(Smithy& smithy, SoulArmsInfoNode& arms, std::span<const uint8_t> locked, uint32_t skipped) {
    const uint32_t first = 1 + skipped, most = RefineRows - first;  // rows count from 1
    for (uint8_t i = 0; i < arms.refineCount; ++i)
        if (!std::ranges::count(locked, i))
            arms.refines[i] = uint16_t(first + std::min(smithy.draw(RefineRows), most));
}

// Whether a request to complete an heirloom names enough heroes of the right families. Keepsakes and
// substitutes count as heroes.
bool namesEnough(Account& me, const SoulArmsBaseInfo& kind, const MSG_REQUEST_ADVANCE_SOULARMS& m) {
    const auto people = Message::entries(m.heroes, m.heroCount);
    const auto cards = Message::entries(m.cards, m.cardCount);
    int given = m.replaced + int(people.size());
    for (const ItemInfo& card : cards) given += card.count;
    if (given < kind.Num || !areOwn(me, people)) return false;
    const auto belongs = [&](int family) { return std::ranges::count(kind.Heroneed, family) > 0; };
    const auto isCardOfFamily = [&](const ItemInfo& card) { return belongs(familyIn(card.id)); };
    const auto isOfFamily = [&](uint8_t id) {
        const T_HeroInfo* hero = kindOf(*me.get<Heroes>().find(id));
        return hero && belongs(hero->Mark);
    };
    return std::ranges::all_of(cards, isCardOfFamily) && std::ranges::all_of(people, isOfFamily);
}

// Returns what it costs to complete an heirloom, besides the heroes.
std::vector<Goods> costsOf(const SoulArmsBaseInfo& kind, const MSG_REQUEST_ADVANCE_SOULARMS& m) {
    std::vector<Goods> costs{
        {.type = CostItem, .id = kind.ItemNeed.id, .amount = m.replaced * kind.ItemNeed.count}};
    for (const ItemInfo& card : Message::entries(m.cards, m.cardCount))
        costs.push_back({.type = CostItem, .id = card.id, .amount = card.count});
    for (const ItemInfo& item : kind.BaseItem)
        costs.push_back({.type = CostItem, .id = item.id, .amount = item.count});
    return costs;
}

void complete(Account& me, const MSG_REQUEST_ADVANCE_SOULARMS& m) {
    Smithy& smithy = me.get<Smithy>();
    SoulArmsInfoNode* arms = smithy.find(m.id);
    const SoulArmsBaseInfo* kind = arms ? kindOf(m.id) : nullptr;
    MSG_RESP_ADVANCE_SOULARMS reply{};
    reply.result = reply.Refused;
    const bool isReady = kind && arms->level >= SoulArmsTopLevel && !arms->advanced;
    if (!isReady || !namesEnough(me, *kind, m) || !payAll(me, costsOf(*kind, m))) return me.send(reply);
    for (uint8_t id : Message::entries(m.heroes, m.heroCount)) {
        reply.heroes[reply.count++] = id;
        removeHero(me, id);
    }
    arms->advanced = 1;
    arms->refineCount = std::min(kind->AttributeNum, Refinings);
    constexpr uint32_t skipNone = 0;
    drawBonuses(smithy, *arms, {}, skipNone);
    sendChange(me, SoulArmsChanged, *arms);
    reply.result = reply.Done;
    reply.arms = *arms;
    me.send(reply);
}

void refine(Account& me, const MSG_REQUEST_SOULARMS_REFRESH_ATTRIBUTE& m) {
    Smithy& smithy = me.get<Smithy>();
    SoulArmsInfoNode* arms = smithy.find(m.id);
    const bool forSparks = m.kind == RefineForCredits;
    const uint8_t count = std::min(m.lockedCount, Refinings);
    const auto locked = Message::entries(m.locked, count);
    tables().GetSoulArmsRefrineAttributeByID(0);  // loads their table
    const int extra = tables().GetSoulArmsLockCash(count);
    const int sparks = extra + (forSparks ? tables().soulArmsRules().CashRefresh : 0);
    const int thanks = forSparks ? 0 : tables().soulArmsRules().FeatsRefresh;
    const bool canRefine = arms && arms->advanced && count < arms->refineCount;
    if (canRefine && me.get<Purse>()[Thanks] >= thanks && pay(me, Sparks, sparks) &&
        pay(me, Thanks, thanks)) {
        // The rows with the lowest quality are the first ones of the table: this many.
        constexpr uint32_t lowestQuality = 7;
        drawBonuses(smithy, *arms, locked, forSparks ? lowestQuality : 0);
        sendChange(me, SoulArmsChanged, *arms);
    }
    me.send(answer(3762, 0));  // the client ignores this 0
}

void drawSkill(Account& me) {
    Smithy& smithy = me.get<Smithy>();
    smithy.candidate = uint16_t(1 + smithy.draw(SkillRows));
    sendChange(me, SoulArmsCandidate);
}

void takeSkill(Account& me, SoulArmsInfoNode& arms) {
    arms.skill = std::exchange(me.get<Smithy>().candidate, uint16_t(0));
    sendChange(me, SoulArmsChanged, arms);
}

// Message 3763: draws a skill, or takes the drawn one.
void changeSkill(Account& me, const MSG_REQUEST_PAIR& m) {
    const auto step = E_SoulArmsSkillStep(m.second);
    SoulArmsInfoNode* arms = me.get<Smithy>().find(m.first);
    bool done = arms && arms->advanced;
    if (step == TakeSoulArmsSkill) {
        done = done && me.get<Smithy>().candidate;
        if (done) takeSkill(me, *arms);
    } else {
        done = done && pay(me, Sparks, tables().soulArmsRules().Cash);
        if (done) drawSkill(me);
    }
    sendResult(me, SoulArmsSkillReset, done, step);
}

// --- Whetstones

bool hasSmithy(Account& me) {
    return std::ranges::any_of(me.get<Town>().buildings, [](const Building& house) {
        return house.baseId == Houses::Smithy && house.level >= 0;
    });
}

const SoulArmsRules& rules() {
    kindOf(0);  // loads the table
    return tables().soulArmsRules();
}

void addPoints(Account& me, int64_t more) {
    Smithy& smithy = me.get<Smithy>();
    const int64_t most =
        std::max<int64_t>(rules().MAX, smithy.points);  // points beyond the limit aren't taken away
    smithy.points = uint32_t(std::clamp<int64_t>(smithy.points + more, smithy.points, most));
    sendChange(me, SoulArmsPoints);
}

// Begins a new day: battles bring whetstones again, and the smith gives the daily ones, also for days without
// a login.
void beginDay(Account& me) {
    double& next = me.get<SmithsDay>().next;
    if (now() < next) return;
    // How many days have begun since the last one with a gift.
    const int days = next ? 1 + int((now() - next) / ms(Day)) : 1;
    next = midnight();
    me.get<Smithy>().devoured = 0;
    if (hasSmithy(me)) addPoints(me, int64_t(rules().Daygive) * days);
}

// --- Items from the bag

void useBooks(Account& me, const MSG_REQUEST_USEITEM& m) {
    int64_t experience = 0;
    for (auto [item, count] : Message::entries(m.items, m.count)) {
        const T_ItemInfo* row = tables().GetItemDBInfo(item);
        if (row && count && lessonIn(item, LevelLessons) && take(me, item, count))
            experience += int64_t(row->Data) * count;
    }
    const int64_t more = rules().Book > 0 ? experience / rules().Book : 0;
    addPoints(me, more);
    me.send(MSG_RESP_USE_ITEM_SOULARMS{.points = uint32_t(more)});
}

// Draws a new skill with a polish from the bag. It doesn't matter which heirloom the request names, since the
// skill fits all complete ones.
void polish(Account& me, const MSG_REQUEST_USEITEM& m) {
    const bool done =
        std::ranges::any_of(me.get<Smithy>().arms, &SoulArmsInfoNode::advanced) && take(me, m.items[0].id);
    if (done) drawSkill(me);
    sendResult(me, SoulArmsSkillReset, done);
}

}  // namespace

void giveWhetstones(Account& me, int battles) {
    if (!hasSmithy(me)) return;
    Smithy& smithy = me.get<Smithy>();
    // Whetstones for which the player has no space don't count for the daily limit.
    const int64_t brought =
        std::min({int64_t(rules().Exp) * battles, rules().Explimit - int64_t(smithy.devoured),
                  rules().MAX - int64_t(smithy.points)});
    if (brought <= 0) return;
    smithy.devoured += uint32_t(brought);
    addPoints(me, brought);
}

const SoulArmsInfoNode* heirloomOf(Account& owner, uint16_t mark) {
    const auto& all = owner.get<Smithy>().arms;
    const auto worn = std::ranges::find_if(all, [=](const SoulArmsInfoNode& arms) {
        return std::ranges::count(Message::entries(arms.marks, arms.markCount), mark) > 0;
    });
    return worn == all.end() ? nullptr : &*worn;
}

void InstallSoulArms() {
    whenUsedBy(FeedSoulArms, useBooks);
    for (uint16_t item : {FinePolish, OldPolish}) whenUseRequested(item, polish);
    inHeroSpec([](Account& owner, const Hero& hero, HeroSpec& spec) {
        const T_HeroInfo* kind = tables().GetHeroInfo(hero.kind);
        const SoulArmsInfoNode* arms = kind && kind->Awake ? heirloomOf(owner, kind->Mark) : nullptr;
        if (!arms) return;
        spec.soulArms = {.id = arms->id,
                         .skill = arms->skill,
                         .hero = hero.id,
                         .level = arms->level,
                         .refineCount = arms->refineCount};
        std::copy(std::begin(arms->refines), std::end(arms->refines), spec.soulArms.refines);
    });
    ofTown(sendAll);
    eachStep(beginDay);
    on(3750, [](Account& me) { sendAll(me, me); });
    on(3753, wake);
    on(3755, equip);
    on(3757, raise);
    on(complete);
    on(refine);
    on(3763, changeSkill);
}

}  // namespace sample
