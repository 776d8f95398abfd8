/*
 * Runs the hero manual, a window with lists of heroes, talents and skins and with pages about a
 * single hero. Two fields steer it: `m_tab` is the chosen list, and a non-zero `m_hero` means that
 * this hero's pages cover it. Clicks change these fields and then go through `showList` or
 * `showInfo`; `refresh` rereads the data and repaints whatever the fields select. News and ticks
 * reach the window through the listeners that `InstallHeroManualScreens` sets up, so `refresh` and
 * `Update` must cope with being called while the window is closed.
 */
#include "Classes/UI/HeroManual/HeroManualFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Logic/Town/TownNews.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Shortcuts.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FlipCard.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/HeroManual/HeroSkinChangeFrame.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Town/BuildUpgradeFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"
#include "Classes/Widgets/D_Progress.h"
#include "engine/actions/Actions.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

enum : uint32_t {
    TextHouseSkins = 9602,
    TextAllHeroes = 2005,
    TextTalents = 2014,
    TextBlue = 34045,
    TextPurple = 34046,
    TextStory = 34687,
    TextBack = 34689,
    TextTip = 34702,
    TextNotForChips = 34980,
    TextSkins = 119001,
    TextTry = 119004,
    TextSkinTip = 119014,
    TextRedeem = 992549
};

// `updateHeroCard` fills the labels `From1` to `From3`: an entry with two sources hides the third
// line, and sources after the third are not shown.
constexpr size_t Sources = 3;  // lines on the back of a hero's card

// A list of heroes: all, or those of a grade. The filter before the tabs offers these lists.
struct HeroFilter {
    E_HeroManualFrameSubTab_Main tab;
    int quality;              // a `HeroQuality` or `AnyQuality`
    // Must be the name of a child of that canvas, since `_initUI` and `_setText` build their paths
    // from it.
    const char* choice;       // the button in "HeroCanvasTab.ListCanvas"
    uint32_t name, listName;  // texts of this button, and of the filter while the list is open
};
// `filterOf` takes the first row with a matching tab, so each tab may stand here once. The order
// of the rows has no effect. A tab without a row counts as one that doesn't list heroes, which
// changes what the filter button, `refresh` and `showList` do.
constexpr HeroFilter filters[] = {{ManualAll, AnyQuality, "TitleItem", Texts::All, TextAllHeroes},
                                  {ManualPurple, QualityPurple, "Item_0", TextPurple, TextPurple},
                                  {ManualBlue, QualityBlue, "Item_1", TextBlue, TextBlue},
                                  {ManualGreen, QualityGreen, "Item_2", Texts::Normal, Texts::Normal}};

// Null if the tab doesn't list heroes.
const HeroFilter* filterOf(E_HeroManualFrameSubTab_Main tab) {
    const auto* found = std::ranges::find(filters, tab, &HeroFilter::tab);
    return found == std::end(filters) ? nullptr : found;
}

// The tabs after the filter, from "CanvasTab_1" on. While a list is shown, they open the other lists; while a
// single hero is shown, they open the pages about him, in the order of `InfoTab`.
struct Tab {
    E_HeroManualFrameSubTab_Main list;
    uint32_t listName, heroName;  // ids of texts; 0: the tab is hidden
};

// The position counts twice: row `i` belongs to the control `CanvasTab_` plus `i + 1`, and `i` is
// cast to `InfoTab` while a hero is shown. Row 1, for instance, is `CanvasTab_2`; it opens the
// talents from a list, but the story from a hero's page. `ManualAll` has no list name because the
// filter leads there.
constexpr Tab tabs[] = {{ManualAll, 0, Texts::Values},
                        {ManualTalents, TextTalents, TextStory},
                        {ManualSkins, TextSkins, 0},
                        {ManualHouseSkins, TextHouseSkins, 0}};

// Whether the list's tab has a red dot, since the player can get something there.
bool hasOffer(E_HeroManualFrameSubTab_Main list) {
    if (list == ManualSkins) return canBuyAnySkin();
    return list == ManualHouseSkins && CanBuyBuildSkin();
}

}  // namespace

// --- Opening the window

void HeroManualFrame::Show(E_HeroManualFrameSubTab_Main tab, FormBase* caller) {
    // The fields are set before the window opens, because `_initData` calls `showList`, which
    // reads `m_tab`.
    m_caller = caller;
    m_tab = tab;
    m_hero = 0;
    openOrUpdate();
}

