// Computes what each source adds to a hero's values, and why it adds nothing.
#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/GearTables.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/HouseKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/Heroes.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/Player_Power.h"
#include "Classes/Logic/Town/MissingHouse.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Heroes/HeroSources.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

using Card = HeroSourceCard;
enum : uint32_t {
    TextLevelOf = 123,
    TextNothingYet = 2044,
    TextVersesClosed = 2045,
    TextHasNoSkins = 2046,
    TextOnlyAwakenedRefine = 2049,
    TextPeakClosed = 2050,
    TextOnlyPurpleClimb = 2051,
    TextHasNoFolk = 2052,
    TextKnowsNoVerse = 2053,
    TextKnowsNoVerses = 34338,
    TextNeedsFourthStar = 44370,
    TextHasNoHeirloom = 117702,
    TextAwakenFirst = 117703,
    TextWearsNoHeirloom = 117704,
    TextNothingRefined = 117759,
    TextFateNotBegun = 123019,
    TextHasNoFate = 123098,
    TextWakeGuardianFirst = 125668
};

Card closed(uint32_t text) { return {.hint = GetTextInfo(text)}; }

std::string levelOf(int now, int most) { return formatText(GetTextInfo(TextLevelOf), now, most); }

using Values = uint32_t[HeroBonusCount];
bool anything(const Values& values) {
    return std::any_of(std::begin(values), std::end(values), [](uint32_t value) { return value; });
}
// Adds hit points and damage, for sources that give nothing else.
void add(Values& to, int32_t hitPoints, int32_t damage) {
    to[BonusHP] += uint32_t(hitPoints);
    to[BonusAttack] += uint32_t(damage);
}

// Returns the card of a source that the hero can use: it gives something, or is still empty. `level`: whether
// an empty card still shows its level.
enum EmptyLevel { HidesLevel, KeepsLevel };
Card open(Card card, EmptyLevel level = HidesLevel) {
    if (anything(card.now)) {
        card.status = Card::Gives;
        return card;
    }
    card.status = Card::Empty;
    card.hint = GetTextInfo(TextNothingYet);
    if (level == HidesLevel) card.level.clear();
    return card;
}

// Fates and guardians have an eighth value, which cards don't show.
using ValuesAndOneMore = uint32_t[HeroBonusCount + 1];
template <size_t N>
void take(Values& to, const uint32_t (&from)[N]) {
    std::copy_n(from, HeroBonusCount, to);
}

// --- The cards, one function for each source

Card peak(const Hero& hero, const T_HeroInfo& kind) {
    if (kind.UnFight || kind.Quality < QualityPurple) return closed(TextOnlyPurpleClimb);
    if (!hero.IsCanPeakLevel()) return closed(TextPeakClosed);
    int last = 0;
    while (heroBonusTables().GetTopLevelInfoByLvl(last + 1)) ++last;
    const TopLevelInfo *now = heroBonusTables().GetTopLevelInfoByLvl(hero.GetTopLevel()),
                       *top = heroBonusTables().GetTopLevelInfoByLvl(last);
    Card card{.level = levelOf(now ? now->Lv : 0, top ? top->Lv : 0), .canRaise = hero.GetTopLevel() < last};
    take(card.now, hero.peakBonuses());
    heroBonusTables().GetHeroTopLevelAttr(card.most, uint16_t(last));
    return open(card);
}

Card guardian(const Hero& hero, const T_HeroInfo& kind) {
    const T_HeroCamp* camp = kind.Race ? heroCampTables().GetHeroCampInfo(kind.Race) : nullptr;
    if (!camp) return closed(TextHasNoFolk);
    if (!player().IsBuilt(Houses::FolkMoot)) return {.hint = whyNoHouse(Houses::FolkMoot)};
    if (!isProtectorActive()) return closed(TextWakeGuardianFirst);
    const int level = player().GetProtectorLvl(kind.Race), last = int(camp->Levels.size());
    Card card{.level = levelOf(level, last), .canRaise = level < last};
    take(card.now, hero.protectorBonuses());
    ValuesAndOneMore most;
    heroCampTables().GetHeroProtectorAttrValue(most, kind.Race, uint8_t(last));
    take(card.most, most);
    return open(card, KeepsLevel);
}

Card fate(const Hero& hero, const T_HeroInfo& kind) {
    if (kind.UnFight) return closed(TextHasNoFate);
    const int32_t power = Player_Power::GetFeatureOpenBattlePower(FeatureHeroFate);
    if (int64_t(player().GetBattlePower()) < power)
        return {.hint = formatText(GetTextInfo(Texts::NeedsPower), power)};
    if (!hero.GetFateLvl()) return closed(TextFateNotBegun);
    const uint8_t last = Player_HeroFate::GetMaxLv(kind.Mark);
    Card card{.level = levelOf(hero.GetFateLvl(), last), .canRaise = hero.GetFateLvl() < last};
    take(card.now, hero.fateBonuses());
    ValuesAndOneMore most;
    Player_HeroFate::Instance()->GetHeroFateAttr(most, kind.Mark, last);
    take(card.most, most);
    return open(card);
}

Card skins(const Hero& hero, const T_HeroInfo& kind) {
    if (kind.UnFight || !heroSkinTables().HasHeroSkin(kind.Mark)) return closed(TextHasNoSkins);
    Card card{.canRaise = true, .format = Card::PlusWithoutZeros};
    take(card.now, hero.skinBonuses());
    return open(card);
}

