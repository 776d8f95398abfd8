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

constexpr int ReadSound = 903;
enum : uint32_t { TextLevel = 994315, TextCosts = 34122, TextAtLimit = 991304, TextNextStar = 991305 };
// Texts for an empty shelf, by mode: where the player gets books.
constexpr uint32_t emptyShelf[] = {991492, 991493};
// The server's numbers for the two uses of books, by mode.
constexpr int ways[] = {1, 4};
// How many kinds of books fit on the table, by mode.
constexpr int slots[] = {3, 5};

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
                    .room = [this] { return room(); },
                    .sayEnough = [this] { say(limitText()); }},
                   [this] {
                       refreshExpAddNumLabel();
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
    IsShow() ? _initData() : Show();
}

void HeroHandleFrame::_initData() {
    FormBase::_initData();
    stopEffects();
    m_view = m_views[m_mode];
    for (D_Canvas* view : m_views) view->setVisible(view == m_view);
    changeTab(m_mode);
    if (!hero() || !hero()->GetHeroInfo()) return;
    m_books.open(m_view->Find<D_ListBox>("DevourListBox"), slots[m_mode], books());
    ShowHeroInfo();
    _updateBtnUpgradeUI();
    _refreshBottomUI();
}

void HeroHandleFrame::learned(E_HeroHandle mode) {
    if (!IsShow() || m_mode != mode || !hero()) return;
    ShowHeroInfo();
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
    stopEffects();
    Close();
    HeroFrame::Instance()->DirectShowHeroDevour(hero);
    HeroFrame::Instance()->SetReturnFrame(m_return);  // opening the window has reset it
}

void HeroHandleFrame::_backClick(D_Control*) {
    stopEffects();
    const Hero* hero = this->hero();
    Close();
    if (m_return) return m_return->ShowFrame();
    HeroFrame::Instance()->DirectShowHeroInfo(hero);
}

void HeroHandleFrame::_closeClickEvt(D_Control* control) {
    stopEffects();
    FormBase::_closeClickEvt(control);
    if (GameFrame* city = GameFrame::Instance()) city->CheckPlayAchievementTask();
}

// --- Books

int HeroHandleFrame::valueOf(uint16_t id) const {
    const T_ItemInfo* item = itemTables().GetItemDBInfo(id);
    const Hero* hero = this->hero();
    if (!item || !hero || CItemMgr::Instance()->GetItemNumByID(id) < 1) return 0;
    if (m_mode == HandleExp || item->GroupType == ThingGroup) return item->Data;
    if (item->GroupType != KeepsakeGroup) return 0;
    // Keepsakes of the hero's own family give twice as much.
    const T_HeroInfo* friendly = GetItemMatchHeroDBInfo(id);
    if (!friendly) return 0;
    return friendly->Mark == hero->GetHeroInfo()->Mark ? 2 * friendly->Exp : friendly->Exp;
}

int64_t HeroHandleFrame::room() const {
    if (!hero()) return 0;
    const Hero& h = *hero();
    const uint16_t kind = h.GetBaseID();
    if (m_mode == HandleExp)
        return int64_t(heroTables().GetHeroUpgradeExp(kind, uint8_t(h.GetHeroInfo()->MaxLvl - 1))) -
               h.GetExp();
    return int64_t(heroTables().GetHeroSkillUpgradeExp(kind, uint8_t(HeroSkillLevels(kind) - 1))) -
           h.GetSkillExp();
}

// The text for a hero who can't learn more from books. It names what raises the limit, if anything does.
uint32_t HeroHandleFrame::limitText() const {
    if (m_mode == HandleExp && hero()->GetHeroInfo()->NextID) return TextNextStar;
    return m_mode == HandleSkill && Player_HeroFate::hasLevelsLeft(*hero()) ? Texts::FateHelps
                                                                            : Texts::CantLearnMore;
}

// Books that the player can use in this mode: those for skills before keepsakes.
std::vector<const T_ItemInfo*> HeroHandleFrame::books() const {
    std::vector<const T_ItemInfo*> items;
    GetDBItemsByType(m_mode, items);
    if (m_mode == HandleSkill)
        std::stable_sort(items.begin(), items.end(), [](const T_ItemInfo* a, const T_ItemInfo* b) {
            const auto rank = [](const T_ItemInfo& item) {
                const bool book = item.ItemType == SkillBookKind;
                return std::tuple(!book, item.Quality, book ? 0 : item.Id);
            };
            return rank(*a) < rank(*b);
        });
    return items;
}