void HeroManualFrame::ShowFor(const ScreenTarget& target) {
    // A non-zero id is the mark of a hero and takes precedence over the tab.
    if (target.id) return ShowHero(target.id);
    // The tab is a plain number from outside, so it is limited to the range of the enum before the
    // cast; a number above `ManualHouseSkins` opens the house skins.
    Show(E_HeroManualFrameSubTab_Main(std::clamp(target.tab, int(ManualAll), int(ManualHouseSkins))),
         nullptr);
}

// An unknown mark leaves the window as it was. Otherwise the list of all heroes is opened first,
// so that it is what the player returns to from the hero's page.
void HeroManualFrame::ShowHero(int mark) {
    const T_HeroInfo* hero = GetHeroInfoFromHeroManualByMark(mark);
    if (!hero) return;
    Show(ManualAll, nullptr);
    if (IsShow()) showInfo(hero->Id, InfoValues);
}

void HeroManualFrame::ShowHeroSkin(int32_t id) {
    const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(id);
    const auto& all = heroSkinTables().GetHeroSkins();
    // The first row only supplies a mark, so that some hero's page can be opened; `id` itself is
    // passed on unchanged. With an empty table nothing happens.
    if (!skin && !all.empty()) skin = (*all.begin()).row;
    // For an unknown `id`, the page shows the skin that these heroes wear.
    if (skin) ShowHeroSkinByMark(skin->Mark, id);
}

void HeroManualFrame::ShowHeroSkinByMark(int mark, int32_t skin) {
    const T_HeroInfo* hero = GetHeroInfoFromHeroManualByMark(mark);
    if (!hero) return;
    // A window that is already open keeps its `m_tab`, so the back button returns to the list from
    // which the player came. Only a closed window is opened on the list of skins, and the second
    // check gives up if it didn't open.
    if (!IsShow()) Show(ManualSkins, nullptr);
    if (!IsShow()) return;
    showInfo(hero->Id, InfoSkins);
    m_skinPage.show(mark, skin);
}

// --- The window

void HeroManualFrame::_initUI() {
    FormBase::_initUI();
    find(m_heroes, "HeroMainCanvs.HeroManualListBox");
    find(m_skins, "HeroMainCanvs.HeroSkinListBox");
    m_skinPage.attach(this, "HeroSkinCanvs");
    m_talents.attach(this, "TalentInfoCanvs");
    m_houses.attach(this, "HouseSkinCanvs");
    m_skillText.attach(get<D_Canvas>("HeroInfoCanvs.SkillCanvs"), {.label = "CommentLabel", .text = "Skill"});
    m_story.attach(get<D_Canvas>("HeroInfoCanvs.BiographyCanvs"), {.label = "CommentLabel", .text = "Story"});
    onClick("BackImg", [this] { showList(); });
    onClick("FormInfoImg", [this] { InfoHelpFrame::Instance()->Show(this, HelpHeroManual); });
    // The button has two uses: on a list of heroes it unfolds the choice of grades, and on the
    // other tabs it goes back to all heroes.
    onClick("HeroCanvasTab.SelCanvas", [this] {
        if (filterOf(m_tab))
            openFilter(true);
        else
            chooseTab(ManualAll);
    });
    for (const HeroFilter& filter : filters)
        onClick(std::string("HeroCanvasTab.ListCanvas.") + filter.choice,
                [this, tab = filter.tab] { chooseTab(tab); });
    // `openFilter` shows this background only while the choice is open, so a click beside the
    // choice closes it.
    onClick(
        "HeroMainCanvs.ImgBkg", [this] { openFilter(false); }, Silent);
    // `i` is captured by value, because the handlers run long after the loop. Which of the two
    // meanings of a tab applies is decided at the click, from `m_hero`.
    for (int i = 0; i < int(std::size(tabs)); ++i)
        onClick("CanvasTab_" + std::to_string(i + 1), [this, i] {
            if (m_hero)
                showInfo(m_hero, InfoTab(i));
            else
                chooseTab(tabs[i].list);
        });
    const std::string left = "HeroInfoCanvs.LeftCanvs.";
    onClick(left + "PreImg", [this] { showOther(-1); });
    onClick(left + "NextImg", [this] { showOther(1); });
    onClick(left + "ChangeSkinImg", [this] {
        m_awakened = !m_awakened;
        _updateHeroLeft();
    });
    // The handlers below copy this lambda with `[=]`; a reference to it would dangle once
    // `_initUI` has returned.
    const auto changeSkillLevel = [this](int step) {
        m_skillLevel += step;
        _updateHeroSkill();
    };
    onClick("HeroInfoCanvs.SkillCanvs.FateTipImg", [] { say(Texts::FateHelps); });
    onClick("HeroInfoCanvs.SkillCanvs.BtnPre", [=] { changeSkillLevel(-1); });
    onClick("HeroInfoCanvs.SkillCanvs.BtnNext", [=] { changeSkillLevel(1); });
    // Exactly one of the two canvases is visible after each call, as they take turns on the same
    // page.
    const auto showMoreValues = [this](bool more) {
        show("HeroInfoCanvs.AtrCanvs.BaseAtrCanvs", !more);
        show("HeroInfoCanvs.AtrCanvs.MoreAtrCanvs", more);
    };
    onClick("HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.BtnToMore", [=] { showMoreValues(true); });
    onClick("HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.BtnToBase", [=] { showMoreValues(false); });
}

