#include "Classes/UI/Heroes/HeroHandleFrame.h"

#include <algorithm>

#include "Classes/Data/Heroes.h"
#include "Classes/Data/ItemTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Object/Hero.h"
#include "Classes/Logic/Player/Own.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/Platform/device/AudioManager.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Heroes/HeroBookLessons.h"
#include "Classes/UI/Heroes/HeroFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Heroes/HeroPrice.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

namespace {

constexpr int ReadSound = 903, LearnedEffect = 10, ButtonEffect = 91;
constexpr uint32_t TextAtLimit = 991304;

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
                    .room = [this] { return hero() ? progress().room : 0; },
                    .sayEnough = [this] { say(progress().limitText); }},
                   [this] {
                       showProgress();
                       _updateBtnUpgradeUI();
                   });
    const char* views[] = {"HeroDevourCanvs.InfoCanvs", "HeroDevourCanvs.InfoCanvs1"};
    for (size_t i = 0; i < m_views.size(); ++i) {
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
    m_promotion->Find<D_Label>("Consume")->SetTextId(TextCostOfStar);
    m_promotion->Find<D_Label>("BtnPromotion.Label")->SetTextId(Texts::Promote);
}

Hero* HeroHandleFrame::hero() const { return ownHero(m_hero); }

const BookLesson& HeroHandleFrame::lesson() const { return bookLesson(m_mode); }
BookProgress HeroHandleFrame::progress(int64_t chosen) const { return lesson().progress(*hero(), chosen); }

void HeroHandleFrame::ShowFor(const ScreenTarget& target) { goShow(target.hero, E_HeroHandle(target.tab)); }

void HeroHandleFrame::goShow(uint32_t hero, E_HeroHandle mode, BaseFrame* caller) {
    m_caller = caller;
    m_hero = hero;
    m_mode = mode;
    m_lock.release();
    openOrUpdate();
}

void HeroHandleFrame::_initData() {
    FormBase::_initData();
    m_effects.stop();
    m_learned.stop();
    m_view = m_views[m_mode];
    for (D_Canvas* view : m_views) view->setVisible(view == m_view);
    changeTab(m_mode);
    if (!hero() || !hero()->GetHeroInfo()) return;
    m_books.open(m_view->Find<D_ListBox>("DevourListBox"), lesson().slots, lesson().books());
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
    for (int i = 0; i < int(m_tabs.size()); ++i) {
        D_Canvas* tab = m_tabs[size_t(i)];
        tab->setTag(i);
        showTab(tab, i == shown);
    }
}

void HeroHandleFrame::_tabBtnClick(D_Control* tab) {
    if (tab->getTag() == m_mode) return;
    // Lessons for skills begin with those from other heroes. Their page has a button for books.
    if (tab->getTag() == HandleSkill) return _heroesClick(nullptr);
    goShow(m_hero, HandleExp, m_caller);
}

// Opens the lessons from other heroes.
void HeroHandleFrame::_heroesClick(D_Control*) {
    const Hero* hero = this->hero();
    m_effects.stop();
    Close();
    HeroFrame::Instance()->DirectShowHeroDevour(hero);
    HeroFrame::Instance()->SetReturnFrame(m_caller);  // opening the window has reset it
}

void HeroHandleFrame::_backClick(D_Control*) {
    m_effects.stop();
    const Hero* hero = this->hero();
    Close();
    if (BaseFrame* caller = m_caller) return caller->ShowFrame();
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
    return lesson().valueOf(*book, *hero());
}

void HeroHandleFrame::btnUpgradeClick(D_Control*) {
    const bool precious = std::ranges::any_of(m_books.chosen(), [this](ItemInfo book) {
        const T_ItemInfo* item = itemTables().GetItemDBInfo(book.id);
        return item && lesson().isPrecious(*item);
    });
    if (precious) return AlertFrame::Instance()->Show(AlertBooksPrecious, {int(m_hero), m_mode}, this);
    DevourItemForHero();
}

void HeroHandleFrame::DevourItemForHero() {
    if (!hero() || !m_books.give(int(m_hero), lesson().way)) return;
    AudioManager::Instance()->PlayEffect(ReadSound);
    m_learned.play(LearnedEffect, m_view->Find("SkillCanvs.ImgCanvs"));
}

// --- The hero's level and skill, now and after the chosen books

void HeroHandleFrame::ShowHeroInfo() { showReader(m_view->Find<D_Canvas>("HeroCanvs"), *hero()); }

void HeroHandleFrame::showProgress() {
    const int64_t chosen = m_books.pending();
    const BookProgress progress = this->progress(chosen);
    const HeroBar after = chosen ? progress.barAfter : progress.bar;
    const bool reachesNextLevel = progress.levelAfter > progress.level;
    auto* canvas = m_view->Find<D_Canvas>("SkillCanvs");
    showBar(canvas, "ProCreate", progress.bar);
    showBar(canvas, "ProCreateAdd", reachesNextLevel ? HeroBar{after.maximum, after.maximum} : after);
    canvas->SetText("ExpNumLabel", after.text());
    showGain(canvas, "ExpAddNumLabel", chosen);
    lesson().show(m_view, *hero(), progress);
}

// --- Stars

bool HeroHandleFrame::needsStar() const { return progress().needsStar; }

void HeroHandleFrame::_updateBtnUpgradeUI() {
    auto* button = m_view->Find<D_Canvas>("UpgradeCanvs");
    button->setVisible(!needsStar());
    m_views[HandleExp]->Show("LimitLabel", needsStar());
    enableButton(button, !m_books.chosen().empty());
}

void HeroHandleFrame::_refreshBottomUI() {
    m_effects.stop();
    m_choice->setVisible(!needsStar());
    m_promotion->setVisible(needsStar());
    if (needsStar()) return _refreshPromotionUI();
    m_books.showShelf();
    m_choice->Show("Empty", m_books.isShelfEmpty());
    m_choice->SetText("Empty.Label", lesson().emptyShelf);
}

void HeroHandleFrame::_refreshPromotionUI() {
    const bool ready = ShowHeroPrice(m_promotion, *hero()->GetHeroInfo());
    auto* button = m_promotion->Find<D_Canvas>("BtnPromotion");
    enableButton(button, true);
    glowForPromotion(m_effects, m_view->Find("HeroCanvs.StarImg"));
    if (ready) m_effects.add(ButtonEffect, button);
}

void HeroHandleFrame::btnPromotionClick(D_Control*) {
    if (hero()) PayHeroStar(*hero(), this);
}

void HeroHandleFrame::RefreshReqUpgradeHeroStar() {
    if (!IsShow()) return;
    m_lock.take();
    enableButton(m_promotion->Find<D_Canvas>("BtnPromotion"), false);
}

void HeroHandleFrame::RespUpgradeHeroStar() {
    if (!IsShow() || !hero()) return;
    m_promotion->markAsNew();  // a tap that was meant for this star must not buy the next one
    goShow(m_hero, m_mode, m_caller);
    CheerNewStar(m_effects, m_view->Find("HeroCanvs.IconImg"), WreathForPortrait);
}