void HeroHandleFrame::btnUpgradeClick(D_Control*) {
    constexpr int common = 2;  // the highest quality that isn't precious
    const bool precious = m_mode == HandleSkill && std::ranges::any_of(m_books.chosen(), [](ItemInfo book) {
                              const T_ItemInfo* item = itemTables().GetItemDBInfo(book.id);
                              return item && item->Quality > common;
                          });
    if (precious) return AlertFrame::Instance()->Show(AlertBooksPrecious, {int(m_hero), m_mode}, this);
    DevourItemForHero();
}

void HeroHandleFrame::DevourItemForHero() {
    if (!hero() || !m_books.give(int(m_hero), ways[m_mode])) return;
    AudioManager::Instance()->PlayEffect(ReadSound);
    play(10, m_view->Find("SkillCanvs.ImgCanvs"));
}

// --- The hero's level and skill, now and after the chosen books

int HeroHandleFrame::levelAfter() const {
    const Hero& h = *hero();
    return m_mode == HandleExp
               ? heroTables().GetHeroLevel(h.GetBaseID(), uint32_t(h.GetExp() + m_books.pending()))
               : heroTables().GetHeroSkillLevel(h.GetBaseID(), uint32_t(h.GetSkillExp() + m_books.pending()));
}

bool HeroHandleFrame::atTop() const {
    const Hero& h = *hero();
    return levelAfter() >= (m_mode == HandleExp ? h.GetHeroInfo()->MaxLvl : HeroSkillLevels(h.GetBaseID()));
}

HeroBar HeroHandleFrame::barAfter() const {
    const Hero& h = *hero();
    if (m_mode == HandleSkill)
        return HeroSkillBar(h.GetBaseID(), levelAfter(), h.GetSkillExp() + m_books.pending());
    // Levels beyond the limit of his stars aren't shown.
    const int most = h.GetHeroInfo()->MaxLvl;
    const bool grows = int(h.GetLvl()) < most;
    HeroBar bar = HeroExpBar(h.GetBaseID(), grows ? std::min(levelAfter(), most - 1) : int(h.GetLvl()),
                             h.GetExp() + m_books.pending());
    if (grows && atTop()) bar.value = bar.maximum;
    bar.value = std::min(bar.value, bar.maximum);
    return bar;
}

void HeroHandleFrame::ShowHeroInfo() {
    const Hero& h = *hero();
    const T_HeroInfo& kind = *h.GetHeroInfo();
    auto* portrait = m_view->Find<D_Canvas>("HeroCanvs");
    portrait->Find<D_Image>("IconImg")->SetImage(kind.Icon_s);
    portrait->Find<D_Label>("LvlLabel")->SetTextId(uint32_t(kind.NameID));
    SetHeroBkgByHero(portrait->Find<D_Image>("HeadBkImg"), &h);
    ShowHeroStars(portrait, &h);

    auto* lesson = m_view->Find<D_Canvas>("SkillCanvs");
    const T_SkillInfo* skill =
        m_mode == HandleSkill ? skillTables().GetSkillInfo(uint16_t(kind.Skill1), uint8_t(h.GetSkillLvl()))
                              : nullptr;
    lesson->Find<D_Label>("SkillLabel")->SetText(m_mode == HandleExp ? GetTextInfo(TextLevel) : "");
    lesson->Find<D_Label>("SkillLvl")->SetText(m_mode == HandleExp ? std::to_string(h.GetLvl()) : "");
    placeBehind(lesson->Find("SkillLabel"), lesson->Find("SkillLvl"), 6);
    placeBehind(lesson->Find("SkillLvl"), lesson->Find("LvAddNumLabel"), 12);
    lesson->Find<D_Label>("SkillName")->SetText(skill ? GetTextInfo(uint32_t(skill->NameId)) : "");
    lesson->Find<D_Image>("ImgCanvs.ImgBkg")->SetImage(skill ? skill->Icon : "ui/res/task/face_bkg.png");
    lesson->Find("ImgCanvs.SkillImg")->setVisible(m_mode == HandleExp);
    if (m_mode == HandleSkill) {
        const int more = h.GetSkillLvlAll() - h.GetSkillLvl();
        auto* fate = lesson->Find<D_Label>("FateAddLvLabel");
        fate->setVisible(more > 0);
        fate->SetText(formatText("+%d", more));
        m_view->Find("FateLvlTip")
            ->setVisible(h.GetSkillLvl() >= HeroSkillLevels(kind.Id) && Player_HeroFate::hasLevelsLeft(h));
    }
    refreshExpAddNumLabel();
}

