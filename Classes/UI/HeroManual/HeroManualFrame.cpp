#include "Classes/UI/HeroManual/HeroManualFrame.h"

#include <algorithm>

#include "Classes/Data/GameStates.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/CItemMgr.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/Player/PlayerHub.h"
#include "Classes/Platform/base/City.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/FlipCard.h"
#include "Classes/UI/Base/ListPosition.h"
#include "Classes/UI/Base/TabStrip.h"
#include "Classes/UI/Common/AlertFrame.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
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

// Names of the filters, from `ManualAll` on.
constexpr uint32_t filterNames[] = {TextAllHeroes, TextPurple, TextBlue, Texts::Normal};

// The tabs after the filter, from "CanvasTab_1" on. In the list they open its other pages, and for a single
// hero the pages about him.
struct Tab {
    E_HeroManualFrameSubTab_Main list;
    uint32_t listName, heroName;  // 0: the tab is hidden
};

constexpr Tab tabs[] = {{ManualAll, 0, Texts::Values},
                        {ManualTalents, TextTalents, TextStory},
                        {ManualSkins, TextSkins, 0},
                        {ManualHouseSkins, TextHouseSkins, 0}};

int qualityOf(E_HeroManualFrameSubTab_Main tab) {
    return tab >= ManualPurple && tab <= ManualGreen ? ManualGreen - tab : -1;
}

bool isHeroList(int tab) { return tab >= ManualAll && tab <= ManualGreen; }

}  // namespace

// --- Opening the window

void HeroManualFrame::Show(E_HeroManualFrameSubTab_Main tab, FormBase* caller) {
    m_caller = caller;
    m_tab = tab;
    m_hero = 0;
    IsShow() ? _initData() : FormBase::Show();
}

void HeroManualFrame::ShowFor(const ScreenTarget& target) {
    if (target.id) return ShowHero(target.id);
    Show(E_HeroManualFrameSubTab_Main(std::clamp(target.tab, int(ManualAll), int(ManualHouseSkins))),
         nullptr);
}

void HeroManualFrame::ShowHero(int mark) {
    const T_HeroInfo* hero = GetHeroInfoFromHeroManualByMark(mark);
    if (!hero) return;
    Show(ManualAll, nullptr);
    if (IsShow()) showInfo(hero->Id, InfoValues);
}

void HeroManualFrame::ShowHeroSkin(int32_t id) {
    const T_HeroSkinInfo* skin = heroSkinTables().GetHeroSkinInfo(id);
    for (const auto& [first, row] : heroSkinTables().GetHeroSkins())
        if (!skin) skin = row;
    if (skin) ShowHeroSkinByMark(skin->Mark, id);
}

