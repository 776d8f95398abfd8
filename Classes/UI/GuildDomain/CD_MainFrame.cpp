#include "Classes/UI/GuildDomain/CD_MainFrame.h"

#include <algorithm>
#include <utility>

#include "Classes/Data/BuildingTables.h"
#include "Classes/Data/GameStates.h"
#include "Classes/Data/GuildTables.h"
#include "Classes/Data/RewardKinds.h"
#include "Classes/Data/TextTables.h"
#include "Classes/Logic/Guide/StepManager.h"
#include "Classes/Logic/Guild/Guild.h"
#include "Classes/Logic/GuildDomain/ConsortiaPlayer.h"
#include "Classes/Logic/GuildDomain/GuildDomain.h"
#include "Classes/Logic/Object/Building.h"
#include "Classes/Logic/Player/Player.h"
#include "Classes/Logic/scene/ConsortiaScene.h"
#include "Classes/Logic/scene/SceneManager.h"
#include "Classes/Platform/base/CmdMgr.h"
#include "Classes/Platform/base/NumberTexts.h"
#include "Classes/Platform/base/RowOrder.h"
#include "Classes/Platform/base/Say.h"
#include "Classes/Platform/base/Texts.h"
#include "Classes/UI/Base/BehindWindows.h"
#include "Classes/UI/Base/Colors.h"
#include "Classes/UI/Chat/ChatFrame.h"
#include "Classes/UI/Common/ButtonRow.h"
#include "Classes/UI/Friends/InvitationNotifysFrame.h"
#include "Classes/UI/GuildDomain/CD_BuildingFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroFrame.h"
#include "Classes/UI/GuildDomain/CD_HeroSiteFrame.h"
#include "Classes/UI/Shop/PayAlertFrame.h"
#include "Classes/Widgets/D_Label.h"
#include "engine/base/FormatText.h"

using engine::formatText;

namespace {

enum : uint32_t { TextGuides = 115096 };

// Effects.
constexpr int SpeedGlow = 1;
constexpr int BannerGlow[] = {22, 23};

ConsortiaPlayer& hill() { return *GetConsortiaPlayer(); }
ConsortiaScene* scene() { return SceneManager::GetInstance()->FindScene<ConsortiaScene>(SceneKind::Guild); }

// The selected building; null: none.
Building* chosen() { return hill().pickedBuilding(); }

// An upgrade of the selected row of walls: its price, and the walls that have another level. For
// `PossibleWalls`, walls whose requirements aren't met are left out, and `missing` is the first of these
// requirements.
struct RowUpgrade {
    int price = 0;
    std::vector<int64_t> walls;
    const BuildingDepend* missing = nullptr;
};
enum Walls { AllWalls, PossibleWalls };
RowUpgrade rowUpgrade(Walls which) {
    RowUpgrade row;
    const Player* player = GetMainPlayer();
    for (const Building* wall : scene() ? scene()->GetWallArray() : std::vector<Building*>()) {
        const int level = wall->GetLvl() + 1;
        const T_BuildLvlInfo* next = buildingTables().GetBuildLvlInfo(wall->GetBaseID(), uint8_t(level));
        if (!player->CheckUpgradeBuilding(*wall) || !next) continue;
        const BuildingDepend* missing = which == PossibleWalls ? hill().CheckBuildingDepend(*next) : nullptr;
        if (missing) {
            if (!row.missing) row.missing = missing;
            continue;
        }
        row.price += player->GetPayInfoBuilding(wall->GetBaseID(), level).amount;
        row.walls.push_back(wall->GetID());
    }
    return row;
}

}  // namespace

struct CD_MainFrame::Button {
    E_CD_BtnFuncType kind;
    const char* control;
    uint32_t caption;
};
constexpr CD_MainFrame::Button CD_MainFrame::buttons[] = {
    {BtnInfo, "InfoBtn", Texts::About},          {BtnUpgrade, "UpgradeBtn", Texts::Upgrade},
    {BtnSpeed, "SpeedBtn", Texts::Finish},       {BtnSelectRow, "SelectRowBtn", Texts::WholeRow},
    {BtnRotateRow, "RotateRowBtn", Texts::Turn}, {BtnHall, "HallBtn", Texts::Enter},
    {BtnMagicLab, "MagicLabBtn", Texts::Enter},  {BtnActivity, "ActivityBtn", Texts::Enter},
    {BtnWelfare, "WelfareBtn", Texts::Enter},    {BtnHeroRoom, "HeroRoomBtn", Texts::Enter},
    {BtnHeroGet, "HeroGetBtn", TextGuides},      {BtnHeroSite, "HeroSiteBtn", Texts::Enter},
    {BtnShop, "ShopBtn", Texts::Shop},
};

