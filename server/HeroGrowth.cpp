// How heroes grow: experience from books and from other heroes, stars, and talents.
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

// Returns the skill experience that a hero gives to the one for whom he is used up: twice as much within his
// family.
int lessonOf(uint16_t teacher, int family) {
    const T_HeroInfo* row = rowOf(teacher);
    return !row ? 0 : row->Mark == family ? 2 * row->Exp : row->Exp;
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
    pupil = heroes.find(id);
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
    Hero* star = me.get<Heroes>().find(uint32_t(m.value));
    const T_HeroInfo* row = star ? tables().GetHeroInfo(star->kind) : nullptr;
    const bool isGrown = row && row->NextID && levelOf(*star) >= row->MaxLvl;
    if (!isGrown || roadStars(me) < row->DungeonStar || me.get<Purse>()[Ribbons] < row->NeedHonor ||
        !payWithSparks(me, Coins, row->NeedGold, true))
        return;
    pay(me, Ribbons, row->NeedHonor);
    star->kind = uint16_t(row->NextID);
    MSG_RESP_UPGRADEHEROSTAR reply{.hero = star->id, .kind = star->kind};
    me.send(reply, reply.materials, 0);
}

// --- Talents

// Draws a talent for a hero; with `TalentKeep`, gives him the one that was drawn.
void drawTalent(Account& me, uint32_t kind, uint32_t id, bool strong = false) {
    Heroes& heroes = me.get<Heroes>();
    Hero* owner = heroes.find(id);
    const bool keeps = kind == TalentKeep;
    if (!owner || (keeps && !heroes.drawn)) return;
    ++heroes.chances;
    if (!keeps) {
        // Strong tea never draws the two lowest levels.
        const uint32_t level = strong ? 3 + heroes.chances % 3 : 1 + heroes.chances % 4;
        uint32_t talent = 1 + heroes.chances * 3 % TalentKinds;
        if (talent == owner->talent / 10u) talent = 1 + talent % TalentKinds;  // never the talent that he has
        heroes.drawn = talentOf(int(talent), int(level));
    }
    const uint16_t drawn = heroes.drawn;
    if (keeps && drawn) owner->talent = std::exchange(heroes.drawn, uint16_t(0));
    me.send(MSG_RESP_REFRESHHEROTALENT2{
        .result = kind, .hero = id, .talent = drawn, .nextFree = secondsUntil(heroes.freeTalent)});
}

void askForTalent(Account& me, const MSG_REQUEST_REFRESHHEROTALENT& m) {
    double& free = me.get<Heroes>().freeTalent;
    if (!me.get<Heroes>().find(m.hero) || m.kind > TalentFree ||
        (m.kind == TalentPaid && !pay(me, Sparks, tables().talentPrice())) ||
        (m.kind == TalentFree && now() < free))
        return me.send(
            MSG_RESP_REFRESHHEROTALENT2{.result = MSG_RESP_REFRESHHEROTALENT2::Refused, .hero = m.hero});
    if (m.kind == TalentFree) free = now() + ms(FreeDrawPause);
    drawTalent(me, m.kind, m.hero);
    if (m.kind == TalentPaid || m.kind == TalentFree) did(me, Deed::Talent);
}

void raiseTalent(Account& me, const MSG_REQUEST_VALUE& m) {  // message 1542
    Hero* owner = me.get<Heroes>().find(uint8_t(m.value));
    constexpr int highest = 5;
    const int level = owner ? owner->talent % 10 : highest;
    if (level >= highest || !take(me, OldRecipe, 5 * level)) return;
    me.send(MSG_RESP_HERO_TALENT_LEVEL_UP{
        {}, MSG_RESP_HERO_TALENT_LEVEL_UP::Learned, owner->id, ++owner->talent});
}

void learnSecondTalent(Account& me, const MSG_REQUEST_ACTIVATE_TALENT& m) {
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
    if (take(me, tea)) drawTalent(me, TalentPaid, uint32_t(m.target), tea == StrongTea);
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
    std::vector<const T_ItemInfo*> things;
    GetDBItemsByType(lesson, things);
    const auto found = std::ranges::find(things, item, &T_ItemInfo::Id);
    if (found == things.end()) return 0;
    return (*found)->GroupType == KeepsakeGroup ? lessonOf(uint16_t((*found)->Data), family) : (*found)->Data;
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
    on(learnSecondTalent);
    inRoleInfo([](Account& owner, MSG_RESP_ROLEINFO& m) {
        m.pendingTalent = owner.get<Heroes>().drawn;
        m.talentFreeTime = uint32_t(secondsUntil(owner.get<Heroes>().freeTalent));
    });
}

}  // namespace sample
