// How heroes grow: experience from books and from other heroes, stars, and talents. HeroCareer.cpp has
// awakening and peak levels.
#include <algorithm>

#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/StaticDB.h"
#include "Classes/Net/HeroGrowthRecords.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "server/Deeds.h"
#include "server/DungeonTowns.h"
#include "server/Feature.h"
#include "server/Heroes.h"

namespace sample {

namespace {

const T_HeroInfo* rowOf(uint16_t kind) { return tables().GetHeroInfo(kind); }

// --- Experience

int lessonOf(uint16_t teacher, int family) {
    const T_HeroInfo* row = rowOf(teacher);
    return row ? row->lessonFor(family) : 0;
}

// Returns the experience for the highest level that a hero's stars allow.
uint32_t mostExp(uint16_t kind) {
    const T_HeroInfo* row = rowOf(kind);
    return row ? tables().GetHeroUpgradeExp(kind, uint8_t(row->MaxLvl - 1)) : 0;
}

void teach(Account& me, const MSG_REQUEST_UPGRADEHERO& request) {
    Heroes& heroes = me.get<Heroes>();
    Hero* pupil = heroes.find(request.hero);
    if (!pupil) return;
    MSG_RESP_UPGRADEHERO m{};
    const uint8_t id = pupil->id;
    const int family = rowOf(pupil->kind)->Mark;
    uint32_t learned = 0;
    for (uint32_t other : Message::entries(request.materials, request.count)) {
        const Hero* teacher = heroes.find(other);
        if (!teacher || teacher->id == id) continue;
        learned += uint32_t(lessonOf(teacher->kind, family));
        m.materials[m.count++] = other;
        removeHero(me, other);  // teachers are used up
    }
    pupil = heroes.find(id);  // finds the hero again, since `removeHero` moves the other heroes in memory
    pupil->skillExp += learned;
    m.exp = pupil->exp;
    m.skillExp = pupil->skillExp;
    m.peakExp = pupil->peakExp;
    m.peakLevel = pupil->peakLevel;
    m.kind = pupil->kind;
    m.hero = id;
    me.send(m);
    if (m.count) did(me, Deed::Lesson);
}

void promote(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1508
    Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    const T_HeroInfo* row = hero ? rowOf(hero->kind) : nullptr;
    if (!row || !row->canBePromoted(levelOf(*hero)) || roadStars(me) < row->DungeonStar) return;
    constexpr bool sparksHelp = true;
    if (me.get<Purse>()[Ribbons] < row->NeedHonor || !payWithSparks(me, Coins, row->NeedGold, sparksHelp))
        return;
    pay(me, Ribbons, row->NeedHonor);
    hero->kind = uint16_t(row->NextID);
    MSG_RESP_UPGRADEHEROSTAR reply{.hero = hero->id, .kind = hero->kind};
    me.send(reply, reply.materials, 0);
}

// --- Talents

// Returns a talent of another kind than the hero has.
uint16_t nextTalent(const Hero& hero, uint32_t chances, bool isTeaStrong) {
    // Strong tea gives levels 3 to 5, every other draw 1 to 4.
    const uint32_t level = isTeaStrong ? 3 + chances % 3 : 1 + chances % 4;
    int kind = 1 + int(chances * 3 % TalentKinds);
    if (kind == talentKind(hero.talent)) kind = 1 + kind % TalentKinds;
    return talentOf(kind, int(level));
}

// Sends the talent that was drawn last. `way`: the `E_TalentRefresh` that is answered.
void sendTalent(Account& me, uint32_t way, const Hero& hero, uint16_t talent) {
    me.send(MSG_RESP_REFRESHHEROTALENT2{.result = way,
                                        .hero = hero.id,
                                        .talent = talent,
                                        .nextFree = secondsUntil(me.get<Heroes>().freeTalent)});
}

// Offers the hero another talent, which the player can keep, or replace with a further draw.
void drawTalent(Account& me, uint32_t way, const Hero& hero, bool isTeaStrong = false) {
    Heroes& heroes = me.get<Heroes>();
    heroes.drawn = nextTalent(hero, ++heroes.chances, isTeaStrong);
    sendTalent(me, way, hero, heroes.drawn);
}

// Gives the hero the talent that was drawn last.
void keepTalent(Account& me, Hero& hero) {
    Heroes& heroes = me.get<Heroes>();
    if (!heroes.drawn) return;
    ++heroes.chances;
    hero.talent = std::exchange(heroes.drawn, uint16_t(0));
    sendTalent(me, TalentKeep, hero, hero.talent);
}

void askForTalent(Account& me, const MSG_REQUEST_REFRESHHEROTALENT& m) {
    Hero* hero = me.get<Heroes>().find(m.hero);
    double& free = me.get<Heroes>().freeTalent;
    if (hero && m.kind == TalentKeep) return keepTalent(me, *hero);
    const bool granted = hero && ((m.kind == TalentPaid && pay(me, Sparks, tables().talentPrice())) ||
                                  (m.kind == TalentFree && now() >= free));
    if (!granted)
        return me.send(
            MSG_RESP_REFRESHHEROTALENT2{.result = MSG_RESP_REFRESHHEROTALENT2::Refused, .hero = m.hero});
    if (m.kind == TalentFree) free = now() + ms(FreeDrawPause);
    drawTalent(me, m.kind, *hero);
    did(me, Deed::Talent);
}

void raiseTalent(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1542
    Hero* hero = me.get<Heroes>().find(uint32_t(m.value));
    const T_TalentUpgradeInfo* next = hero ? tables().GetTalentUpgradeInfo(hero->talent) : nullptr;
    if (!next || !take(me, next->Item, next->Need)) return;
    hero->talent = next->NextId;
    using Answer = MSG_RESP_HERO_TALENT_LEVEL_UP;
    me.send(Answer{.result = Answer::Learned, .hero = hero->id, .talent = hero->talent});
}

// Unlocks a hero's second talent, for which the player needs one of his skins, or exchanges his two talents.
void useSecondTalent(Account& me, const MSG_REQUEST_ACTIVATE_TALENT& m) {
    Hero* hero = me.get<Heroes>().find(m.hero);
    if (!hero) return;
    if (m.kind == TalentOpenSecond && !hero->talent2 && ownsSkin(me, *hero)) hero->talent2 = talentOf(2);
    if (m.kind == TalentExchange && hero->talent2) std::swap(hero->talent, hero->talent2);
    using Answer = MSG_RESP_ACTIVATE_TALENT2;
    me.send(Answer{.hero = hero->id,
                   .talent = hero->talent,
                   .talent2 = hero->talent2,
                   .kind = uint8_t(m.kind),
                   .result = hero->talent2 ? Answer::Done : Answer::Refused});
}

// --- Items from the bag

void drinkTea(Account& me, const MSG_REQUEST_USEITEM& m) {
    const uint16_t tea = m.items[0].id;
    const Hero* hero = me.get<Heroes>().find(uint32_t(m.target));
    if (take(me, tea) && hero) drawTalent(me, TalentPaid, *hero, tea == StrongTea);
}

// Uses up books, pages or keepsakes for a hero's experience.
void read(Account& me, const MSG_REQUEST_USEITEM& m) {
    Hero* reader = me.get<Heroes>().find(uint32_t(m.target));
    if (!reader) return;
    uint32_t learned = 0;
    for (auto [item, wanted] : Message::entries(m.items, m.count)) {
        const int lesson =
            lessonIn(item, m.way == TeachSkill ? SkillLessons : LevelLessons, rowOf(reader->kind)->Mark);
        const int count = std::min(wanted, countOf(me, item));
        if (lesson && take(me, item, count)) learned += uint32_t(count * lesson);
    }
    if (m.way == TeachSkill) {
        reader->skillExp += learned;
        return me.send(MSG_RESP_UPGRADE_HEROSKILLEXP{{}, reader->id, reader->skillExp});
    }
    if (m.way == TeachLevel)
        reader->exp = std::min(reader->exp + learned, mostExp(reader->kind));
    else
        reader->peakExp += learned;
    me.send(MSG_RESP_UPGRADE_HEROEXP{{}, reader->id, reader->exp, reader->peakExp});
}

}  // namespace

int lessonIn(uint16_t item, E_Lesson lesson, int family) {
    std::vector<const T_ItemInfo*> teaching;
    GetDBItemsByType(lesson, teaching);
    const auto found = std::ranges::find(teaching, item, &T_ItemInfo::Id);
    if (found == teaching.end()) return 0;
    const T_ItemInfo& row = **found;  // its `Data` is the hero of a keepsake, or the experience in a book
    return row.GroupType == KeepsakeGroup ? lessonOf(uint16_t(row.Data), family) : row.Data;
}

int familyIn(uint16_t keepsake) {
    const T_ItemInfo* row = tables().GetItemDBInfo(keepsake);
    const T_HeroInfo* hero = row && row->GroupType == KeepsakeGroup ? rowOf(uint16_t(row->Data)) : nullptr;
    return hero ? hero->Mark : 0;
}

void InstallHeroGrowth() {
    for (E_UseItem way : {TeachLevel, TeachSkill, TeachPeak}) whenUsedBy(way, read);
    for (uint16_t tea : {TalentTea, StrongTea}) whenUseRequested(tea, drinkTea);
    on(teach);
    on(1508, promote);
    on(askForTalent);
    on(1542, raiseTalent);
    on(useSecondTalent);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.pendingTalent = owner.get<Heroes>().drawn;
        m.talentFreeTime = uint32_t(secondsUntil(owner.get<Heroes>().freeTalent));
    });
}

}  // namespace sample