void HeroManualFrame::_setText() {
    FormBase::_setText();
    const std::pair<const char*, uint32_t> texts[] = {
        {"HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.BtnToMore.Label", Texts::More},
        {"HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.Atk", Texts::Damage},
        {"HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.Hp", Texts::HitPoints},
        {"HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.AtkSpeed", Texts::AttackPause},
        {"HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.MoveSpeed", Texts::WalkingSpeed},
        {"HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.Tenacity", Texts::Tenacity},
        {"HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.Hit", Texts::Force},
        {"HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.Crit", Texts::LuckyBlows},
        {"HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.Dodge", Texts::Dodge},
        {"HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.Roquet", Texts::Parry},
        {"HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.BtnToBase.Label", TextBack},
        {"HeroInfoCanvs.SkillCanvs.BtnPre.Label", Texts::Previous},
        {"HeroInfoCanvs.SkillCanvs.BtnNext.Label", Texts::Next}};
    for (auto [label, text] : texts) setText(label, text);
    for (const HeroFilter& filter : filters)
        setText(formatText("HeroCanvasTab.ListCanvas.%s.Label", filter.choice), filter.name);
    m_skinPage.setText();
    m_talents.setText();
    m_houses.setText();
}

void HeroManualFrame::_initData() {
    FormBase::_initData();
    showList();
}

// `m_tab` and `m_hero` keep their values here; `Show` sets both anew at the next opening.
void HeroManualFrame::_doClose() {
    m_glow.stop();
    m_talents.hide();
    m_houses.hide();
    m_skinPage.hide();
    FormBase::_doClose();
}

// Safe to call at any time in the sense that a closed window is left alone, which the listeners
// rely on.
void HeroManualFrame::refresh() {
    if (!IsShow()) return;
    const HeroFilter* filter = filterOf(m_tab);
    // Reloaded before anything is painted, because the cards are filled from it by index. On tabs
    // that don't list heroes it holds the heroes of all grades.
    m_manual = heroManual(filter ? filter->quality : AnyQuality);
    showTabs();
    // The order matters: the skin page goes before the hero's other pages, and both go before the
    // lists, since `m_tab` still names a list while a hero is shown. On the talents tab only
    // `m_manual` and the tabs are renewed.
    if (showsSkinsOfHero()) return m_skinPage.refresh();
    if (m_hero) return _updateHeroLeft();
    if (filter) updateHeroManuallistBox();
    if (m_tab == ManualSkins) updateSkinList();
    if (m_tab == ManualHouseSkins) m_houses.refresh();
}

// Called when a window that covered this one has closed: shows the page that was open before.
void HeroManualFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!IsShow()) return;
    if (showsSkinsOfHero()) m_skinPage.showAgain();
    // `m_hero` is checked too, because `m_tab` may still be `ManualTalents` or `ManualHouseSkins`
    // underneath a hero's page.
    if (!m_hero && m_tab == ManualTalents) m_talents.showAgain();
    if (!m_hero && m_tab == ManualHouseSkins) m_houses.show();
    refresh();
}

