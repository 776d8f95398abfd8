#include "Classes/UI/Heroes/HeroHandleFrame.h"

#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroTables.h"
#include "Classes/Data/ItemKinds.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Net/NetCenter/BagMessages.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Base/PlaceBehind.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroPrice.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr int ReadSound = 903, LearnedEffect = 10, ButtonEffect = 91;
enum : uint32_t {
    TextLevel = 994315,
    TextCosts = 34122,
    TextNoLevelBooks = 991492,
    TextNoSkillBooks = 991493,
    TextAtLimit = 991304,
    TextNextStar = 991305
};

// How far a hero is, and how far the chosen books take him.
struct Progress {
    int level, levelAfter;
    HeroBar bar, barAfter;
    int64_t room;        // experience that he can still learn, without the chosen books
    uint32_t limitText;  // text for a hero who can't learn more
    bool needsStar;      // whether his next step is another star
};

// A lesson from books: for a hero's level, or for his skill.
struct Lesson {
    E_UseItem way;        // how the server is told to use the books
    int slots;            // how many kinds of books fit on the table
    uint32_t emptyShelf;  // text for a player without books: where he gets some

    Lesson(E_UseItem way, int slots, uint32_t emptyShelf) : way(way), slots(slots), emptyShelf(emptyShelf) {}
    virtual std::vector<const T_ItemInfo*> books() const = 0;
    virtual bool isPrecious(const T_ItemInfo& book) const = 0;  // whether the player is asked before its use
    virtual int valueOf(const T_ItemInfo& book, const Hero& reader) const = 0;  // 0: the hero can't use it
    virtual Progress progress(const Hero& h, int64_t chosen) const = 0;  // `chosen`: experience from books
    // Shows what only this lesson's view has.
    virtual void show(D_Canvas* view, const Hero& h, const Progress& progress) const = 0;
};

void showGain(D_Canvas* canvas, const char* label, int64_t gain) {
    canvas->Show(label, gain > 0);
    canvas->SetText(label, formatText("+%lld", static_cast<long long>(gain)));
}

struct LevelLesson : Lesson {
    LevelLesson() : Lesson(TeachLevel, 3, TextNoLevelBooks) {}

    std::vector<const T_ItemInfo*> books() const override {
        std::vector<const T_ItemInfo*> items;
        GetDBItemsByType(LevelLessons, items);
        return items;
    }
    bool isPrecious(const T_ItemInfo&) const override { return false; }
    int valueOf(const T_ItemInfo& book, const Hero&) const override { return book.Data; }

    Progress progress(const Hero& h, int64_t chosen) const override {
        const uint16_t kind = h.GetBaseID();
        const int level = int(h.GetLvl()), most = h.GetHeroInfo()->MaxLvl;
        const int64_t exp = h.GetExp() + chosen,
                      end = heroTables().GetHeroUpgradeExp(kind, uint8_t(most - 1));
        const int after = heroTables().GetHeroLevel(kind, uint32_t(exp));
        // Levels beyond the limit of his stars aren't shown.
        const bool grows = level < most;
        HeroBar bar = HeroExpBar(kind, grows ? std::min(after, most - 1) : level, exp);
        if (bar.full() || (grows && after >= most)) bar.value = bar.maximum;
        const bool hasNextStar = h.GetHeroInfo()->NextID;
        return {.level = level,
                .levelAfter = after,
                .bar = HeroExpBar(kind, level, h.GetExp()),
                .barAfter = bar,
                .room = end - h.GetExp(),
                .limitText = hasNextStar ? TextNextStar : Texts::CantLearnMore,
                .needsStar = hasNextStar && level == most};
    }

    void show(D_Canvas* view, const Hero&, const Progress& progress) const override {
        auto* canvas = view->Find<D_Canvas>("SkillCanvs");
        canvas->SetText("SkillLabel", TextLevel);
        canvas->SetText("SkillLvl", std::to_string(progress.level));
        showGain(canvas, "LvAddNumLabel", progress.levelAfter - progress.level);
        placeBehind(canvas->Find("SkillLabel"), canvas->Find("SkillLvl"), 6);
        placeBehind(canvas->Find("SkillLvl"), canvas->Find("LvAddNumLabel"), 12);
        canvas->SetPicture("ImgCanvs.ImgBkg", "ui/res/task/face_bkg.png");
    }
};

struct SkillLesson : Lesson {
    SkillLesson() : Lesson(TeachSkill, 5, TextNoSkillBooks) {}