void HeroManualFrame::ShowHeroSkinByMark(int mark, int32_t skin) {
    const T_HeroInfo* hero = GetHeroInfoFromHeroManualByMark(mark);
    if (!hero) return;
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
    m_skill.attach(get<D_Canvas>("HeroInfoCanvs.SkillCanvs"), "CommentLabel", "Skill", "UpSignImg",
                   "DownSignImg");
    m_story.attach(get<D_Canvas>("HeroInfoCanvs.BiographyCanvs"), "CommentLabel", "Story", "UpSignImg",
                   "DownSignImg");
    onClick("BackImg", [this] { showList(); });
    onClick("FormInfoImg", [this] { InfoHelpFrame::Instance()->Show(this, HelpHeroManual); });
    onClick("HeroCanvasTab.SelCanvas",
            [this] { isHeroList(m_tab) ? openFilter(true) : chooseTab(ManualAll); });
    constexpr const char* filters[] = {"TitleItem", "Item_0", "Item_1", "Item_2"};
    for (int i = 0; i < 4; ++i)
        onClick(std::string("HeroCanvasTab.ListCanvas.") + filters[i],
                [this, i] { chooseTab(E_HeroManualFrameSubTab_Main(i + 1)); });
    onClick(
        "HeroMainCanvs.ImgBkg", [this] { openFilter(false); }, Silent);
    for (int i = 0; i < int(std::size(tabs)); ++i)
        onClick("CanvasTab_" + std::to_string(i + 1),
                [this, i] { m_hero ? showInfo(m_hero, InfoTab(i)) : chooseTab(tabs[i].list); });
    const std::string left = "HeroInfoCanvs.LeftCanvs.";
    onClick(left + "PreImg", [this] { turn(-1); });
    onClick(left + "NextImg", [this] { turn(1); });
    onClick(left + "ChangeSkinImg", [this] {
        m_awakened = !m_awakened;
        _updateHeroLeft();
    });
    const auto level = [this](int step) {
        m_skillLevel += step;
        _updateHeroSkill();
    };
    onClick("HeroInfoCanvs.SkillCanvs.FateTipImg", [] { say(Texts::FateHelps); });
    onClick("HeroInfoCanvs.SkillCanvs.BtnPre", [=] { level(-1); });
    onClick("HeroInfoCanvs.SkillCanvs.BtnNext", [=] { level(1); });
    const auto values = [this](bool more) {
        show("HeroInfoCanvs.AtrCanvs.BaseAtrCanvs", !more);
        show("HeroInfoCanvs.AtrCanvs.MoreAtrCanvs", more);
    };
    onClick("HeroInfoCanvs.AtrCanvs.BaseAtrCanvs.BtnToMore", [=] { values(true); });
    onClick("HeroInfoCanvs.AtrCanvs.MoreAtrCanvs.BtnToBase", [=] { values(false); });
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
        {"HeroInfoCanvs.SkillCanvs.BtnNext.Label", Texts::Next},
        {"HeroCanvasTab.ListCanvas.TitleItem.Label", Texts::All},
        {"HeroCanvasTab.ListCanvas.Item_0.Label", TextPurple},
        {"HeroCanvasTab.ListCanvas.Item_1.Label", TextBlue},
        {"HeroCanvasTab.ListCanvas.Item_2.Label", Texts::Normal}};
    for (auto [label, text] : texts) setText(label, text);
    m_skinPage.setText();
    m_talents.setText();
    m_houses.setText();
}

void HeroManualFrame::_initData() {
    FormBase::_initData();
    showList();
}

void HeroManualFrame::_doClose() {
    m_glow.stop();
    m_talents.hide();
    m_houses.hide();
    m_skinPage.hide();
    FormBase::_doClose();
}

void HeroManualFrame::refresh() {
    if (!IsShow()) return;
    m_manual = heroManual(qualityOf(m_tab));
    showTabs();
    if (m_hero && m_info == InfoSkins) return m_skinPage.refresh();
    if (m_hero) return _updateHeroLeft();
    if (isHeroList(m_tab)) updateHeroManuallistBox();
    if (m_tab == ManualSkins) updateSkinList();
    if (m_tab == ManualHouseSkins) m_houses.refresh();
}

// Called when a window that covered this one has closed: shows the page that was open before.
void HeroManualFrame::ShowFrame() {
    FormBase::ShowFrame();
    if (!IsShow()) return;
    if (m_hero && m_info == InfoSkins) m_skinPage.showAgain();
    if (!m_hero && m_tab == ManualTalents) m_talents.showAgain();
    if (!m_hero && m_tab == ManualHouseSkins) m_houses.show();
    refresh();
}

void HeroManualFrame::Update() {
    if (!IsShow()) return;
    m_skinPage.update();
    if (m_hero || m_tab != ManualSkins) return;
    for (int i = 0; i < m_skins->Count(); ++i) {
        auto* row = m_skins->Data(i)->Find<D_Canvas>("ItemCanvas");
        const T_HeroSkinInfo* kind = heroSkinTables().GetHeroSkinInfo(row->getTag());
        const auto* mine = kind ? heroSkin(*kind).owned : nullptr;
        row->Show("BottomCanvs.TimeLabel", mine && mine->lent == 1);
        if (mine) row->SetText("BottomCanvs.TimeLabel", FormateTime(mine->seconds, FormateSeconds));
    }
}

// --- The list

