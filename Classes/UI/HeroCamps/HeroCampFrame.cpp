#include "Classes/UI/HeroCamps/HeroCampFrame.h"

#include "Classes/Data/Goods.h"
#include "Classes/Data/HeroGrowthTables.h"
#include "Classes/Data/Heroes.h"
#include "Classes/Data/ShortTexts.h"
#include "Classes/Data/SkillTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Bag/HeroCosts.h"
#include "Classes/Logic/HeroFate/Player_HeroFate.h"
#include "Classes/Logic/Heroes/HeroNews.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Net/NetCenter/HeroesMessages.h"
#include "Classes/Platform/base/PaidActions.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Screens.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Common/InfoHelpFrame.h"
#include "Classes/UI/HeroCamps/HeroCampTipFrame.h"
#include "Classes/UI/HeroFate/HeroFateMapInfoFrame.h"
#include "Classes/UI/Heroes/HeroCostCell.h"
#include "Classes/UI/Heroes/HeroLists.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Image.h"
#include "Classes/Widgets/D_ListBox.h"
#include "engine/base/FormatText.h"

using namespace engine;

namespace {

constexpr size_t CostCells = 2;
enum StripTab { AboutGuardian = 0, ItsHeroes = 1 };  // the two tabs over the pages about a guardian
enum : uint32_t { TextTip = 125509, TextCost = 117726, TextHeroes = 125507, TextLast = 125522 };

}  // namespace

void HeroCampFrame::_initUI() {
    FormBase::_initUI();
    for (int i = 1; i <= RaceCount; ++i) {
        const std::string item = "MainCanvs.ItemCanvs_" + std::to_string(i);
        onClick(item, [this, i] { _setCurHeroCampId(uint16_t(i)); });
        onClick(item + ".BtnCanvs", [i] { RequestProtectorActivate(uint8_t(i)); });
        onClick("BaseCanvs.SkillCanvs.Canvs_" + std::to_string(i), [this, i] { showPanel(CampPanel(i)); });
    }
    m_tabs.attach(this, {"CanvasTab_1", "CanvasTab_2"});
    m_tabs.onChoose([this](int tab) { ChangeTab(tab == ItsHeroes ? HeroesTab : InfoTab); });
    m_panels.attach(get<D_Canvas>("BaseCanvs.InfoCanvas"));
    onClick("BackImg", [this] { ChangeTab(ListTab); });
    onClick("BackImg_1", [this] { ChangeTab(InfoTab); });
    onClick("BtnHelp", [this] { InfoHelpFrame::Instance()->Show(this, HelpCamp); });
    onClick("InfoCanvs.LeftCanvs.PreImg", [this] { turn(-1); });
    onClick("InfoCanvs.LeftCanvs.NextImg", [this] { turn(1); });
    onClick("InfoCanvs.LeftCanvs.GoUpgradeBtn", [this] { goUpgrade(); });
    onClick("BaseCanvs.InfoCanvas.Info",
            [this] { HeroCampTipFrame::Instance()->Show(m_camp, m_panel, this); });
    onClick("UpGradeCanvs.BottomCanvs.UpGradeBtn", [this] { checkUpgrade(); });
}

void HeroCampFrame::_setText() {
    FormBase::_setText();
    setText("MainCanvs.Bottom.Label", TextTip);
    setText("UpGradeCanvs.BottomCanvs.UpGradeBtn.Label", Texts::Upgrade);
    setText("UpGradeCanvs.BottomCanvs.CostLabel", TextCost);
    m_tabs.setText(ItsHeroes, TextHeroes);
    for (int i = 1; i <= RaceCount; ++i)
        setText("MainCanvs.ItemCanvs_" + std::to_string(i) + ".BtnCanvs.Label", Texts::WakeUp);
    for (int i = CampStrength; i <= CampSkill; ++i)
        setText(formatText("BaseCanvs.InfoCanvas.Info_%d.TitleLabel", i), CampPanels::titleOf(CampPanel(i)));
}

void HeroCampFrame::_initData() {
    FormBase::_initData();
    m_lock.release();
    m_tab = NoTab;
    m_panel = CampStrength;
    ChangeTab(ListTab);
}

void HeroCampFrame::_doClose() {
    m_lock.release();
    FormBase::_doClose();
}

void HeroCampFrame::ShowFor(const ScreenTarget& target) {
    Show();
    if (IsShow() && target.id) _setCurHeroCampId(uint16_t(target.id));
}

// --- The camp

const T_HeroCamp* HeroCampFrame::camp() const { return heroCampTables().GetHeroCampInfo(m_camp); }
int HeroCampFrame::level() const { return GetMainPlayer()->GetProtectorLvl(m_camp); }
const T_HeroCampLvlInfo* HeroCampFrame::shownLevel() const {
    return heroCampTables().GetHeroCampLvlInfo(m_camp, uint16_t(std::max(level(), 1)));
}
bool HeroCampFrame::isLast() const { return !camp() || size_t(level()) >= camp()->Levels.size(); }