// --- The display

void CD_MainFrame::_initUI() {
    BaseFrame::_initUI();
    hideBehindWindows(*layout()->GetRoot());
    constexpr std::pair<const char*, Resource::Kind> explained[] = {
        {"ConsortiaCanvs", Resource::GuildPower},
        {"AttrCanvs.WealthCanvs", Resource::GuildWealth},
        {"AttrCanvs.SelfWealthCanvs", Resource::OwnPledges}};
    for (auto [control, resource] : explained) {
        get(control)->setTag(resource);
        onClick(control, &CD_MainFrame::_IconClick);
    }
    for (const char* buff : {"MagicCanvs.MagicCanvs1", "MagicCanvs.MagicCanvs2"})
        onClick(buff, [] { Screens::show("ConsortiaResearchFrame"); });
    onClick("HomeBtn", [] { hill().ReturnHome(); });
    onClick("CanvasShop.ShopCanvs", [] { Screens::show("CD_BuildingShopFrame"); });
    onClick("RoomCanvas", [] {
        ChatFrame::Instance()->DoExpand(false);
        Screens::show("InvitationNotifysFrame");
    });
    static_assert(hasRowForEach(buttons, &Button::kind, BtnInfo, BtnShop));
    for (const Button& button : buttons)
        onClick(std::string("ButtomCanvas.") + button.control, [this, kind = button.kind] { click(kind); });
    m_ownWealth.attach(get<D_Label>("AttrCanvs.SelfWealthCanvs.Label"),
                       [this](int value) { setText("AttrCanvs.SelfWealthCanvs.Label", amountText(value)); });
    NC::AddListener(NC::OwnPledges, [this] { UpdateConSelfWealth(GetMainPlayer()->GetConsortiaWealth()); });
    // The events about applications, invitations and messages that wait have successive numbers.
    for (uint32_t change = NC::FriendApplications; change <= NC::CoopInvitations; ++change)
        NC::AddListener(change, [this] {
            if (IsShow()) showInvitations();
        });
}

void CD_MainFrame::_setText() {
    BaseFrame::_setText();
    for (const Button& button : buttons)
        setText(formatText("ButtomCanvas.%s.NameLabel", button.control), button.caption);
    setText("CanvasShop.ShopCanvs.TxtLabel", Texts::Shop);
}

void CD_MainFrame::_initData() {
    BaseFrame::_initData();
    m_banner = -1;
    hideButtons();
    showGuild();
    m_ownWealth.set(GetMainPlayer()->GetConsortiaWealth());
    showInvitations();
    showBuffs();
    SetShopNum(m_shopNum);
}

void CD_MainFrame::Show() {
    BaseFrame::Show();
    Screens::show("ChatFrame");
}

void CD_MainFrame::Close(bool animated) {
    if (!IsShow()) return;
    hideButtons();
    m_bannerGlow.stop();
    m_ownWealth.stop();
    Screens::close("ChatFrame");
    BaseFrame::Close(animated);
}

void CD_MainFrame::Refresh() {
    if (IsShow()) showGuild();
}

void CD_MainFrame::showGuild() {
    const MSG_RESP_CONSORTIAMYSELF& guild = hill().GetConsortiaMySelf();
    const T_CorpsBannerInfo* banner = guildTables().GetCorpsBannerInfo(guild.banner);
    if (std::exchange(m_banner, guild.banner) != guild.banner) {
        m_bannerGlow.stop();
        if (banner) setPicture("ConsortiaCanvs.FlagImage", banner->ImageIcon);
        if (banner && banner->Cash > 0)
            for (int effect : BannerGlow) m_bannerGlow.add(effect, get("ConsortiaCanvs.FlagImage"));
    }
    setText("ConsortiaCanvs.NameLabel", text(guild.name));
    setText("ConsortiaCanvs.PowerLabel", amountText(guild.battlePower));
    setText("AttrCanvs.WealthCanvs.Label", amountText(guild.wealth));
    show("CanvasShop", Guild::HaveConsortiaAuthority(ConsortiaOpt::Build));
}

void CD_MainFrame::UpdateConSelfWealth(int wealth) {
    if (IsShow()) m_ownWealth.runTo(wealth);
}

void CD_MainFrame::SetShopNum(int count) {
    m_shopNum = count;
    if (!layout()) return;
    show("CanvasShop.ShopCanvs.NumCanvas", count > 0);
    setText("CanvasShop.ShopCanvs.NumCanvas.Label", std::to_string(count));
}

void CD_MainFrame::showInvitations() {
    const int waiting = InvitationNotifysFrame::waiting();
    show("RoomCanvas.NumCanvas", waiting > 0);
    setText("RoomCanvas.NumCanvas.NameLabel", std::to_string(waiting));
}