void HeroManualFrame::showTabs() {
    // The title is only shown where there are no tabs.
    SetTitle(m_hero && m_info == InfoSkins ? GetTextInfo(TextSkins) : "");
    auto* filter = get<D_Canvas>("HeroCanvasTab");
    filter->setVisible(!m_hero);
    showTab(filter->Find<D_Canvas>("SelCanvas"), isHeroList(m_tab));
    filter->SetText("SelCanvas.Label", filterNames[isHeroList(m_tab) ? m_tab - 1 : 0]);
    // While heroes are listed by grade, the filter has no red dot.
    filter->Show("SelCanvas.RedCanvas", (m_tab == ManualAll || !isHeroList(m_tab)) && canExchangeAnyHero());
    for (int i = 0; i < int(std::size(tabs)); ++i) {
        auto* tab = get<D_Canvas>("CanvasTab_" + std::to_string(i + 1));
        const uint32_t name = !m_hero ? tabs[i].listName : m_info == InfoSkins ? 0 : tabs[i].heroName;
        tab->setVisible(name);
        tab->SetText("Label", name);
        showTab(tab, m_hero ? m_info == i : m_tab == tabs[i].list);
        tab->Show("RedCanvas", !m_hero && ((tabs[i].list == ManualSkins && canBuyAnySkin()) ||
                                           (tabs[i].list == ManualHouseSkins && CanBuyBuildSkin())));
    }
}

void HeroManualFrame::openFilter(bool open) {
    show("HeroMainCanvs.ImgBkg", open);
    auto* list = get("HeroCanvasTab.ListCanvas");
    list->stopActions();
    list->setVisible(open);
    if (!open) return;
    list->setAnchor({0.5f, 1});
    list->setScale(1, 0.32f);
    list->run(Sequence::create(
        {ScaleTo::create(0.18f, 1, 1.05f), ScaleTo::create(0.06f, 1, 0.97f), ScaleTo::create(0.03f, 1, 1)}));
}

void HeroManualFrame::chooseTab(E_HeroManualFrameSubTab_Main tab) {
    m_tab = tab;
    showList();
}

void HeroManualFrame::showList() {
    m_hero = 0;
    m_glow.stop();
    openFilter(false);
    m_skinPage.hide();
    show("HeroInfoCanvs", false);
    show("BackImg", false);
    show("FormInfoImg");
    show("HeroMainCanvs");
    m_heroes->setVisible(isHeroList(m_tab));
    m_skins->setVisible(m_tab == ManualSkins);
    show("HeroMainCanvs.LabelTip", isHeroList(m_tab) || m_tab == ManualSkins);
    setText("HeroMainCanvs.LabelTip", m_tab == ManualSkins ? TextSkinTip : TextTip);
    m_tab == ManualTalents ? m_talents.show() : m_talents.hide();
    m_tab == ManualHouseSkins ? m_houses.show() : m_houses.hide();
    refresh();
}

void HeroManualFrame::updateHeroManuallistBox() {
    buildInPlace(m_heroes, int(m_manual.size()));
    for (int i = 0; i < m_heroes->Count(); ++i) {
        const UI_HeroManualInfo& info = m_manual[size_t(i)];
        const T_HeroInfo& hero = *info.hero;
        auto* row = m_heroes->Data(i)->Find<D_Canvas>("ItemCanvas");
        row->setTag(hero.Id);
        row->RemoveAllEvent();
        onTap(row, this, [this, id = hero.Id] { showInfo(id, InfoValues); });
        for (bool source : {false, true}) {
            D_Control* side = row->Find(source ? "SourceCanvs" : "InfoCanvs");
            side->RemoveAllEvent();
            onTap(side, this, [this, row, source] { flip(row, !source); });
        }
        row->Show("SourceCanvs", false);
        row->Show("BaseCanvs");
        row->Show("InfoCanvs");
        row->Find("BaseCanvs")->setScale(1);
        SetHeroCamp(row->Find<D_Image>("BaseCanvs.CampImg"), &hero);
        row->SetText("NameCanvs.NameLabel", uint32_t(hero.NameID));
        auto* figure = row->Find<D_Image>("BaseCanvs.HeroImg");
        figure->SetImage(hero.Icon_a);
        PlayBreathingAnim(figure);
        row->SetPicture("BaseCanvs.BkImage", GetHeroStageLightResourse(hero.Quality, hero.Awake));
        for (size_t k = 0; k < 3; ++k) {
            const std::string from = "SourceCanvs.From" + std::to_string(k + 1);
            row->Show(from, k < info.entry->FromID.size());
            if (k < info.entry->FromID.size()) row->SetText(from, uint32_t(info.entry->FromID[k]));
        }
        row->Show("BottomCanvs.NoChangeLabel", !info.canBeExchanged());
        row->SetText("BottomCanvs.NoChangeLabel", TextNotForChips);
        _updateManualChip(row->Find<D_Canvas>("BottomCanvs.ChipInfoCanvs"), info);
        if (!info.canBeExchanged()) continue;
        auto* bar = row->Find<D_Progress>("BottomCanvs.ChipInfoCanvs.ChipBar");
        bar->AppendContent(ImgFile, GetHeroFlagResource(hero.Quality), 0);
        bar->SetMaximum(info.entry->ExchangeNum);
        bar->SetContentValue(info.chips);
    }
}

