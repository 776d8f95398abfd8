#include "Classes/UI/Town/BuildUpgradeFrame.h"

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/HomeTables.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/GameLogic.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/HeroPosts.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/TeamDefend/TeamDefend.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/HeroManual/HeroManualFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/UI/Town/BuildingViews.h"
#include "Classes/UI/Town/GameFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "Classes/Widgets/D_ListBox.h"

using namespace engine;

namespace {

enum : uint32_t { TextLooks = 9606, TextNeedsHouse = 9609, TextSkinLevels = 9614, TextLearn = 992900 };

bool hasNextLevel(const Building& house) {
    return house.GetBuildInfo() && house.GetLvl() < house.GetBuildInfo()->Levels.size();
}

}  // namespace

void BuildUpgradeFrame::_initUI() {
    FormBase::_initUI();
    m_window.attach(layout());
    find(m_values, "CanvasMain.InfoListBox");
    find(m_soldiers, "ButtomCanvas.ListBoxSoldier");
    find(m_allowed, "ButtomCanvas.ListBoxBuilding");
    onClick("CanvasMain.CanvasUpgrade.UpgradeBtn", &BuildUpgradeFrame::_upgradeClick, Silent);
    onClick("CanvasMain.CanvasUpgrade.UpgradeLabelTip", [this] { goToMissing(); });
    onClick("CanvasMain.TeamDefendCanvas.TeamDefendUpgradeBtn", [this] { teachGuard(); });
    onClick("CanvasMain.TeamDefendCanvas.TeamDefendSpeedBtn", [this] {
        const std::vector<int64_t> forTeamDefence;  // empty: no building's id is needed for team defence
        if (const Building* kind = building())
            PayAlertFrame::Instance()->DoPay(PayCredits, Player::BuildingTimeExchange(*kind), PayFinishWork,
                                             forTeamDefence);
    });
    for (const char* need : {"MoneyCanvas", "CrystalCanvas", "HonorCanvas"})
        onClick(std::string("CanvasMain.TeamDefendCanvas.") + need + ".Image", &BuildUpgradeFrame::_IconClick,
                Silent);
    onClick("BackImg", [this] { back(); });
    onClick("Tab_1", [this] { building() ? setTab(TabValues) : say(TextNeedsHouse); });
    onClick("Tab_2", [this] { setTab(TabSkins); });
    m_balls.attach(this, "ButtomCanvas.CanvasHeroBind", "CanvasPop");
    onClick(
        "CanvasMain", [this] { m_balls.hideHint(); }, Silent);
    m_skins.attach(this);
    m_skins.onLevels([this] { setTab(TabSkinLevels); });
    m_skins.onOther([this](const T_BuildSkinInfo& skin) { ShowByBuildSkinInfo(skin); });
}

void BuildUpgradeFrame::_setText() {
    FormBase::_setText();
    setText("Tab_1.Label", Texts::About);
    setText("Tab_2.Label", TextLooks);
    setText("CanvasMain.TeamDefendCanvas.TeamDefendUpgradeBtn.Label", TextLearn);
    setText("CanvasMain.CanvasUpgrade.UpgradeBtn.Label", Texts::Upgrade);
    m_balls.setText();
    m_skins.setText();
}

Building* BuildUpgradeFrame::building() const {
    return m_guardKind ? playerTeamDefend->kind(m_kind) : HeroPosts::now().owner().GetBuilding(m_building);
}

void BuildUpgradeFrame::ShowGuardKind(uint16_t kind) {
    Building* house = playerTeamDefend->kind(kind);
    if (!house) return;
    m_guardKind = true;
    m_building = 0;
    m_kind = kind;
    openValues(*house, Upgrade);
}

void BuildUpgradeFrame::ReflashByBaseId(uint16_t kind) {
    if (IsShow() && m_guardKind && m_kind == kind) ShowGuardKind(kind);
}

void BuildUpgradeFrame::Show(Building* building, Mode mode) {
    m_guardKind = false;
    m_building = building->GetID();
    m_kind = building->GetBaseID();
    openValues(*building, mode);
}

void BuildUpgradeFrame::openValues(const Building& house, Mode mode) {
    m_fromManual = false;
    m_tab = TabValues;
    m_upgrade = mode == Upgrade && hasNextLevel(house);
    openOrUpdate();
}

void BuildUpgradeFrame::ShowByBuildSkinInfo(const T_BuildSkinInfo& skin) {
    const Building* house = GetMainPlayer()->GetBuildingByBaseId(skin.building->Id);
    if (!IsShow()) m_fromManual = true;
    m_guardKind = false;
    m_building = house ? house->GetID() : 0;
    m_kind = skin.building->Id;
    m_upgrade = false;
    m_tab = TabSkins;
    if (!IsShow()) FormBase::Show();
    m_skins.open(m_kind, house, skin.SkinId);
    _initData();
}

void BuildUpgradeFrame::Reflash(int32_t building) {
    if (!IsShow() || building != m_building) return;
    const Building* shown = this->building();
    m_upgrade = m_upgrade && shown && hasNextLevel(*shown);
    _initData();
}

void BuildUpgradeFrame::ReflashBuildSkin() {
    if (IsShow() && m_tab == TabSkins) m_skins.refresh();
}

void BuildUpgradeFrame::RefreshHeld(const Building* house) {
    const T_BuildLvlInfo* now = house->GetBuildLvlInfo();
    if (!IsShow() || m_tab != TabValues || m_upgrade || house != building() || !now) return;
    if (now->Resources_Stored > 0 && m_values->Count())
        m_values->Data(0)->Find<D_Label>("ItemValueLabel")->SetText(heldOf(*house, *now));
}

void BuildUpgradeFrame::_closeClickEvt(D_Control* control) {
    FormBase::_closeClickEvt(control);
    if (GameFrame* city = GameFrame::Instance(); city && city->IsShow())
        city->RefreshTipBtn(GameFrame::AtOnce);
}

// --- Pages

void BuildUpgradeFrame::_initData() {
    FormBase::_initData();
    const bool looks = GameLogic::Instance()->GetState() == StateMainCity && houseSkinsOf(m_kind).size() > 1;
    show("Tab_1", looks && !m_fromManual);
    show("Tab_2", looks && !m_fromManual);
    setTab(looks ? m_tab : TabValues);
}

void BuildUpgradeFrame::setTab(Tab tab) {
    const bool opens = tab == TabSkins && m_tab == TabValues;
    m_tab = tab;
    m_balls.hideHint();
    m_skins.hide();
    show("CanvasMain", tab == TabValues);
    m_window.showBelow(true);
    show("ButtomCanvas", tab == TabValues);
    show("BackImg", m_fromManual || tab == TabSkinLevels);
    show("Tab_1.SelImg", tab == TabValues);
    show("Tab_2.SelImg", tab != TabValues);
    if (tab == TabValues) return showBuilding();
    SetTitle(skinsTitle(tab));
    if (tab == TabSkinLevels) return m_skins.showLevels();
    if (opens)
        m_skins.open(m_kind, building());
    else
        m_skins.refresh();
}

std::string BuildUpgradeFrame::skinsTitle(Tab tab) const {
    if (tab == TabSkinLevels) return GetTextInfo(TextSkinLevels);
    const T_BuildInfo* kind = buildingTables().GetBuildInfo(m_kind);
    return kind ? GetTextInfo(uint32_t(kind->NameId)) : "";
}

void BuildUpgradeFrame::back() {
    if (m_tab == TabSkinLevels) return setTab(TabSkins);
    Close(true);
    HeroManualFrame::Instance()->Show(ManualHouseSkins, nullptr);
}