void HeroCampFrame::_setCurHeroCampId(uint16_t camp) {
    if (!heroCampTables().GetHeroCampInfo(camp)) return;
    m_camp = camp;
    if (m_tab != ListTab) return Refresh();
    m_panel = CampStrength;
    ChangeTab(InfoTab);
}

void HeroCampFrame::turn(int step) {
    const int index = (m_camp - 1 + step + RaceCount) % RaceCount;  // camps count from 1
    _setCurHeroCampId(uint16_t(index + 1));
}

// --- Pages

void HeroCampFrame::ChangeTab(E_HeroCampFrameTab tab) {
    if (tab == m_tab) return;
    m_tab = tab;
    // Whether the page shows the figure of one guardian.
    const bool isAboutOne = tab == InfoTab || tab == HeroesTab;
    show("MainCanvs", tab == ListTab);
    show("BaseCanvs", tab == InfoTab);
    show("HeroListCanvs", tab == HeroesTab);
    show("UpGradeCanvs", tab == UpgradeTab);
    show("InfoCanvs", isAboutOne);
    for (int i = 0; i < m_tabs.count(); ++i) m_tabs.show(i, isAboutOne);
    if (isAboutOne) m_tabs.select(tab == HeroesTab ? ItsHeroes : AboutGuardian);
    show("BtnHelp", tab == ListTab);
    show("BackImg", isAboutOne);
    show("BackImg_1", tab == UpgradeTab);
    show("TitleCanvs", !isAboutOne);
    setText("TitleCanvs.Label", tab == UpgradeTab ? Texts::Upgrade : Texts::Guardians);
    Refresh();
}

void HeroCampFrame::Refresh() {
    if (!IsShow()) return;
    switch (m_tab) {
        case ListTab: return _updateCampList();
        case InfoTab: return _updateInfo();
        case HeroesTab: _updateInfo(); return _updateHeroList();
        case UpgradeTab: return _updateUpGrade();
        case NoTab: return;
    }
}

void HeroCampFrame::_updateCampList() {
    for (int i = 1; i <= RaceCount; ++i) {
        const T_HeroCamp* camp = heroCampTables().GetHeroCampInfo(uint16_t(i));
        auto* item = get<D_Canvas>("MainCanvs.ItemCanvs_" + std::to_string(i));
        item->setVisible(camp);
        if (!camp) continue;
        const int level = GetMainPlayer()->GetProtectorLvl(i);
        item->SetText("Lvl", std::to_string(level));
        item->SetText("Name", uint32_t(camp->NameID));
        item->Show("BtnCanvs", !level);
        auto* figure = item->Find<D_Image>("Img");
        figure->SetImage(camp->Icon_a);
        figure->SetGray(!level);
        figure->stopActions();
        if (level) PlayBreathingAnim(figure);
    }
}

void HeroCampFrame::_updateInfo() {
    const T_HeroCampLvlInfo* row = shownLevel();
    if (!camp() || !row) return;
    m_tabs.tab(AboutGuardian)->SetText("Label", uint32_t(camp()->NameID));
    auto* left = get<D_Canvas>("InfoCanvs.LeftCanvs");
    auto* figure = left->Find<D_Image>("Img");
    figure->SetImage(camp()->Icon_a);
    figure->SetGray(!level());
    PlayBreathingAnim(figure);  // also if the guardian hasn't been woken up, unlike in the list
    left->SetText("NameCanvs.Name", uint32_t(camp()->NameID));
    left->SetText("LvlCanvs.Lvl", std::to_string(level()));
    left->SetText("GoUpgradeBtn.Label", level() ? Texts::Upgrade : Texts::WakeUp);
    left->Find<D_Canvas>("GoUpgradeBtn")->SetGray(isLast());
    m_panels.fill(*row);
    for (int i = CampStrength; i <= CampSkill; ++i)
        setText(formatText("BaseCanvs.SkillCanvs.Canvs_%d.Lvl", i),
                levelTextApart(CampPanels::levelOf(*row, CampPanel(i))));
    if (const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(row->CaSkill.skill)))
        setPicture(formatText("BaseCanvs.SkillCanvs.Canvs_%d.Bkg", int(CampSkill)), skill->Icon);
    showPanel(m_panel);
}

void HeroCampFrame::showPanel(CampPanel panel) {
    m_panel = panel;
    m_panels.show(panel);
    for (int i = CampStrength; i <= CampSkill; ++i)
        show(formatText("BaseCanvs.SkillCanvs.Canvs_%d.Sel", i), i == panel);
}