// Runs on the `HeroSkins` tick and at the end of `updateSkinList`. Only the remaining times are
// renewed, which spares rebuilding the list on each tick.
void HeroManualFrame::Update() {
    if (!IsShow()) return;
    m_skinPage.update();
    if (m_hero || m_tab != ManualSkins) return;
    for (int i = 0; i < m_skins->Count(); ++i) {
        auto* row = m_skins->Data(i)->Find<D_Canvas>("ItemCanvas");
        // `updateSkinCard` has stored the skin's id as the tag of the card. If no row is found for
        // it, the time label is hidden.
        const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(row->getTag());
        const auto* owned = skin ? heroSkin(*skin).owned : nullptr;
        row->Show("BottomCanvs.TimeLabel", owned && owned->lent == 1);
        if (owned) row->SetText("BottomCanvs.TimeLabel", FormateTime(owned->seconds, FormateSeconds));
    }
}

// --- The list

void HeroManualFrame::showTabs() {
    // The title is only shown where there are no tabs.
    SetTitle(showsSkinsOfHero() ? GetTextInfo(TextSkins) : "");
    auto* filter = get<D_Canvas>("HeroCanvasTab");
    const HeroFilter* chosen = filterOf(m_tab);
    filter->setVisible(!m_hero);
    showTab(filter->Find<D_Canvas>("SelCanvas"), chosen);
    // On tabs without heroes the filter is labelled with all heroes, since that is where a click
    // on it leads.
    filter->SetText("SelCanvas.Label", chosen ? chosen->listName : TextAllHeroes);
    // While heroes are listed by grade, the filter has no red dot.
    const bool byGrade = chosen && chosen->quality != AnyQuality;
    filter->Show("SelCanvas.RedCanvas", !byGrade && canExchangeAnyHero());
    for (int i = 0; i < int(std::size(tabs)); ++i) {
        const Tab& tab = tabs[i];
        uint32_t name = tab.listName;
        // A name of 0 hides the tab. On a hero's values page the first two tabs are visible, as
        // values and story; on his skin page all four are hidden and the title takes their place.
        if (m_hero) name = showsSkinsOfHero() ? 0 : tab.heroName;
        auto* canvas = get<D_Canvas>("CanvasTab_" + std::to_string(i + 1));
        canvas->setVisible(name);
        canvas->SetText("Label", name);
        showTab(canvas, m_hero ? m_infoTab == i : m_tab == tab.list);
        canvas->Show("RedCanvas", !m_hero && hasOffer(tab.list));
    }
}

void HeroManualFrame::openFilter(bool open) {
    show("HeroMainCanvs.ImgBkg", open);
    auto* list = get("HeroCanvasTab.ListCanvas");
    // Ends an unfolding that is still running, so that quick clicks don't leave two animations
    // working on the same scale.
    list->stopActions();
    list->setVisible(open);
    if (!open) return;
    list->setAnchor({0.5f, 1});
    // The list stretches from about a third of its height to 1.05, springs back to 0.97 and
    // settles at 1, in 0.27 seconds altogether. The anchor keeps its edge at y = 1 in place
    // meanwhile.
    list->setScale(1, 0.32f);
    list->run(Sequence::create(
        {ScaleTo::create(0.18f, 1, 1.05f), ScaleTo::create(0.06f, 1, 0.97f), ScaleTo::create(0.03f, 1, 1)}));
}

void HeroManualFrame::chooseTab(E_HeroManualFrameSubTab_Main tab) {
    m_tab = tab;
    showList();
}

// Leaves any hero's page and shows the list of `m_tab`. `m_hero` must be cleared before the
// closing `refresh`, which would otherwise paint the hero instead of the list.
void HeroManualFrame::showList() {
    m_hero = 0;
    m_glow.stop();
    openFilter(false);
    m_skinPage.hide();
    show("HeroInfoCanvs", false);
    show("BackImg", false);
    show("FormInfoImg");
    show("HeroMainCanvs");
    m_heroes->setVisible(filterOf(m_tab));
    m_skins->setVisible(m_tab == ManualSkins);
    show("HeroMainCanvs.LabelTip", filterOf(m_tab) || m_tab == ManualSkins);
    setText("HeroMainCanvs.LabelTip", m_tab == ManualSkins ? TextSkinTip : TextTip);
    if (m_tab == ManualTalents)
        m_talents.show();
    else
        m_talents.hide();
    if (m_tab == ManualHouseSkins)
        m_houses.show();
    else
        m_houses.hide();
    refresh();
}

void HeroManualFrame::updateHeroManuallistBox() {
    buildInPlace(m_heroes, int(m_manual.size()));
    for (int i = 0; i < m_heroes->Count(); ++i)
        updateHeroCard(m_heroes->Data(i)->Find<D_Canvas>("ItemCanvas"), m_manual[size_t(i)]);
}