// Shows the buffs that work now. An empty cell invites the player to choose one. Players have two buffs at
// most; a third would be drawn in place of the second.
void CD_MainFrame::showBuffs() {
    constexpr const char* cells[] = {"MagicCanvs.MagicCanvs1", "MagicCanvs.MagicCanvs2"};
    static_assert(std::size(cells) == GuildDomain::MostBuffs);
    for (const std::string cell : cells) {
        show(cell + ".ImageMagic", false);
        show(cell + ".ImgAdd");
        setText(cell + ".TimeLabel", Texts::Choose);
    }
    size_t next = 0;
    for (auto [id, seconds] : playerDomain->buffs()) {
        const std::string cell = cells[next];
        next = std::min(next + 1, std::size(cells) - 1);
        const T_BuffInfo* buff = guildTables().GetBuffInfo(id);
        show(cell + ".ImageMagic", buff);
        show(cell + ".ImgAdd", false);
        if (buff) setPicture(cell + ".ImageMagic", buff->ImageIcon);
        setText(cell + ".TimeLabel", FormateDateTime(int64_t(seconds)));
    }
}

void CD_MainFrame::Update() {
    if (!IsShow()) return;
    showBuffs();
    const Building* building = chosen();
    if (building && isShown(BtnSpeed) && !building->IsIdle()) showSpeedCost(*building);
}

// --- Buttons of the selected building

void CD_MainFrame::RefreshTipBtn(bool animated) {
    if (!IsShow() || Screens::isPanelOpen() || Screens::isShown("TeamDungeonFrame") ||
        Screens::isShown("TerritoryFrame"))
        return;
    const Building* building = chosen();
    if (!building || !building->GetBuildInfo()) {
        m_aside.comeBack();
        return dropButtons();
    }
    hideButtons();
    showTitle(*building);
    m_shownButtons = buttonsFor(*building);
    ButtonRow::show(shownControls(), animated,
                    engine::bind(this, [] { StepManager::Instance()->checkStep(true); }));
    if (animated && building->GetNode() && scene())
        m_aside.uncover(scene()->map(), *building->GetNode(), *get("ButtomCanvas.Ground"));
    if (isShown(BtnSpeed)) m_speedGlow.play(SpeedGlow, get("ButtomCanvas.SpeedBtn"));
}

void CD_MainFrame::showTitle(const Building& building) {
    const T_BuildInfo& row = *building.GetBuildInfo();
    const std::string name = GetTextInfo(uint32_t(row.NameId));
    show("ButtomCanvas.ButtomTitleLabel");
    setText(
        "ButtomCanvas.ButtomTitleLabel",
        row.Levels.size() > 1 ? formatText(GetTextInfo(Texts::NameAndLevel), name, building.GetLvl()) : name);
}

std::vector<CD_MainFrame::E_CD_BtnFuncType> CD_MainFrame::buttonsFor(const Building& building) {
    const bool wholeRow = hill().IsPickedRow();
    std::vector<E_CD_BtnFuncType> shown;
    if (!wholeRow) shown.push_back(BtnInfo);
    if (building.isA(HouseKind::HedgeWall) && Guild::HaveConsortiaAuthority(ConsortiaOpt::MoveBuildings))
        shown.push_back(wholeRow ? BtnRotateRow : BtnSelectRow);
    if (Guild::HaveConsortiaAuthority(ConsortiaOpt::UpgradeBuildings)) addWorkButton(building, shown);
    switch (kindOf(*building.GetBuildInfo())) {
        case HouseKind::CallingBell: shown.insert(shown.end(), {BtnHeroRoom, BtnHeroGet}); break;
        case HouseKind::HeroPorch: shown.push_back(BtnHeroSite); break;
        case HouseKind::LuggageRoom: shown.push_back(BtnShop); break;
        case HouseKind::ClubHall: shown.push_back(BtnHall); break;
        case HouseKind::TinkerRoom: shown.push_back(BtnMagicLab); break;
        case HouseKind::GameRoom: shown.push_back(BtnActivity); break;
        case HouseKind::ChestHouse: shown.push_back(BtnWelfare); break;
        default: break;
    }
    return shown;
}