    // Books for skills before keepsakes.
    std::vector<const T_ItemInfo*> books() const override {
        std::vector<const T_ItemInfo*> items;
        GetDBItemsByType(SkillLessons, items);
        std::ranges::stable_sort(items, {}, [](const T_ItemInfo* item) {
            const bool book = item->ItemType == SkillBookKind;
            return std::tuple(!book, item->Quality, book ? 0 : item->Id);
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
        // Keepsakes of the reader's own family give twice as much.
        const T_HeroInfo* friendly = GetItemMatchHeroDBInfo(book.Id);
        if (!friendly) return 0;
        return friendly->Mark == reader.GetHeroInfo()->Mark ? 2 * friendly->Exp : friendly->Exp;
    }

    Progress progress(const Hero& h, int64_t chosen) const override {
        const uint16_t kind = h.GetBaseID();
        const int64_t exp = h.GetSkillExp() + chosen,
                      end = heroTables().GetHeroSkillUpgradeExp(kind, uint8_t(HeroSkillLevels(kind) - 1));
        const int after = heroTables().GetHeroSkillLevel(kind, uint32_t(exp));
        return {.level = h.GetSkillLvl(),
                .levelAfter = after,
                .bar = HeroSkillBar(kind, h.GetSkillLvl(), h.GetSkillExp()),
                .barAfter = HeroSkillBar(kind, after, exp),
                .room = end - h.GetSkillExp(),
                .limitText = Player_HeroFate::hasLevelsLeft(h) ? Texts::FateHelps : Texts::CantLearnMore,
                .needsStar = false};
    }

    void show(D_Canvas* view, const Hero& h, const Progress& progress) const override {
        const uint16_t kind = h.GetBaseID();
        const int most = HeroSkillLevels(kind);
        const T_SkillInfo* skill =
            skillTables().GetSkillInfo(uint16_t(h.GetHeroInfo()->Skill1), uint8_t(progress.level));
        auto* canvas = view->Find<D_Canvas>("SkillCanvs");
        canvas->SetText("SkillName", skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
        canvas->SetPicture("ImgCanvs.ImgBkg", skill ? skill->Icon : "ui/res/task/face_bkg.png");
        canvas->Show("ImgCanvs.SkillImg", false);
        canvas->SetText("SkillNowLv", formatText("%d/%d", progress.levelAfter, most));
        showGain(canvas, "FateAddLvLabel", h.GetSkillLvlAll() - progress.level);
        view->Show("FateLvlTip", progress.level >= most && Player_HeroFate::hasLevelsLeft(h));
    }
};

// The lessons, by `E_HeroHandle`.
const LevelLesson levelLesson;
const SkillLesson skillLesson;
const Lesson* const lessons[] = {&levelLesson, &skillLesson};
static_assert(std::size(lessons) == HandleSkill + 1);

}  // namespace

HeroHandleFrame::HeroHandleFrame() : FormBase("HeroBook.xml") {
    NC::AddListener(NC::StarRequested, [this] { RefreshReqUpgradeHeroStar(); });
}

void HeroHandleFrame::_initUI() {
    FormBase::_initUI();
    onClick("BackImg", &HeroHandleFrame::_backClick);
    find(m_choice, "HeroDevourCanvs.ChoiceCanvs");
    find(m_promotion, "HeroDevourCanvs.PromotionCanvs");
    m_books.attach(this, get<D_ListBox>("HeroDevourCanvs.ChoiceCanvs.BookListBox"),
                   {.value = [this](uint16_t item) { return valueOf(item); },
                    .room = [this] { return hero() ? lessons[m_mode]->progress(*hero(), 0).room : 0; },
                    .sayEnough = [this] { say(lessons[m_mode]->progress(*hero(), 0).limitText); }},
                   [this] {
                       showProgress();
                       _updateBtnUpgradeUI();
                   });
    const char* views[] = {"HeroDevourCanvs.InfoCanvs", "HeroDevourCanvs.InfoCanvs1"};
    for (size_t i = 0; i < 2; ++i) {
        find(m_views[i], views[i]);
        find(m_tabs[i], "CanvasTab_" + std::to_string(i + 1));
        onClick(m_tabs[i], &HeroHandleFrame::_tabBtnClick);
        onClick(m_views[i]->Find("UpgradeCanvs"), &HeroHandleFrame::btnUpgradeClick);
    }
    onClick(m_views[HandleSkill]->Find("HeroAdd"), &HeroHandleFrame::_heroesClick, Silent);
    onClick(m_promotion->Find("BtnPromotion"), &HeroHandleFrame::btnPromotionClick);
    for (const char* icon : {"MoneyImg", "HonorImg", "StarImg"})
        onClick(m_promotion->Find(icon), &HeroHandleFrame::_IconClick, Silent);
}

void HeroHandleFrame::_setText() {
    FormBase::_setText();
    m_tabs[HandleExp]->Find<D_Label>("Label")->SetTextId(Texts::Learn);
    m_tabs[HandleSkill]->Find<D_Label>("Label")->SetTextId(Texts::Practice);
    m_views[HandleExp]->Find<D_Label>("UpgradeCanvs.Label")->SetTextId(Texts::Learn);
    m_views[HandleExp]->Find<D_Label>("LimitLabel")->SetTextId(TextAtLimit);
    m_views[HandleSkill]->Find<D_Label>("UpgradeCanvs.Label")->SetTextId(Texts::Improve);
    m_views[HandleSkill]->Find<D_Label>("FateLvlTip")->SetTextId(Texts::FateHelps);
    m_views[HandleSkill]->Find<D_Label>("HeroAdd.Label")->SetTextId(Texts::Heroes);
    m_views[HandleSkill]->Find<D_Label>("PropsAdd.Label")->SetTextId(Texts::Books);
    m_promotion->Find<D_Label>("Consume")->SetTextId(TextCosts);
    m_promotion->Find<D_Label>("BtnPromotion.Label")->SetTextId(Texts::Promote);
}

Hero* HeroHandleFrame::hero() const { return ownHero(m_hero); }

void HeroHandleFrame::goShow(uint32_t hero, E_HeroHandle mode, BaseFrame* from) {
    m_return = from;
    m_hero = hero;
    m_mode = mode;
    m_lock.release();
    openOrUpdate();
}

void HeroHandleFrame::_initData() {
    FormBase::_initData();
    m_effects.stop();
    m_view = m_views[m_mode];
    for (D_Canvas* view : m_views) view->setVisible(view == m_view);
    changeTab(m_mode);
    if (!hero() || !hero()->GetHeroInfo()) return;
    const Lesson& lesson = *lessons[m_mode];
    m_books.open(m_view->Find<D_ListBox>("DevourListBox"), lesson.slots, lesson.books());
    showLesson();
}

void HeroHandleFrame::learned(E_HeroHandle mode) {
    if (IsShow() && m_mode == mode && hero()) showLesson();
}

void HeroHandleFrame::showLesson() {
    ShowHeroInfo();
    showProgress();
    _updateBtnUpgradeUI();
    _refreshBottomUI();
}

// --- Tabs and buttons that lead to other pages

void HeroHandleFrame::changeTab(int shown) {
    for (int i = 0; i < 2; ++i) {
        D_Canvas* tab = m_tabs[size_t(i)];
        tab->setTag(i);
        showTab(tab, i == shown);
    }
}

void HeroHandleFrame::_tabBtnClick(D_Control* tab) {
    if (tab->getTag() == m_mode) return;
    if (tab->getTag() == HandleSkill) return _heroesClick(nullptr);
    goShow(m_hero, HandleExp, m_return);
}

// Opens the lessons from other heroes.
void HeroHandleFrame::_heroesClick(D_Control*) {
    const Hero* hero = this->hero();
    m_effects.stop();
    Close();
    HeroFrame::Instance()->DirectShowHeroDevour(hero);
    HeroFrame::Instance()->SetReturnFrame(m_return);  // opening the window has reset it
}

void HeroHandleFrame::_backClick(D_Control*) {
    m_effects.stop();
    const Hero* hero = this->hero();
    Close();
    if (m_return) return m_return->ShowFrame();
    HeroFrame::Instance()->DirectShowHeroInfo(hero);
}

void HeroHandleFrame::_closeClickEvt(D_Control* control) {
    m_effects.stop();
    FormBase::_closeClickEvt(control);
    if (GameFrame* city = GameFrame::Instance()) city->CheckPlayAchievementTask();
}

// --- Books

int HeroHandleFrame::valueOf(uint16_t id) const {
    const T_ItemInfo* book = itemTables().GetItemDBInfo(id);
    if (!book || !hero() || CItemMgr::Instance()->GetItemNumByID(id) < 1) return 0;
    return lessons[m_mode]->valueOf(*book, *hero());
}

void HeroHandleFrame::btnUpgradeClick(D_Control*) {
    const bool precious = std::ranges::any_of(m_books.chosen(), [this](ItemInfo book) {
        const T_ItemInfo* item = itemTables().GetItemDBInfo(book.id);
        return item && lessons[m_mode]->isPrecious(*item);
    });
    if (precious) return AlertFrame::Instance()->Show(AlertBooksPrecious, {int(m_hero), m_mode}, this);
    DevourItemForHero();
}

void HeroHandleFrame::DevourItemForHero() {
    if (!hero() || !m_books.give(int(m_hero), lessons[m_mode]->way)) return;
    AudioManager::Instance()->PlayEffect(ReadSound);
    m_effects.add(LearnedEffect, m_view->Find("SkillCanvs.ImgCanvs"));
}

// --- The hero's level and skill, now and after the chosen books

void HeroHandleFrame::ShowHeroInfo() {
    const Hero& h = *hero();
    const T_HeroInfo& kind = *h.GetHeroInfo();
    auto* portrait = m_view->Find<D_Canvas>("HeroCanvs");
    portrait->Find<D_Image>("IconImg")->SetImage(kind.Icon_s);
    portrait->Find<D_Label>("LvlLabel")->SetTextId(uint32_t(kind.NameID));
    SetHeroBkgByHero(portrait->Find<D_Image>("HeadBkImg"), &h);
    ShowHeroStars(portrait, &h);
}

void HeroHandleFrame::showProgress() {
    const int64_t chosen = m_books.pending();
    const Progress progress = lessons[m_mode]->progress(*hero(), chosen);
    const HeroBar after = chosen ? progress.barAfter : progress.bar;
    const bool rises = progress.levelAfter > progress.level;
    auto* canvas = m_view->Find<D_Canvas>("SkillCanvs");
    const auto fill = [&](const char* name, HeroBar bar) {
        auto* control = canvas->Find<D_Progress>(name);
        control->SetMaximum(bar.maximum);
        control->SetContentValue(bar.value);
    };
    fill("ProCreate", progress.bar);
    fill("ProCreateAdd", rises ? HeroBar{after.maximum, after.maximum} : after);
    canvas->SetText("ExpNumLabel", after.text());
    showGain(canvas, "ExpAddNumLabel", chosen);
    lessons[m_mode]->show(m_view, *hero(), progress);
}

// --- Stars

bool HeroHandleFrame::needsStar() const { return lessons[m_mode]->progress(*hero(), 0).needsStar; }

void HeroHandleFrame::_updateBtnUpgradeUI() {
    auto* button = m_view->Find<D_Canvas>("UpgradeCanvs");
    button->setVisible(!needsStar());
    m_views[HandleExp]->Show("LimitLabel", needsStar());
    button->SetTouchEnable(!m_books.chosen().empty());
    button->Find<D_Image>("BkgImg")->SetGray(m_books.chosen().empty());
}

void HeroHandleFrame::_refreshBottomUI() {
    m_effects.stop();
    m_choice->setVisible(!needsStar());
    m_promotion->setVisible(needsStar());
    if (needsStar()) return _refreshPromotionUI();
    m_books.showShelf();
    m_choice->Show("Empty", m_books.isShelfEmpty());
    m_choice->SetText("Empty.Label", lessons[m_mode]->emptyShelf);
}

void HeroHandleFrame::_refreshPromotionUI() {
    const bool ready = ShowHeroPrice(m_promotion, *hero()->GetHeroInfo());
    auto* button = m_promotion->Find<D_Canvas>("BtnPromotion");
    button->SetTouchEnable(true);
    button->Find<D_Image>("BkgImg")->SetGray(false);
    glowForPromotion(m_effects, m_view->Find("HeroCanvs.StarImg"));
    if (ready) m_effects.add(ButtonEffect, button);
}

void HeroHandleFrame::btnPromotionClick(D_Control*) {
    if (hero()) PayHeroStar(*hero(), this);
}

void HeroHandleFrame::RefreshReqUpgradeHeroStar() {
    if (!IsShow()) return;
    m_lock.take();
    auto* button = m_promotion->Find<D_Canvas>("BtnPromotion");
    button->Find<D_Image>("BkgImg")->SetGray(true);
    button->SetTouchEnable(false);
}

void HeroHandleFrame::RespUpgradeHeroStar() {
    if (!IsShow() || !hero()) return;
    m_promotion->markAsNew();
    goShow(m_hero, m_mode, m_return);
    CheerNewStar(m_effects, m_view->Find("HeroCanvs.IconImg"), WreathForPortrait);
}

void HeroHandleFrame::ShowFor(const ScreenTarget& target) { goShow(target.hero, E_HeroHandle(target.tab)); }