void HeroManualFrame::updateHeroCard(D_Canvas* card, const UI_HeroManualInfo& info) {
    const T_HeroInfo& hero = *info.hero;
    card->setTag(hero.Id);
    // Cards are repainted by each `refresh`, so the old handlers are removed first; otherwise one
    // tap could act several times.
    card->RemoveAllEvent();
    onTap(card, this, [this, id = hero.Id] { showInfo(id, InfoValues); });
    for (auto [button, toBack] : {std::pair("InfoCanvs", true), {"SourceCanvs", false}}) {
        card->Find(button)->RemoveAllEvent();
        onTap(card->Find(button), this, [this, card, toBack = toBack] { flip(card, toBack); });
    }
    // A repaint turns the card to its front again, even if the player had flipped it, and brings
    // back the button that `flip` hides.
    card->Show("SourceCanvs", false);
    card->Show("BaseCanvs");
    card->Show("InfoCanvs");
    card->Find("BaseCanvs")->setScale(1);
    SetHeroCamp(card->Find<D_Image>("BaseCanvs.CampImg"), &hero);
    card->SetText("NameCanvs.NameLabel", uint32_t(hero.NameID));
    auto* figure = card->Find<D_Image>("BaseCanvs.HeroImg");
    figure->SetImage(hero.Icon_a);
    PlayBreathingAnim(figure);
    card->SetPicture("BaseCanvs.BkImage", GetHeroStageLightResourse(hero.Quality, hero.Awake));
    for (size_t i = 0; i < Sources; ++i) {
        const std::string line = "SourceCanvs.From" + std::to_string(i + 1);
        const bool isUsed = i < info.entry->FromID.size();
        card->Show(line, isUsed);
        if (isUsed) card->SetText(line, uint32_t(info.entry->FromID[i]));
    }
    card->Show("BottomCanvs.NoChangeLabel", !info.canBeExchanged());
    card->SetText("BottomCanvs.NoChangeLabel", TextNotForChips);
    _updateManualChip(card->Find<D_Canvas>("BottomCanvs.ChipInfoCanvs"), info);
    // Heroes who can't be had for chips show the label above instead of the bar, which
    // `_updateManualChip` has hidden together with its canvas.
    if (!info.canBeExchanged()) return;
    auto* bar = card->Find<D_Progress>("BottomCanvs.ChipInfoCanvs.ChipBar");
    constexpr int lowestLayer = 0;
    bar->AppendContent(ImgFile, GetHeroFlagResource(hero.Quality), lowestLayer);
    bar->SetMaximum(info.entry->ExchangeNum);
    bar->SetContentValue(info.chips);
}

void HeroManualFrame::flip(D_Canvas* card, bool toBack) const {
    D_Control *front = card->Find("BaseCanvs"), *back = card->Find("SourceCanvs");
    // The button is hidden during the turn and comes back only with the front, as the back is
    // itself tapped to return.
    card->Show("InfoCanvs", false);
    flipCard(toBack ? front : back, toBack ? back : front, [=] { card->Show("InfoCanvs", !toBack); });
}

void HeroManualFrame::_updateManualChip(D_Canvas* canvas, const UI_HeroManualInfo& info) {
    canvas->setVisible(info.canBeExchanged());
    if (!info.canBeExchanged()) return;
    // With 30 chips and an `ExchangeNum` of 50 this reads "30/50", the same two numbers that
    // `updateHeroCard` gives to the bar.
    canvas->SetText("NumLabel", formatText("%d/%d", info.chips, info.entry->ExchangeNum));
    canvas->SetText("ExchangeCanvs.Label", TextRedeem);
    D_Control* button = canvas->Find("ExchangeCanvs");
    button->RemoveAllEvent();
    onTap(button, this, [this, id = info.hero->Id] { exchange(id); });
    canvas->Enable("ExchangeCanvs", info.IsEnough());
}

// Room for the entry's item is checked before the player is asked, so no question appears if the
// bag is full or the hero has no entry.
void HeroManualFrame::exchange(uint16_t hero) {
    const T_HeroManualInfo* entry = heroCampTables().GetHeroManualInfo(hero);
    constexpr int keepsakes = 1;
    if (entry && !CItemMgr::Instance()->CheckItemIsFull(uint16_t(entry->Item), keepsakes, this))
        AlertFrame::Instance()->Show(AlertExchangeHero, {hero}, this);
}