// Turns a card over: the front shows the hero, the back where he can be found.
void HeroManualFrame::flip(D_Canvas* row, bool toSource) const {
    D_Control *front = row->Find(toSource ? "BaseCanvs" : "SourceCanvs"),
              *back = row->Find(toSource ? "SourceCanvs" : "BaseCanvs");
    row->Show("InfoCanvs", false);
    flipCard(front, back, [=] { row->Show("InfoCanvs", !toSource); });
}

void HeroManualFrame::_updateManualChip(D_Canvas* canvas, const UI_HeroManualInfo& info) {
    canvas->setVisible(info.canBeExchanged());
    if (!info.canBeExchanged()) return;
    canvas->SetText("NumLabel", formatText("%d/%d", info.chips, info.entry->ExchangeNum));
    canvas->SetText("ExchangeCanvs.Label", TextRedeem);
    D_Control* button = canvas->Find("ExchangeCanvs");
    button->RemoveAllEvent();
    onTap(button, this, [this, id = info.hero->Id] { exchange(id); });
    canvas->Enable("ExchangeCanvs", info.IsEnough());
}

void HeroManualFrame::exchange(uint16_t hero) {
    const T_HeroManualInfo* entry = heroCampTables().GetHeroManualInfo(hero);
    if (entry && !CItemMgr::Instance()->CheckItemIsFull(uint16_t(entry->Item), 1, this))
        AlertFrame::Instance()->Show(AlertExchangeHero, {hero}, this);
}

void HeroManualFrame::updateSkinList() {
    const std::vector<UI_HeroSkinInfo> skins = heroSkinList();
    buildInPlace(m_skins, int(skins.size()));
    for (int i = 0; i < m_skins->Count(); ++i) {
        const UI_HeroSkinInfo skin = skins[size_t(i)];
        auto* row = m_skins->Data(i)->Find<D_Canvas>("ItemCanvas");
        const int quality = skin.hero ? skin.hero->Quality : 0;
        row->setTag(skin.skin->SkinId);
        row->RemoveAllEvent();
        if (skin.hero)
            onTap(row, this, [this, kind = skin.skin] { ShowHeroSkinByMark(kind->Mark, kind->SkinId); });
        row->SetText("NameCanvs.NameLabel", skin.hero ? GetTextInfo(uint32_t(skin.hero->NameID)) : "");
        row->SetPicture("BaseCanvs.HeroImg", skin.skin->BigIcon);
        row->SetPicture("BaseCanvs.BkImage",
                        GetHeroStageLightResourse(quality, skin.hero && skin.hero->Awake));
        auto* bottom = row->Find<D_Canvas>("BottomCanvs");
        bottom->SetPicture("BkImg", GetHeroFlagResource(quality));
        bottom->SetText("SkinLabel", uint32_t(skin.skin->Text1));
        bottom->SetText("NumLabel", formatText("%d/%d", skin.ownItems, skin.skin->ItemNum));
        bottom->SetText("StatusLabel", Texts::Yours);
        bottom->Show("StatusLabel", skin.owned);
        D_Control* button = bottom->Find("ExchangeCanvs");
        button->setVisible(!skin.owned);
        button->RemoveAllEvent();
        onTap(button, this, [this, skin] { HeroSkinPage::buyOrTry(skin, this); });
        bottom->SetText("ExchangeCanvs.Label", !skin.CanExchange() && skin.CanTry() ? TextTry : TextRedeem);
        bottom->Enable("ExchangeCanvs", skin.CanExchange() || skin.CanTry());
    }
    Update();
}
