#include "Classes/UI/Heroes/HeroBookLessons.h"

#include <algorithm>
#include <tuple>

#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/Widgets/D_Canvas.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

// Icon of a lesson that has no picture of a skill.
constexpr const char* PlainIcon = "ui/res/task/face_bkg.png";
enum : uint32_t {
    TextLevel = 994315,
    TextNoLevelBooks = 991492,
    TextNoSkillBooks = 991493,
    TextNextStar = 991305
};

// --- For the hero's level

struct LevelLesson final : BookLesson {
    LevelLesson() {
        way = TeachLevel;
        slots = 3;
        emptyShelf = TextNoLevelBooks;
    }

    std::vector<const T_ItemInfo*> books() const override {
        std::vector<const T_ItemInfo*> items;
        GetDBItemsByType(LevelLessons, items);
        return items;
    }
    bool isPrecious(const T_ItemInfo&) const override { return false; }
    int valueOf(const T_ItemInfo& book, const Hero&) const override { return book.Data; }

    BookProgress progress(const Hero& hero, int64_t chosen) const override {
        const uint16_t kind = hero.GetBaseID();
        const int level = int(hero.GetLvl()), limit = hero.GetHeroInfo()->MaxLvl;
        const int64_t expAfter = hero.GetExp() + chosen,
                      expOfLimit = heroTables().GetHeroUpgradeExp(kind, uint8_t(limit - 1));
        const int levelAfter = heroTables().GetHeroLevel(kind, uint32_t(expAfter));
        // If the books take a hero up to the limit that his stars set, `barAfter` is the full bar of the
        // level before the limit.
        const bool isBelowLimit = level < limit;
        HeroBar barAfter = HeroExpBar(kind, isBelowLimit ? std::min(levelAfter, limit - 1) : level, expAfter);
        if (barAfter.full() || (isBelowLimit && levelAfter >= limit)) barAfter.value = barAfter.maximum;
        const bool hasNextStar = hero.GetHeroInfo()->NextID;
        return {.level = level,
                .levelAfter = levelAfter,
                .bar = HeroExpBar(kind, level, hero.GetExp()),
                .barAfter = barAfter,
                .room = expOfLimit - hero.GetExp(),
                .limitText = hasNextStar ? TextNextStar : Texts::CantLearnMore,
                .needsStar = hasNextStar && level == limit};
    }

    void show(D_Canvas* view, const Hero&, const BookProgress& progress) const override {
        auto* canvas = view->Find<D_Canvas>("SkillCanvs");
        canvas->SetText("SkillLabel", TextLevel);
        canvas->SetText("SkillLvl", std::to_string(progress.level));
        showGain(canvas, "LvAddNumLabel", progress.levelAfter - progress.level);
        placeBehind(canvas->Find("SkillLabel"), canvas->Find("SkillLvl"), 6);
        placeBehind(canvas->Find("SkillLvl"), canvas->Find("LvAddNumLabel"), 12);
        canvas->SetPicture("ImgCanvs.ImgBkg", PlainIcon);
    }
};

// --- For the hero's skill

struct SkillLesson final : BookLesson {
    SkillLesson() {
        way = TeachSkill;
        slots = 5;
        emptyShelf = TextNoSkillBooks;
    }

    // Books come before keepsakes, and common ones before precious ones.
    std::vector<const T_ItemInfo*> books() const override {
        std::vector<const T_ItemInfo*> items;
        GetDBItemsByType(SkillLessons, items);
        std::ranges::stable_sort(items, {}, [](const T_ItemInfo* item) {
            const bool isBook = item->ItemType == SkillBookKind;
            return std::tuple(!isBook, item->Quality, isBook ? 0 : item->Id);
        });
        return items;
    }
    bool isPrecious(const T_ItemInfo& book) const override {
        constexpr int common = 2;  // the highest quality that isn't precious
        return book.Quality > common;
    }

    int valueOf(const T_ItemInfo& book, const Hero& reader) const override {
        if (book.GroupType == ThingGroup) return book.Data;
        if (book.GroupType != KeepsakeGroup) return 0;
        const T_HeroInfo* giver = GetItemMatchHeroDBInfo(book.Id);
        return giver ? knowledge(*giver, reader) : 0;
    }

    BookProgress progress(const Hero& hero, int64_t chosen) const override {
        const uint16_t kind = hero.GetBaseID();
        const int64_t expAfter = hero.GetSkillExp() + chosen,
                      expOfLimit =
                          heroTables().GetHeroSkillUpgradeExp(kind, uint8_t(HeroSkillLevels(kind) - 1));
        const int levelAfter = heroTables().GetHeroSkillLevel(kind, uint32_t(expAfter));
        return {.level = hero.GetSkillLvl(),
                .levelAfter = levelAfter,
                .bar = HeroSkillBar(kind, hero.GetSkillLvl(), hero.GetSkillExp()),
                .barAfter = HeroSkillBar(kind, levelAfter, expAfter),
                .room = expOfLimit - hero.GetSkillExp(),
                .limitText = Player_HeroFate::hasLevelsLeft(hero) ? Texts::FateHelps : Texts::CantLearnMore,
                .needsStar = false};
    }

    void show(D_Canvas* view, const Hero& hero, const BookProgress& progress) const override {
        const int most = HeroSkillLevels(hero.GetBaseID());
        const T_SkillInfo* skill =
            skillTables().GetSkillInfo(uint16_t(hero.GetHeroInfo()->Skill1), uint8_t(progress.level));
        auto* canvas = view->Find<D_Canvas>("SkillCanvs");
        canvas->SetText("SkillName", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
        canvas->SetPicture("ImgCanvs.ImgBkg", skill ? skill->Icon : PlainIcon);
        canvas->Show("ImgCanvs.SkillImg", false);
        canvas->SetText("SkillNowLv", formatText("%d/%d", progress.levelAfter, most));
        const int levelsFromFate = hero.GetSkillLvlAll() - progress.level;
        showGain(canvas, "FateAddLvLabel", levelsFromFate);
        view->Show("FateLvlTip", progress.level >= most && Player_HeroFate::hasLevelsLeft(hero));
    }
};

const LevelLesson levelLesson;
const SkillLesson skillLesson;

}  // namespace

const BookLesson& bookLesson(E_HeroHandle mode) {
    switch (mode) {
        case HandleExp: return levelLesson;
        case HandleSkill: return skillLesson;
    }
    return levelLesson;
}

int knowledge(const T_HeroInfo& teacher, const Hero& pupil) {
    return teacher.lessonFor(pupil.GetHeroInfo()->Mark);
}

void showReader(D_Canvas* portrait, const Hero& hero) {
    const T_HeroInfo& kind = *hero.GetHeroInfo();
    portrait->SetPicture("IconImg", kind.Icon_s);
    portrait->SetText("LvlLabel", uint32_t(kind.NameID));
    SetHeroBkgByHero(portrait->Find<D_Image>("HeadBkImg"), &hero);
    ShowHeroStars(portrait, &hero);
}

void showGain(D_Canvas* canvas, const char* label, int64_t gain) {
    canvas->Show(label, gain > 0);
    canvas->SetText(label, formatText("+%lld", static_cast<long long>(gain)));
}

void showBar(D_Canvas* canvas, const char* name, const HeroBar& bar) {
    auto* control = canvas->Find<D_Progress>(name);
    control->SetMaximum(bar.maximum);
    control->SetContentValue(bar.value);
}

void enableButton(D_Canvas* button, bool on) {
    button->SetTouchEnable(on);
    button->Find<D_Image>("BkgImg")->SetGray(!on);
}