void CD_MainFrame::addWorkButton(const Building& building, std::vector<E_CD_BtnFuncType>& shown) {
    const Player* player = GetMainPlayer();
    if (!building.IsIdle()) {
        if (building.GetWorkTime() <= 0) return;  // the work is over, but the server hasn't confirmed it yet
        showSpeedCost(building);
        return shown.push_back(BtnSpeed);
    }
    int price = 0;
    if (hill().IsPickedRow()) {
        const RowUpgrade row = rowUpgrade(AllWalls);
        if (row.walls.empty()) return;
        price = row.price;
    } else {
        if (!player->CheckUpgradeBuilding(building)) return;
        price = player->GetPayInfoBuilding(building.GetBaseID(), building.GetLvl() + 1).amount;
    }
    auto* cost = get<D_Label>("ButtomCanvas.UpgradeBtn.UpgradeCanvas.NumLabel");
    cost->SetText(std::to_string(price));
    cost->SetColor(price > Guild::record().wealth ? Red : White);
    shown.push_back(BtnUpgrade);
}

bool CD_MainFrame::isShown(E_CD_BtnFuncType button) const {
    return std::ranges::find(m_shownButtons, button) != m_shownButtons.end();
}

void CD_MainFrame::showSpeedCost(const Building& building) {
    const int price = Player::BuildingTimeExchange(building);
    auto* cost = get<D_Label>("ButtomCanvas.SpeedBtn.NumLabel");
    cost->SetText(price ? std::to_string(price) : GetTextInfo(Texts::Free));
    cost->SetColor(price > Guild::record().wealth ? Red : White);
}

std::vector<D_Control*> CD_MainFrame::shownControls() const {
    std::vector<D_Control*> shown;
    for (E_CD_BtnFuncType kind : m_shownButtons)
        for (const Button& button : buttons)
            if (button.kind == kind) shown.push_back(get(std::string("ButtomCanvas.") + button.control));
    return shown;
}

void CD_MainFrame::hideButtons() {
    if (!layout()) return;
    m_speedGlow.stop();
    m_shownButtons.clear();
    show("ButtomCanvas.ButtomTitleLabel", false);
    show("ButtomCanvas", false);
    for (const Button& button : buttons) show(std::string("ButtomCanvas.") + button.control, false);
}

void CD_MainFrame::dropButtons() {
    const auto leaving = shownControls();
    if (leaving.empty()) return hideButtons();
    m_speedGlow.stop();
    m_shownButtons.clear();
    show("ButtomCanvas.ButtomTitleLabel", false);
    // Unless other buttons are shown in the meantime, all are hidden at the end.
    ButtonRow::drop(leaving, engine::bind(this, [this] {
                        if (m_shownButtons.empty()) hideButtons();
                    }));
}

void CD_MainFrame::ResetControl() {
    if (IsShow()) hideButtons();
}

void CD_MainFrame::click(E_CD_BtnFuncType button) {
    Building* building = chosen();
    if (!building || Guild::record().guildId < 1) return;
    switch (button) {
        case BtnInfo: return CD_BuildingFrame::Instance()->Show(building, CD_BuildingFrame::ItsValues);
        case BtnUpgrade:
            if (hill().IsPickedRow()) return upgradeRow();
            return CD_BuildingFrame::Instance()->Show(building, CD_BuildingFrame::WithNextLevel);
        case BtnSpeed:
            return PayAlertFrame::Instance()->DoPay(PayGuildWealth, Player::BuildingTimeExchange(*building),
                                                    PayFinishWork, {building->GetID()});
        case BtnSelectRow:
            if (scene()) scene()->SelectAllWall();
            return;
        case BtnRotateRow:
            if (scene()) scene()->RotateSelected();
            return;
        case BtnHall: return Screens::show("MyConsortiaFrame");
        case BtnMagicLab: return Screens::show("ConsortiaResearchFrame");
        case BtnActivity: return Screens::show("ConsortiaActivityFrame");
        case BtnWelfare: return Screens::show("ConsortiaWelfareHouseFrame");
        case BtnHeroRoom: return CD_HeroFrame::Instance()->Show(CD_HeroFrame::PageList);
        case BtnHeroGet: return Screens::show("CD_HeroRecruitFrame");
        case BtnHeroSite: return CD_HeroSiteFrame::Instance()->Show(building);
        case BtnShop: return Screens::show("ConsortiaShopFrame");
    }
}

void CD_MainFrame::upgradeRow() {
    const RowUpgrade row = rowUpgrade(PossibleWalls);
    if (Guild::record().wealth < row.price) return say(Texts::ClubTooPoor);
    if (row.walls.size() > 1)
        return PayAlertFrame::Instance()->DoPay(PayGuildWealth, row.price, PayUpgradeWalls, row.walls);
    const T_BuildInfo* needed =
        row.missing ? buildingTables().GetBuildInfo(uint16_t(row.missing->First)) : nullptr;
    if (needed)
        say(formatText(GetTextInfo(Texts::NeedsBuilding), GetTextInfo(uint32_t(needed->NameId)),
                       row.missing->Second));
}