// The hero's heirloom; null if he has none.
const SoulArmsInfoNode* armsOf(const Hero& hero) {
    const SoulArmsInfoNode* arms = hero.GetSoulArms();
    return arms && soulArmsTables().GetSoulArmsBaseInfo(arms->id) ? arms : nullptr;
}

Card refining(const Hero& hero, const T_HeroInfo& kind) {
    if (kind.UnFight || kind.Quality < QualityPurple) return closed(TextOnlyAwakenedRefine);
    if (!kind.Awake) return closed(TextNothingRefined);
    const SoulArmsInfoNode* arms = armsOf(hero);
    if (!arms) return closed(TextWearsNoHeirloom);
    Card card{.canRaise = true, .format = Card::PlusWithoutZeros};
    for (size_t i = 0; i < std::min<size_t>(arms->refineCount, std::size(arms->refines)); ++i)
        if (const auto* row = soulArmsTables().GetSoulArmsRefrineAttributeByID(arms->refines[i])) {
            const Values gains = {row->HP,    row->Attack, row->Tenacity, row->Hit_DMG,
                                  row->Dodge, row->Roquet, row->Crit};  // by `HeroBonus`
            for (int bonus = 0; bonus < HeroBonusCount; ++bonus) card.now[bonus] += gains[bonus];
        }
    return anything(card.now) ? open(card) : closed(TextNothingRefined);
}

Card soulArms(const Hero& hero, const T_HeroInfo& kind) {
    if (kind.UnFight || kind.Quality < QualityPurple) return closed(TextHasNoHeirloom);
    if (!kind.Awake) return closed(TextAwakenFirst);
    const SoulArmsInfoNode* arms = armsOf(hero);
    if (!arms) return closed(TextWearsNoHeirloom);
    const int last = soulArmsTables().GetSoulArmsMax();
    Card card{.level = levelOf(arms->level, last), .canRaise = arms->level < last};
    const SoulArmsLVInfo *now = soulArmsTables().GetSoulArmsLVInfo(arms->level),
                         *top = soulArmsTables().GetSoulArmsLVInfo(uint8_t(last));
    if (!now) return card;  // a level that the tables don't have: the card stays closed
    add(card.now, now->Hp, now->Attack);
    if (top) add(card.most, top->Hp, top->Attack);
    return open(card, KeepsLevel);
}

Card verses(const Hero& hero, const T_HeroInfo& kind) {
    if (kind.UnFight) return closed(TextKnowsNoVerse);
    const T_InscriptionLvlInfo* level = gearTables().GetPosyLevelInfo(hero.GetPosyLvl());
    if (kind.Star < VersesNeedStars || !hero.GetPosyLvl() || !level || !level->LvlMax)
        return closed(TextVersesClosed);
    Card card{.canRaise = true, .format = Card::Plus};
    const auto addRow = [&](const T_EquipmentLvlInfo* row) {
        if (row) add(card.now, row->Hp, row->Attack);
    };
    if (hero.HasPosys() == RuneWritten)
        addRow(gearTables().GetRunesLvlInfoById(hero.GetPosyIdByIndex(0)));
    else
        for (uint16_t line : hero.GetPosys()) addRow(gearTables().GetEquipmentLvlInfo(line));
    return open(card);
}

Card verseLevel(const Hero& hero, const T_HeroInfo& kind) {
    if (kind.UnFight) return closed(TextKnowsNoVerses);
    if (kind.Star < VersesNeedStars) return closed(TextNeedsFourthStar);
    int last = 0;
    while (last < UINT8_MAX && gearTables().GetPosyLevelInfo(uint8_t(last + 1))) ++last;
    const T_InscriptionLvlInfo *now = gearTables().GetPosyLevelInfo(hero.GetPosyLvl()),
                               *top = gearTables().GetPosyLevelInfo(uint8_t(last));
    if (!hero.GetPosyLvl() || !now) return open({.canRaise = true});
    Card card{.level = levelOf(hero.GetPosyLvl(), last), .canRaise = hero.GetPosyLvl() < last};
    add(card.now, now->Hp, now->Attack);
    if (top) add(card.most, top->Hp, top->Attack);
    if (!anything(card.most)) return open(card);
    card.status = Card::Gives;  // even if the first levels of versecraft add nothing
    return card;
}

Card cardOf(HeroSource source, const Hero& hero) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    switch (source) {
        case SourceVerseLevel: return verseLevel(hero, kind);
        case SourceVerses: return verses(hero, kind);
        case SourceSoulArms: return soulArms(hero, kind);
        case SourceRefining: return refining(hero, kind);
        case SourceSkins: return skins(hero, kind);
        case SourceFate: return fate(hero, kind);
        case SourceGuardian: return guardian(hero, kind);
        case SourcePeak: return peak(hero, kind);
        case HeroSources_End: break;
    }
    return {};
}

}  // namespace

std::vector<std::pair<HeroSource, HeroSourceCard>> heroSources(const Hero& hero) {
    std::vector<std::pair<HeroSource, HeroSourceCard>> cards;
    for (int source = HeroSources_End - 1; source >= 0; --source)
        cards.emplace_back(HeroSource(source), cardOf(HeroSource(source), hero));
    std::stable_sort(cards.begin(), cards.end(),
                     [](const auto& a, const auto& b) { return a.second.status < b.second.status; });
    return cards;
}