void HeroCampFrame::_updateHeroList() {
    if (!camp()) return;
    setText("HeroListCanvs.TipCanvs.Tip", uint32_t(camp()->CaHeroText));
    // The valleys, each with its families of this race.
    std::vector<std::pair<uint8_t, std::vector<uint16_t>>> valleys;
    for (uint8_t map : Player_HeroFate::maps()) {
        std::vector<uint16_t> families = Player_HeroFate::familiesOf(map);
        std::erase_if(families, [this](uint16_t mark) {
            const T_HeroInfo* kind = Player_HeroFate::GetHeroInfoByHeroMark(mark);
            return !kind || kind->Race != m_camp;
        });
        if (!families.empty()) valleys.emplace_back(map, families);
    }
    auto* list = get<D_ListBox>("HeroListCanvs.HeroListBox");
    list->Build(int(valleys.size()));
    for (int i = 0; i < list->Count(); ++i) {
        const auto& [map, families] = valleys[size_t(i)];
        showFateMapRow(this, list->Data(i)->Find<D_Canvas>("ItemCanvas"), map, families,
                       GetTextInfo(uint32_t(heroFateTables().GetHeroFateMapInfo(map)->NameId)));
    }
}

// --- Upgrading the guardian

void HeroCampFrame::goUpgrade() {
    if (!level()) return RequestProtectorActivate(uint8_t(m_camp));
    if (isLast())
        say(TextLast);
    else
        ChangeTab(UpgradeTab);
}

void HeroCampFrame::_updateUpGrade() {
    if (isLast()) return ChangeTab(InfoTab);
    const T_HeroCampLvlInfo& now = *shownLevel();
    const T_HeroCampLvlInfo& next = *heroCampTables().GetHeroCampLvlInfo(m_camp, uint16_t(level() + 1));
    auto* changes = get<D_Canvas>("UpGradeCanvs.AtrCanvs");
    changes->SetText("Canvs_1.Lvl", std::to_string(level()));
    changes->SetText("Canvs_2.Lvl", std::to_string(level() + 1));
    if (const T_SkillInfo* skill = skillTables().GetSkillInfo(uint16_t(next.CaSkill.skill)))
        changes->SetPicture(formatText("Info_%d.Img", int(CampSkill)), skill->Icon);
    // Marks what the next level raises: the first of the three panels whose level differs.
    bool foundRaised = false;
    for (int i = CampStrength; i <= CampSkill; ++i) {
        auto* canvas = changes->Find<D_Canvas>("Info_" + std::to_string(i));
        const int before = CampPanels::levelOf(now, CampPanel(i)),
                  after = CampPanels::levelOf(next, CampPanel(i));
        const bool rises = !foundRaised && before != after;
        foundRaised |= rises;
        canvas->Show("up", rises);
        canvas->Show("Lvl", !rises);
        canvas->SetText("Lvl", levelTextApart(after));
        canvas->SetText("up.Lvl_1", levelTextApart(before));
        canvas->SetText("up.Lvl_2", levelTextApart(after));
    }
    for (size_t i = 0; i < CostCells; ++i)
        showHeroCost(get<D_Canvas>("UpGradeCanvs.BottomCanvs.CostCanvs" + std::to_string(i + 1)),
                     i < now.Resources.size() ? &now.Resources[i] : nullptr, this);
    auto* button = get<D_Canvas>("UpGradeCanvs.BottomCanvs.UpGradeBtn");
    button->SetTouchEnable(!m_lock.isTaken());
    button->SetGray(m_lock.isTaken() || stateOfCosts(now.Resources) == CostsShort);
}

void HeroCampFrame::checkUpgrade() {
    if (!camp() || isLast()) return;
    const auto& costs = shownLevel()->Resources;
    const auto offerSparks = [&](E_PayInfoType with, E_CostType kind) {
        for (const Goods& cost : costs)
            if (cost.type == kind)
                return PayAlertFrame::Instance()->DoPay(with, cost.amount, PayHeroCamp, {}, this);
    };
    constexpr bool withSparks = false;
    switch (stateOfCosts(costs)) {
        case CostsMet: return DoReqUpgrade(withSparks);
        case MoneyShort: return offerSparks(PayMoney, CostMoney);
        case CrystalShort: return offerSparks(PayCrystal, CostCrystal);
        case CostsShort: return say(Texts::RedIsMissing);
    }
}

void HeroCampFrame::DoReqUpgrade(bool withSparks) {
    if (camp() && !isLast()) m_lock.ask([&] { return RequestProtectorUpgrade(m_camp, withSparks); });
}

void HeroCampFrame::Server_RespProtectorUpgrade() {
    m_lock.release();
    if (!IsShow()) return;
    get("UpGradeCanvs")->markAsNew();  // taps for this level must not buy the next
    Refresh();
}

void InstallHeroCampScreens() {
    Screens::add("HeroCampFrame", [] { return HeroCampFrame::Instance(); });
    Screens::add("HeroCampTipFrame", [] { return HeroCampTipFrame::Instance(); });
    HeroNews::guardiansWoke.listen([] { HeroCampFrame::Instance()->Refresh(); });
    HeroNews::guardianAnswered.listen([] { HeroCampFrame::Instance()->Server_RespProtectorUpgrade(); });
    PaidActions::on(PayHeroCamp, [](const PaidArgs&) {
        constexpr bool withSparks = true;
        HeroCampFrame::Instance()->DoReqUpgrade(withSparks);
    });
}