void HeroManualFrame::updateSkinList() {
    const std::vector<UI_HeroSkinInfo> skins = heroSkinList();
    buildInPlace(m_skins, int(skins.size()));
    for (int i = 0; i < m_skins->Count(); ++i)
        updateSkinCard(m_skins->Data(i)->Find<D_Canvas>("ItemCanvas"), skins[size_t(i)]);
    // Sets the time labels of the new cards at once instead of at the next tick. It needs the tags
    // that `updateSkinCard` has just set.
    Update();
}

// `skin.hero` may be null. The card then has no name, looks like that of a green hero who isn't
// awakened, and doesn't react to taps outside its button.
void HeroManualFrame::updateSkinCard(D_Canvas* card, const UI_HeroSkinInfo& skin) {
    const T_HeroSkinInfo& row = *skin.skin;
    const int quality = skin.hero ? int(skin.hero->Quality) : int(QualityGreen);
    card->setTag(row.SkinId);
    card->RemoveAllEvent();
    if (skin.hero)
        onTap(card, this, [this, mark = row.Mark, id = row.SkinId] { ShowHeroSkinByMark(mark, id); });
    card->SetText("NameCanvs.NameLabel", skin.hero ? GetTextInfo(uint32_t(skin.hero->NameID)) : "");
    card->SetPicture("BaseCanvs.HeroImg", row.BigIcon);
    card->SetPicture("BaseCanvs.BkImage", GetHeroStageLightResourse(quality, skin.hero && skin.hero->Awake));
    auto* bottom = card->Find<D_Canvas>("BottomCanvs");
    bottom->SetPicture("BkImg", GetHeroFlagResource(quality));
    bottom->SetText("SkinLabel", uint32_t(row.Text1));
    bottom->SetText("NumLabel", formatText("%d/%d", skin.ownItems, row.ItemNum));
    bottom->SetText("StatusLabel", Texts::Yours);
    bottom->Show("StatusLabel", skin.owned);
    D_Control* button = bottom->Find("ExchangeCanvs");
    button->setVisible(!skin.owned);
    button->RemoveAllEvent();
    // `skin` is copied into the handler, because the list in `updateSkinList` is gone by the time
    // of a tap.
    onTap(button, this, [this, skin] { HeroSkinPage::buyOrTry(skin, this); });
    // Redeeming comes before trying: the button offers a trial only if the skin can be tried but
    // not redeemed. If neither is possible, it keeps the redeem text and is disabled.
    bottom->SetText("ExchangeCanvs.Label", !skin.CanExchange() && skin.CanTry() ? TextTry : TextRedeem);
    bottom->Enable("ExchangeCanvs", skin.CanExchange() || skin.CanTry());
}

void InstallHeroManualScreens() {
    Screens::add("HeroManualFrame", [] { return HeroManualFrame::Instance(); });
    Screens::add("HeroSkinChangeFrame", [] { return HeroSkinChangeFrame::Instance(); });
    TownNews::paintChanged.listen([] { HeroManualFrame::Instance()->refresh(); });
    // The player's skin times are advanced first, so that `Update` shows the new values and not
    // those of the previous tick.
    PlayerHub::on(PlayerHub::Tick::HeroSkins, [](float seconds) {
        GetMainPlayer()->_updateHeroSkin(seconds);
        HeroManualFrame::Instance()->Update();
    });
    HeroNews::skinsChanged.listen([] { HeroManualFrame::Instance()->refresh(); });
    HeroNews::ownedSkinsChanged.listen([] {
        HeroManualFrame::Instance()->refresh();
        City::refresh();
    });
    HeroNews::manualExchanged.listen([] { HeroManualFrame::Instance()->refresh(); });
    // In the bag, items for skins have a button that opens the page on which they are used.
    Shortcuts::on("HeroManualFrame::ShowHeroSkin", [](const ScreenTarget& target) {
        // The result tells whether the window is open afterwards, whereas the shortcut below
        // reports only whether the skin exists.
        HeroManualFrame::Instance()->ShowHeroSkin(target.id);
        return HeroManualFrame::Instance()->IsShow();
    });
    Shortcuts::on("BuildUpgradeFrame::ShowByBuildSkinInfo", [](const ScreenTarget& target) {
        const T_BuildSkinInfo* skin = homeTables().GetBuildSkinInfo(target.id);
        if (skin) BuildUpgradeFrame::Instance()->ShowByBuildSkinInfo(*skin);
        return skin != nullptr;
    });
}