void HeroHandleFrame::refreshExpAddNumLabel() {
    const Hero& h = *hero();
    auto* lesson = m_view->Find<D_Canvas>("SkillCanvs");
    const auto gain = [&](const char* name, int64_t value) {
        auto* label = lesson->Find<D_Label>(name);
        label->setVisible(value > 0);
        label->SetText(formatText("+%lld", static_cast<long long>(value)));
    };
    gain("ExpAddNumLabel", m_books.pending());
    gain("LvAddNumLabel", m_mode == HandleExp ? levelAfter() - int(h.GetLvl()) : 0);
    lesson->Find<D_Label>("SkillNowLv")
        ->SetText(m_mode == HandleSkill ? formatText("%d/%d", levelAfter(), HeroSkillLevels(h.GetBaseID()))
                                        : "");

    const HeroBar now = m_mode == HandleExp ? HeroExpBar(h.GetBaseID(), int(h.GetLvl()), h.GetExp())
                                            : HeroSkillBar(h.GetBaseID(), h.GetSkillLvl(), h.GetSkillExp());
    const HeroBar after = m_books.pending() ? barAfter() : now;
    const bool rises = levelAfter() > (m_mode == HandleExp ? int(h.GetLvl()) : h.GetSkillLvl());
    const auto fill = [&](const char* name, HeroBar bar) {
        auto* progress = lesson->Find<D_Progress>(name);
        progress->SetMaximum(bar.maximum);
        progress->SetContentValue(bar.value);
    };
    fill("ProCreate", now);
    fill("ProCreateAdd", rises ? HeroBar{after.maximum, after.maximum} : after);
    lesson->Find<D_Label>("ExpNumLabel")->SetText(after.text());
}

// --- Stars

bool HeroHandleFrame::_isHeroCanPromotion() const {
    const T_HeroInfo* kind = hero() ? hero()->GetHeroInfo() : nullptr;
    return m_mode == HandleExp && kind && int(hero()->GetLvl()) == kind->MaxLvl && kind->NextID;
}

void HeroHandleFrame::_updateBtnUpgradeUI() {
    auto* button = m_view->Find<D_Canvas>("UpgradeCanvs");
    button->setVisible(!_isHeroCanPromotion());
    m_views[HandleExp]->Show("LimitLabel", _isHeroCanPromotion());
    button->SetTouchEnable(!m_books.chosen().empty());
    button->Find<D_Image>("BkgImg")->SetGray(m_books.chosen().empty());
}

void HeroHandleFrame::_refreshBottomUI() {
    stopEffects();
    m_choice->setVisible(!_isHeroCanPromotion());
    m_promotion->setVisible(_isHeroCanPromotion());
    if (_isHeroCanPromotion()) return _refreshPromotionUI();
    m_books.showShelf();
    m_choice->Show("Empty", m_books.isShelfEmpty());
    m_choice->SetText("Empty.Label", emptyShelf[m_mode]);
}

void HeroHandleFrame::_refreshPromotionUI() {
    const bool ready = ShowHeroPrice(m_promotion, *hero()->GetHeroInfo());
    auto* button = m_promotion->Find<D_Canvas>("BtnPromotion");
    button->setTag(ready ? 0 : -1);
    button->SetTouchEnable(true);
    button->Find<D_Image>("BkgImg")->SetGray(false);
    for (int effect : {17, 18}) play(effect, m_view->Find("HeroCanvs.StarImg"));
    if (ready) play(91, button);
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

// --- Effects

void HeroHandleFrame::play(int effect, D_Control* control) { m_effects.add(effect, control); }
void HeroHandleFrame::stopEffects() { m_effects.stop(); }

void HeroHandleFrame::ShowFor(const ScreenTarget& target) { goShow(target.hero, E_HeroHandle(target.tab)); }
